/*
 * Builds a text button with a voice button and fills it from a quiz field. Initialize decides how
 * much room the voice button takes at the start, and PreferredWidth includes that room, so a
 * layout must measure the button after Initialize.
 */
using Norvel.Exercises;
using Norvel.Exercises.Pieces;
using Norvel.Presentation;
using Norvel.Ui;

namespace Norvel.Templates;

/// <summary>One of two answers, shown as a text. Its voice is played when it is chosen.</summary>
public sealed class CustomSelectableButton : SelectableBlock
{
    const float VoiceRoom = 72;

    public MultiStyleText btnText = null!;

    public event Action<CustomSelectableButton>? OnClick;

    /// <summary>The width of the text with its margins, the voice button and the mark.</summary>
    public float PreferredWidth => btnText.Renderer.PreferredWidth + 2 * Dress.Margin + Dress.StartRoom + Dress.MarkRoom;

    public static CustomSelectableButton Build(Builder inInside, string inName)
    {
        var button = inInside.Button(inName, Look.Paper, 28);
        var piece = button.Object.Add<CustomSelectableButton>();
        var text = button.Inside().Text("Text", "", 50, 700, Look.Ink);
        text.Overflow = TextOverflow.Shrink;
        piece.btnText = text.Object.Add<MultiStyleText>();
        piece.Dress = button.Get<Box>()!.AsPiece(text);
        piece.audioBtn = button.Inside().Voice("Voice");
        return piece;
    }

    public override void Initialize(QuizFieldModel inQuizFieldModel)
    {
        base.Initialize(inQuizFieldModel);
        var reading = Reading.Chapter;
        btnText.Show(inQuizFieldModel, reading.Layout);
        audioBtn!.At(reading, Anchor.Left, 12, Dress.Lip / 2);
        // With a voice, 72 is added before the text; without one, the text starts at the margin. A
        // text 200 wide with a voice thus prefers 272 plus margins and mark room.
        Dress.StartRoom = audioBtn!.Object.Active ? VoiceRoom : 0;
    }

    public override void Select()
    {
        base.Select();
        PlayAudio();
    }

    protected override void RaiseTap() => OnClick?.Invoke(this);
    /// <summary>
    /// An event can be set to null only in the class that declares it, so this can't be done in the
    /// base. It drops all listeners at once.
    /// </summary>
    protected override void ForgetListeners() => OnClick = null;
}
