/*
 * Passes each tap on a letter button to the listeners of OnClick, which can read the letter from
 * Value. A tap leaves the letter and its state as they are, so it can be chosen again. ResetBlock
 * and RemoveEvents both drop the listeners, so they must be added again before the piece is
 * reused.
 */
using Norvel.Presentation;
using Norvel.Ui;

namespace Norvel.Exercises.Pieces;

/// <summary>A letter that the pupil can tap any number of times.</summary>
public sealed class LetterBlock : BlockBase
{
    const float Side = 128;

    Button button = null!;
    Image blank = null!;

    public Text text = null!;

    public event Action<LetterBlock>? OnClick;

    public string Value => text.Value;
    /// <summary>Whether the keyboard focus is on this letter.</summary>
    public bool HasKeyboard => button.State.HasFlag(ControlState.Focused);

    public static LetterBlock Build(Builder inParent)
    {
        var button = inParent.Button("Letter", Look.Paper, 28).Size(Side, Side);
        var piece = button.Object.Add(new LetterBlock { button = button });
        piece.text = button.Inside().Text("Text", "", 60, 700, Look.Ink);
        piece.text.Overflow = TextOverflow.Shrink;
        piece.blank = button.Inside().Image("Blank", inParent.Host.Pictures.Glyph("space", Look.Ink)).Size(56, 56).Untouchable();
        piece.Dress = button.Get<Box>()!.AsPiece(piece.text);
        piece.Dress.Margin = 8;
        button.OnClick += piece.OnClickButton;
        return piece;
    }

    public void Initialize(string inLetter)
    {
        text.Value = inLetter;
        // Blank text would leave the button looking empty, so a glyph is shown for it. Value still
        // returns the text unchanged.
        blank.Object.Active = string.IsNullOrWhiteSpace(inLetter);
        Dress.State = PieceState.ToUse;
    }

    void OnClickButton()
    {
        // Listeners run before the sound and the animation, so an exception in one of them skips
        // both.
        OnClick?.Invoke(this);
        AudioSystem.Play(AudioList.MajorButtonClick);
        PlayAnimation();
    }

    public override void ResetBlock() => OnClick = null;
    public override bool IsCorrect() => true;

    public override void RemoveEvents()
    {
        base.RemoveEvents();
        OnClick = null;
    }
}
