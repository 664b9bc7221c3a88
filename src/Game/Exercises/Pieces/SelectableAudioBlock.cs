using System.Numerics;
using Norvel.App;
using Norvel.Presentation;
using Norvel.Ui;

namespace Norvel.Exercises.Pieces;

/// <summary>A sound that pupils can choose. It is played when it is chosen. While the voices are switched off, the piece shows its word.</summary>
public sealed class SelectableAudioBlock : SelectableBlock
{
    const float SmallestSide = 150;

    static readonly Vector2 defaultSize = new(220);

    MultiStyleText word = null!;

    public event Action<SelectableAudioBlock>? OnSelectAudio;

    public static SelectableAudioBlock Build(Builder inParent)
    {
        var button = inParent.Button("Sound", Look.Paper, 38).Size(defaultSize.X, defaultSize.Y);
        var piece = button.Object.Add<SelectableAudioBlock>();
        var text = button.Inside().Text("Word", "", 56, 800, Look.Ink).Fill(16, 16, 16, 24);
        text.Overflow = TextOverflow.Shrink;
        piece.word = text.Object.Add<MultiStyleText>();
        piece.Dress = button.Get<Box>()!.AsPiece(text);
        piece.Dress.MarkOnCorner = true;
        piece.Dress.MarkSize = 52;
        piece.Dress.MarkReach = -10;
        piece.audioBtn = button.Inside().Voice("Voice", 120).At(Anchor.Center, 0, piece.Dress.Lip / 2);
        // The loudspeaker is not a button of its own, so that a tap on it chooses the piece.
        piece.audioBtn.Enabled = false;
        return piece;
    }

    public void SelectAudio() => OnSelectAudio?.Invoke(this);
    protected override void RaiseTap() => SelectAudio();
    protected override void ForgetListeners() => OnSelectAudio = null;

    public override void Initialize(QuizFieldModel inQuizFieldModel)
    {
        base.Initialize(inQuizFieldModel);
        var isRead = PermanentController.GetSystem<AudioSystem>()?.VoiceVolume == 0 && inQuizFieldModel.HasTextA;
        audioBtn!.Object.Active = !isRead;
        word.Object.Active = isRead;
        if (isRead) word.Show(inQuizFieldModel, Reading.Chapter.Layout);
        Rect.Size = defaultSize;
    }

    public void UpdateSide(float inSide) => Rect.Size = new Vector2(MathF.Max(inSide, SmallestSide));

    // A click would cover the beginning of the voice.
    protected override void PlayChoice()
    {
        if (word.Object.Active) base.PlayChoice();
        PlayAudio();
    }

    public override void ResetBlock()
    {
        base.ResetBlock();
        Rect.Size = defaultSize;
    }
}
