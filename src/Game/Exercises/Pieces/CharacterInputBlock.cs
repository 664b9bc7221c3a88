using Norvel.Ui;

namespace Norvel.Exercises.Pieces;

/// <summary>A square for one letter of a crossword. It also shows the number of the word that begins there.</summary>
public sealed class CharacterInputBlock : BlockBase
{
    const float SmallestShared = 66;

    // isNew: the press that selects this letter must not also count as pressing it again. isLedHere: the program moves the caret here, not the pupil.
    bool isNew, isLedHere;
    // The square is too small for number and letter, so a typed letter hides the number.
    bool isNarrow;

    public Text wordTxt = null!;

    /// <summary>Raised when the pupil selects this letter.</summary>
    public event Action<CharacterInputBlock>? OnEntered;
    /// <summary>Raised when the pupil presses the letter that is already selected.</summary>
    public event Action<CharacterInputBlock>? OnPressedAgain;
    public event Action<CharacterInputBlock>? OnTyped;
    /// <summary>Raised when the pupil presses an arrow key, with its step to the right and its step down: -1, 0 or 1.</summary>
    public event Action<CharacterInputBlock, int, int>? OnWalk;
    /// <summary>Raised when the pupil presses Backspace in an empty square.</summary>
    public event Action<CharacterInputBlock>? OnNothingToErase;

    public TypedAnswer Answer { get; private set; } = null!;
    public string Value => Answer.Value;

    public static CharacterInputBlock Build(Builder inParent)
    {
        var answer = TypedAnswer.Build(inParent, "Letter", 50, 4, "").Size(90, 90);
        var piece = answer.Object.Add(new CharacterInputBlock { Answer = answer });
        piece.wordTxt = answer.Inside().Text("Number", "", 26, 700, Look.InkSoft);
        answer.IsLetter = true;
        var field = answer.Field;
        field.Limit = 1;
        field.Filter = static (_, _, letter) => char.IsWhiteSpace(letter) ? '\0' : char.ToUpperInvariant(letter);
        field.Takes = piece.Walk;
        field.OnNothingToErase += () => piece.OnNothingToErase?.Invoke(piece);
        answer.OnEntered += piece.Entered;
        answer.OnPressed += piece.Pressed;
        answer.OnTyped += () =>
        {
            piece.ShowNumber();
            piece.isNew = false;
            if (field.HasFocus && piece.Value.Length > 0) piece.OnTyped?.Invoke(piece);
        };
        piece.Dress = answer.Dress;
        return piece;
    }

    /// <param name="inWordNumber">Empty if no word begins at this letter.</param>
    public void Initialize(string inLetter, string inWordNumber)
    {
        Answer.Initialize(inLetter.ToUpperInvariant());
        wordTxt.Value = inWordNumber;
    }

    /// <param name="inReading">The direction of the crossword's words. The number stands in the corner where they begin.</param>
    public void Resize(float inSide, Reading inReading)
    {
        this.Size(inSide, inSide);
        Answer.Field.Get<Box>()!.Corner = inSide * 0.19f;
        Answer.SetHalo(inSide > 90 ? 8 : 5);
        Answer.SetTextSize(MathF.Max(26, inSide * 0.48f));
        Dress.MarkSize = Math.Clamp(inSide * 0.4f, 24, 38);
        Dress.MarkReach = inSide > 90 ? 14 : 8;
        isNarrow = inSide < SmallestShared;
        wordTxt.Anchor = isNarrow ? TextAnchor.MiddleCenter : inReading.Of(TextAnchor.UpperLeft);
        if (isNarrow) wordTxt.Fill();
        else wordTxt.Fill(inReading, inSide * 0.1f, inSide > 90 ? 4 : 0, 6, 0);
        // The letter is centred in the space that the number leaves.
        Answer.Field.Text.Rect.Parent!.Object.Get<CanvasGroup>()!.Fill(4, isNarrow || inSide > 90 ? 4 : 16, 4, 4);
        ShowNumber();
    }

    void ShowNumber() => wordTxt.Object.Active = !isNarrow || Value.Length == 0;

    void Entered()
    {
        // The selected letter is replaced by the next one that the pupil types.
        Answer.Field.SelectAll();
        isNew = !isLedHere;
        if (isNew) OnEntered?.Invoke(this);
    }

    /// <summary>Returns the step of an arrow key to the right and down; zeros for all other keys.</summary>
    internal static (int Across, int Down) StepOf(Key inKey) =>
        inKey switch { Key.Left => (-1, 0), Key.Right => (1, 0), Key.Up => (0, -1), Key.Down => (0, 1), _ => default };

    bool Walk(Key inKey)
    {
        var (across, down) = StepOf(inKey);
        if ((across, down) == default) return false;
        OnWalk?.Invoke(this, across, down);
        return true;
    }

    void Pressed()
    {
        Answer.Field.SelectAll();
        if (!isNew) OnPressedAgain?.Invoke(this);
        isNew = false;
    }

    /// <summary>Moves the caret here without a press by the pupil.</summary>
    public void Enter()
    {
        isLedHere = true;
        Answer.Field.Focus();
        isLedHere = false;
    }

    public override bool IsCorrect() => Answer.IsCorrect;
    public override void SetColor() => Answer.Judge();

    public override void ResetBlock()
    {
        OnWalk = null;
        OnEntered = OnPressedAgain = OnTyped = OnNothingToErase = null;
        Answer.IsNext = false;
        Answer.Clear();
    }
}
