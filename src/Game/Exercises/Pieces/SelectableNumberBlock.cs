using Norvel.Presentation;
using Norvel.Ui;

namespace Norvel.Exercises.Pieces;

/// <summary>A number that pupils can choose. Its voice is played when it is chosen.</summary>
public sealed class SelectableNumberBlock : SelectableBlock
{
    public MultiStyleText mlText = null!;

    public event Action<SelectableNumberBlock>? OnSelect;

    public static SelectableNumberBlock Build(Builder inParent)
    {
        var button = inParent.Button("Number", Look.Paper, 38).Size(220, 220);
        var piece = button.Object.Add<SelectableNumberBlock>();
        var text = button.Inside().Text("Value", "", 76, 800, Look.Ink).Fill(16, 16, 16, 24);
        text.Overflow = TextOverflow.Shrink;
        text.Wrap = false;
        piece.mlText = text.Object.Add<MultiStyleText>();
        piece.Dress = button.Get<Box>()!.AsPiece(text);
        piece.Dress.MarkOnCorner = true;
        piece.Dress.MarkSize = 52;
        piece.Dress.MarkReach = -10;
        piece.audioBtn = button.Inside().Voice("Voice").At(Anchor.Bottom, 0, 12);
        return piece;
    }

    public void SelectNumber() => OnSelect?.Invoke(this);
    protected override void RaiseTap() => SelectNumber();
    protected override void ForgetListeners() => OnSelect = null;

    public override void Initialize(QuizFieldModel inQuizFieldModel)
    {
        base.Initialize(inQuizFieldModel);
        mlText.Show(inQuizFieldModel, Reading.Chapter.Layout);
        // Numbers in words may take two lines, digits stay on one.
        mlText.Renderer.Wrap = inQuizFieldModel.textA?.Any(char.IsLetter) == true;
        // The voice button takes the lower part, and the tick or cross must not cover the text above it.
        if (inQuizFieldModel.HasAudioA) mlText.Fill(16, 48, 16, 80);
        else mlText.Fill(16, 16, 16, 24);
    }

    public override void Select()
    {
        base.Select();
        PlayAudio();
    }
}
