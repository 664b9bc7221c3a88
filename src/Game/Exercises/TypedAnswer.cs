using Norvel.App;
using Norvel.Ui;
using Norvel.Ui.Keyboard;

namespace Norvel.Exercises;

/// <summary>
/// A field into which pupils type an answer, or in which one is given. It knows how it looks at every moment, which keyboard
/// serves it, and whether the answer is right. The keys of the computer always write into it.
/// </summary>
public sealed class TypedAnswer : SceneBehaviour, IPointerClick
{
    const float SmallestText = 26, FirstLetterAfter = 0.1f;

    Box halo = null!;
    float textSize;
    bool isJudged, isRight, isLong;

    public InputField Field { get; private set; } = null!;
    public PieceDress Dress { get; private set; } = null!;
    /// <summary>The right answer.</summary>
    public string Expected { get; private set; } = "";
    public bool IsGiven { get; private set; }
    /// <summary>It stands in a sentence, where capitals and a last sign don't matter.</summary>
    public bool IsWord { get; set; }
    /// <summary>It stands in a crossword, where accents don't matter either.</summary>
    public bool IsLetter { get; set; }
    /// <summary>The keyboard on the screen lies below it and stays open, whatever else is pressed. Else it comes for answers that need its signs, if it has all of them.</summary>
    public bool ServedFromBelow { get; set; }
    /// <summary>That keyboard comes for digits alone, too.</summary>
    public bool HasScreenKeys { get; set; }
    /// <summary>The empty field among those that are typed next.</summary>
    public bool IsNext { get; set { field = value; Show(); } }

    /// <summary>It gets the keyboard.</summary>
    public event Action? OnEntered;
    /// <summary>It was pressed, also when it had the keyboard already.</summary>
    public event Action? OnPressed;
    /// <summary>The text became another one.</summary>
    public event Action? OnTyped;

    public string Value { get => Field.Value; set => Field.Value = value; }
    public bool IsEmpty => string.IsNullOrWhiteSpace(Value);
    public bool IsCorrect => IsGiven
        || (IsLetter ? TypedText.IsSameLetter(Value, Expected)
        : IsWord ? TypedText.IsSameWord(Value, Expected, PlayLanguage.Current)
        : TypedText.IsSame(Value, Expected, PlayLanguage.Current));
    /// <summary>What the whole text would need in one line.</summary>
    public float PreferredWidth => Field.PreferredWidth;

    static VirtualKeyboardSystem Keyboards => Need<VirtualKeyboardSystem>();

    public static TypedAnswer Build(Builder inInside, string inName, float inTextSize = 46, float inMargin = 20, string inPlaceholder = "…")
    {
        var field = inInside.Input(inName, inPlaceholder, new TextStyle(inTextSize, 700) { Color = Look.Ink, Anchor = TextAnchor.MiddleCenter }, inMargin).Size(200, 84);
        return Build(field, inTextSize);
    }

    /// <summary>For thoughts of one's own, in as many lines as they need. They scroll with the caret, and nobody marks them.</summary>
    public static TypedAnswer BuildLong(Builder inInside, string inName, float inTextSize = 42)
    {
        var answer = Build(inInside.TextArea(inName, "", new TextStyle(inTextSize, 500) { Color = Look.Ink }, 36), inTextSize);
        answer.isLong = true;
        answer.Field.Get<Box>()!.Corner = 28;
        answer.SetHalo(8);
        return answer;
    }

    static TypedAnswer Build(InputField inField, float inTextSize)
    {
        var face = inField.Get<Box>()!;
        var answer = inField.Object.Add(new TypedAnswer { Field = inField, textSize = inTextSize });
        answer.halo = ControlVerbs.Halo(face);
        answer.Dress = face.AsPiece(inField.Text, 0, 4);
        answer.Dress.MarkOnCorner = true;
        answer.Dress.MarkSize = 38;
        answer.Dress.LiesFlatWhenJudged = true;
        if (!inField.MultiLine) inField.Drawn = TypedText.Drawn;
        inField.OnStateChanged += answer.FocusChanged;
        inField.OnChanged += answer.Typed;
        return answer;
    }

    /// <param name="inIsGiven">It stands there from the beginning, and nobody types.</param>
    public void Initialize(string inExpected, bool inIsGiven = false)
    {
        // Nobody sees a blank that an author left at the end.
        Expected = inExpected.Trim();
        IsGiven = inIsGiven || Expected.Length > 0 && !TypedText.CanBeTyped(Expected);
        Field.Interactable = !IsGiven;
        if (isLong) Field.Text.Anchor = Field.Placeholder!.Anchor = Reading.Chapter.Of(TextAnchor.UpperLeft);
        Clear();
    }

    /// <summary>For numbers only, as long as the answer is one.</summary>
    public void TakeNumbers(bool inOnlyNumbers) =>
        Field.Content = inOnlyNumbers && int.TryParse(TypedText.Bare(Expected, PlayLanguage.Current), out _) ? InputContent.WholeNumber : InputContent.Standard;

    public void SetTextSize(float inSize)
    {
        textSize = inSize;
        if (Field.Placeholder is { } hint) hint.Size = inSize;
        FitText();
    }

    /// <summary>Another try.</summary>
    public void Clear() => Put(IsGiven ? Expected : "", false);

    /// <summary>Shows the right answer.</summary>
    public void ShowAnswer()
    {
        if (IsGiven) return;
        // It is there to read: a field that is typed into shows fractions as they are stored.
        if (Field.HasFocus) Host.Input.Focus(null);
        Put(Expected, true);
    }

    void Put(string inText, bool inIsAnswer)
    {
        StopSample();
        Field.Value = inText;
        isJudged = isRight = inIsAnswer;
        Show();
    }

    /// <summary>Marks what was typed. An empty field says nothing.</summary>
    public void Judge() => Judge(IsCorrect);

    public void Judge(bool inIsRight)
    {
        isRight = inIsRight;
        isJudged = !IsGiven && !IsEmpty;
        Show();
    }

    void Typed(string inText)
    {
        isJudged = false;
        Show();
        // Whoever makes the field wider asks what the text needs at its full size.
        SetFullSize();
        OnTyped?.Invoke();
        FitText();
    }

    void SetFullSize()
    {
        if (!isLong) Field.Text.Style = Field.Text.Style with { Size = textSize, Wrap = true, Overflow = TextOverflow.Shrink };
    }

    /// <summary>A long text becomes smaller and then wraps. What is longer still scrolls with the caret.</summary>
    public void FitText()
    {
        if (isLong) return;
        SetFullSize();
        var text = Field.Text;
        if (text.Value.Length > 0 && text.Layout.Size < MathF.Min(SmallestText, textSize)) text.Style = text.Style with { Size = SmallestText, Overflow = TextOverflow.Overflow };
        Field.ShowAgain();
    }

    void FocusChanged(ControlState inState)
    {
        Show();
        var hasFocus = inState.HasFlag(ControlState.Focused);
        if (hasFocus == halo.Object.Active) return;
        halo.Object.Active = hasFocus;
        if (hasFocus) OnEntered?.Invoke();
        // The whole scene may be going.
        else if (!ServedFromBelow) Application.GetSystem<VirtualKeyboardSystem>()?.CloseKeyboardDialog();
    }

    void Show()
    {
        // Fractions stand as in a schoolbook, but not while somebody types them.
        Field.Text.Mode = Field.HasFocus || isLong ? TextMode.Plain : TextMode.Math;
        Dress.State = isJudged ? isRight ? PieceState.Right : PieceState.Wrong
            : IsGiven ? PieceState.Given
            : Field.HasFocus ? PieceState.Typing
            : !IsEmpty ? PieceState.Placed
            : IsNext ? PieceState.Target : PieceState.ToUse;
    }

    /// <summary>Fields that lie close together have a narrower halo.</summary>
    public void SetHalo(float inWide)
    {
        halo.Fill(-inWide, -inWide, -inWide, -inWide);
        halo.Border = inWide;
        halo.Corner = Field.Get<Box>()!.Corner + inWide;
    }

    public void OnPointerClick(PointerEvent inEvent)
    {
        if (Field.IsInteractable) OpenKeyboard();
        OnPressed?.Invoke();
    }

    public void OpenKeyboard()
    {
        if (ServedFromBelow) Keyboards.OpenKeyboardAtMiddleScreen(Field, false);
        else if (TypedText.FitsKeys(Expected) && (HasScreenKeys || TypedText.NeedsSigns(Expected))) Keyboards.OpenKeyboard(Field);
    }

    /// <summary>Types something by itself, letter by letter and again from the start.</summary>
    public void TypeSample(string inText, float inSecondsPerLetter)
    {
        if (IsGiven || inText.Length == 0) return;
        var typed = 0;
        CallLater(nameof(TypeSample), () =>
        {
            typed = typed == inText.Length ? 0 : typed + 1;
            Value = inText[..typed];
        }, FirstLetterAfter, inSecondsPerLetter);
    }

    void StopSample() => CancelCall(nameof(TypeSample));

    public override void ReleaseReferences() => OnEntered = OnPressed = OnTyped = null;
}
