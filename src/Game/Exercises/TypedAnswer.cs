using Norvel.App;
using Norvel.Ui;
using Norvel.Ui.Keyboard;

namespace Norvel.Exercises;

/// <summary>
/// A field for an answer that pupils type, or one that shows a given answer. It controls its own look, opens the screen keyboard that fits the
/// answer, and judges the answer. The computer's own keys always work, except letters of another script than that of the answer: if the keyboard
/// writes such letters, the pupil gets letters to tap.
/// </summary>
public sealed class TypedAnswer : SceneBehaviour, IPointerClick
{
    const float SmallestText = 26, FirstLetterAfter = 0.1f;
    /// <summary>What the keys for 0 to 9 write on a French keyboard without the Shift key.</summary>
    const string DigitsWithoutShift = "à&é\"'(-è_ç";

    Box halo = null!;
    float textSize;
    bool isJudged, isRight, isLong;

    public InputField Field { get; private set; } = null!;
    public PieceDress Dress { get; private set; } = null!;
    /// <summary>The right answer.</summary>
    public string Expected { get; private set; } = "";
    public bool IsGiven { get; private set; }
    /// <summary>Whether the answer stands in a sentence, where capitals and a final punctuation mark don't matter.</summary>
    public bool IsWord { get; set; }
    /// <summary>Whether the answer is a letter of a crossword, where accents don't matter either.</summary>
    public bool IsLetter { get; set; }
    /// <summary>Whether the answer is the result of a calculation, where the sign of a currency before the number may be left out.</summary>
    public bool IsResult { get; set; }
    /// <summary>
    /// Whether the screen keyboard lies below the field and stays open, whatever the pupil presses. Otherwise it opens only for answers that contain a
    /// sign such as + or =, and only if it has keys for the whole answer.
    /// </summary>
    public bool ServedFromBelow { get; set; }
    /// <summary>Whether the screen keyboard also opens for answers that consist of digits.</summary>
    public bool HasScreenKeys { get; set; }
    /// <summary>Whether the exercise itself shows letters to tap.</summary>
    public bool HasOwnLetters { get; set; }
    /// <summary>Highlights the field while it is empty, because the pupil types there next.</summary>
    public bool IsNext { get; set { field = value; Show(); } }

    /// <summary>Raised when the field receives the keyboard focus.</summary>
    public event Action? OnEntered;
    /// <summary>Raised by every press, even if the field already has the keyboard focus.</summary>
    public event Action? OnPressed;
    /// <summary>Raised when the text changes.</summary>
    public event Action? OnTyped;

    public string Value { get => Field.Value; set => Field.Value = value; }
    public bool IsEmpty => string.IsNullOrWhiteSpace(Value);
    public bool IsCorrect => IsGiven
        || (IsLetter ? TypedText.IsSameLetter(Value, Expected)
        : IsWord || IsTapped ? TypedText.IsSameWord(Value, Expected, PlayLanguage.Current)
        : IsResult ? TypedText.IsSameResult(Value, Expected, PlayLanguage.Current)
        : TypedText.IsSame(Value, Expected, PlayLanguage.Current));
    /// <summary>The width that the field needs to show its whole text on one line.</summary>
    public float PreferredWidth => Field.PreferredWidth;

    static VirtualKeyboardSystem Keyboards => Need<VirtualKeyboardSystem>();

    public static TypedAnswer Build(Builder inInside, string inName, float inTextSize = 46, float inMargin = 20, string inPlaceholder = "…")
    {
        var field = inInside.Input(inName, inPlaceholder, new TextStyle(inTextSize, 700) { Color = Look.Ink, Anchor = TextAnchor.MiddleCenter }, inMargin).Size(200, 84);
        return Build(field, inTextSize);
    }

    /// <summary>
    /// Creates a field for the pupil's own thoughts, with as many lines as they need. The text scrolls with the caret and isn't marked as right or
    /// wrong.
    /// </summary>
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
        inField.Refuses = answer.Refuses;
        inField.OnStateChanged += answer.FocusChanged;
        inField.OnChanged += answer.Typed;
        return answer;
    }

    /// <param name="inIsGiven">Whether the field shows its answer from the beginning, so that pupils type nothing.</param>
    public void Initialize(string inExpected, bool inIsGiven = false)
    {
        // Pupils can't see a blank that an author left at the end.
        Expected = inExpected.Trim();
        IsGiven = inIsGiven || Expected.Length > 0 && !TypedText.CanBeTyped(Expected);
        Field.Interactable = !IsGiven;
        if (isLong) Field.Text.Anchor = Field.Placeholder!.Anchor = Reading.Chapter.Of(TextAnchor.UpperLeft);
        Clear();
    }

    /// <summary>Restricts the field to whole numbers if the author wants only numbers and the answer is a whole number without a plus sign.</summary>
    public void TakeNumbers(bool inOnlyNumbers)
    {
        var expected = TypedText.Bare(Expected, PlayLanguage.Current);
        Field.Content = inOnlyNumbers && int.TryParse(expected, out _) && expected[0] != '+' ? InputContent.WholeNumber : InputContent.Standard;
    }

    public void SetTextSize(float inSize)
    {
        textSize = inSize;
        if (Field.Placeholder is { } hint) hint.Size = inSize;
        FitText();
    }

    /// <summary>Clears the field for another attempt. A given answer stays.</summary>
    public void Clear() => Put(IsGiven ? Expected : "", false);

    /// <summary>Shows the right answer.</summary>
    public void ShowAnswer()
    {
        if (IsGiven) return;
        // A field with the focus shows fractions as they are stored and not as they are drawn, so it loses the focus.
        if (Field.HasFocus) Host.Keyboard.Focus(null);
        Put(Expected, true);
    }

    void Put(string inText, bool inIsAnswer)
    {
        StopSample();
        Field.Value = inText;
        isJudged = isRight = inIsAnswer;
        Show();
    }

    /// <summary>Marks the typed text as right or wrong. An empty field gets no mark.</summary>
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
        // Handlers that widen the field need the width of the text at its full size.
        SetFullSize();
        OnTyped?.Invoke();
        FitText();
    }

    void SetFullSize()
    {
        if (!isLong) Field.Text.Style = Field.Text.Style with { Size = textSize, Wrap = true, Overflow = TextOverflow.Shrink };
    }

    /// <summary>Shrinks a long text, then lets it wrap. If it still doesn't fit, it scrolls with the caret.</summary>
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
        if (hasFocus)
        {
            OfferLetters();
            OnEntered?.Invoke();
        }
        // While a scene closes, the keyboard system may no longer exist.
        else if (!ServedFromBelow) Application.GetSystem<VirtualKeyboardSystem>()?.CloseKeyboardDialog();
    }

    /// <summary>The script in which the pupil has to write; null if any letter may be right. Own thoughts are written in the chapter's language.</summary>
    Script? Needed => HasOwnLetters ? null : !isLong ? TypedText.ScriptOf(Expected) : PlayLanguage.Current == ContentLanguage.Arabic ? Script.Arabic : Script.Latin;

    /// <summary>Whether the pupil gets letters to tap. They include no capitals, so capitals don't count then.</summary>
    bool IsTapped => WritesOtherScript || LacksAccents;

    /// <summary>Whether the keyboard writes another script than the answer needs. The last typed letter tells its script more reliably than the system.</summary>
    bool WritesOtherScript => Needed is { } needed && (Keyboards.Typed ?? TypedText.ScriptOf(Host.KeyLetter())) is { } written && written != needed;

    /// <summary>
    /// Whether the chapter is in French and the keyboard has no accents, like English ones. This is also true for answers without accents: otherwise the
    /// letters to tap would tell where one is needed.
    /// </summary>
    bool LacksAccents => Needed == Script.Latin && !IsLetter && PlayLanguage.Current == ContentLanguage.French && !Host.HasKey('é');

    void OfferLetters() => Keyboards.ShowLetters(Field, IsTapped ? Needed : null);

    /// <summary>Refuses letters of the wrong script, except in the pupil's own thoughts.</summary>
    bool Refuses(string inTyped)
    {
        if (IsPlainNumber && Host.HasKey('é') && inTyped is [var sign] && DigitsWithoutShift.IndexOf(sign) is >= 0 and var digit)
        {
            Field.Type($"{digit}");
            return true;
        }
        if (TypedText.ScriptOf(inTyped) is not { } script) return false;
        // Arabic keyboards for Tunisia write é, è, ç and à, too, so these letters don't tell the script.
        if (!DigitsWithoutShift.Contains(inTyped)) Keyboards.Typed = script;
        OfferLetters();
        return !isLong && Needed is { } needed && needed != script;
    }

    /// <summary>Whether the answer consists of digits, perhaps with a decimal comma.</summary>
    bool IsPlainNumber => TypedText.Bare(Expected, PlayLanguage.Current) is [>= '0' and <= '9', ..] number && number.All(static sign => char.IsAsciiDigit(sign) || sign == '.');

    void Show()
    {
        // Fractions are drawn as in a schoolbook, except while the pupil types.
        Field.Text.Mode = Field.HasFocus || isLong ? TextMode.Plain : TextMode.Math;
        Dress.State = isJudged ? isRight ? PieceState.Right : PieceState.Wrong
            : IsGiven ? PieceState.Given
            : Field.HasFocus ? PieceState.Typing
            : !IsEmpty ? PieceState.Placed
            : IsNext ? PieceState.Target : PieceState.ToUse;
    }

    /// <summary>Sets the width of the halo around a focused field. Fields that lie close together need a narrower one.</summary>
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
        var needed = IsResult ? TypedText.WithoutCurrency(Expected) : Expected;
        if (ServedFromBelow) Keyboards.OpenKeyboardAtMiddleScreen(Field, false);
        else if (TypedText.FitsKeys(needed) && (HasScreenKeys || TypedText.NeedsSigns(needed))) Keyboards.OpenKeyboard(Field, Hints);
    }

    /// <summary>The exercise's pictures, without small ones such as signs on buttons, and the texts of the piece to which the field belongs.</summary>
    List<Component> Hints =>
    [
        .. Object.GetUpwards<TemplateBase>()?.Object.GetAll<Image>().Where(image => image.Rect.Height > Rect.Height) ?? [],
        .. Object.GetUpwards<BlockBase>()?.Object.GetAll<Text>() ?? []
    ];

    /// <summary>Types a text by itself, letter by letter and again from the start, to show a beginner what to do.</summary>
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
