using System.Globalization;
using System.Text;

namespace Norvel.Engine;

public enum InputContent { Standard, Masked, WholeNumber }

/// <summary>A field for typed text. All positions are indexes into the text in its logical order.</summary>
public partial class InputField : Control, IDragged, IScrolled, IPreferredSize
{
    const char Mask = '●';
    const double DoublePress = 0.4;

    readonly InputHistory history = new();
    string value = "", composition = "";
    InputContent content;
    int caret, mark;
    double pressedAt = double.NegativeInfinity;

    // The caret already shows that the field has the focus.
    public InputField() => Face = null;

    /// <summary>Raised when the text changes, except by <see cref="SetSilently"/>.</summary>
    public event Action<string>? OnChanged;
    /// <summary>Raised when the text is complete: the user pressed Enter, or the field lost the focus.</summary>
    public event Action<string>? OnFinished;
    /// <summary>Raised after <see cref="OnFinished"/> when the user pressed Enter.</summary>
    public event Action<string>? OnSubmitted;

    /// <summary>Raised when the limit cut off a part of the typed or pasted text.</summary>
    public event Action? OnFull;

    /// <summary>Raised when the user presses Backspace in an empty field.</summary>
    public event Action? OnNothingToErase;

    public string Value { get => value; set => Assign(value, true); }
    public void SetSilently(string inValue) => Assign(inValue, false);

    public InputContent Content { get => content; set { content = value; Show(); } }
    /// <summary>Gets the text so far, the position and the typed character. Returns the character to insert, or '\0' to refuse it.</summary>
    public Func<string, int, char, char>? Filter { get; set; }
    /// <summary>Gets each key first. It returns true for a key that has another purpose, such as an arrow key that moves to the next field.</summary>
    public Func<Key, bool>? Takes { get; set; }
    /// <summary>
    /// Gets each text from the computer's keyboard first. It returns true for a text that the field must not write. Pasted text and
    /// <see cref="Type"/> don't call it.
    /// </summary>
    public Func<string, bool>? Refuses { get; set; }
    /// <summary>The maximum length of typed text; 0 for no limit.</summary>
    public int Limit { get; set; }
    /// <summary>Whether the Enter key begins a new line. Otherwise it ends the input, also in a field that wraps its text.</summary>
    public bool MultiLine { get; set; }
    public bool ReadOnly { get; set; }
    /// <summary>Whether the Escape key only ends the input. Pressed again, it leaves the screen.</summary>
    public bool EndsOnEscape { get; set; }
    /// <summary>False for fields that get their text from another keyboard, such as one on the screen.</summary>
    public bool TakesKeys { get; set; } = true;

    public int Caret { get => caret; set => Select(value, value); }
    public int SelectionStart => Math.Min(caret, mark);
    public int SelectionEnd => Math.Max(caret, mark);
    public string Selected => value[SelectionStart..SelectionEnd];

    /// <summary>Selects the text between two positions and moves the caret to the second.</summary>
    public void Select(int inFrom, int inTo)
    {
        mark = Math.Clamp(inFrom, 0, value.Length);
        caret = Math.Clamp(inTo, 0, value.Length);
        Show();
    }

    public void SelectAll() => Select(0, value.Length);

    void Assign(string? inValue, bool inTell)
    {
        inValue ??= "";
        if (value == inValue) return;
        // A caret at the end of the old text moves to the end of the new one.
        var wasAtEnd = caret == value.Length;
        value = inValue;
        composition = "";
        history.Clear();
        caret = mark = wasAtEnd ? value.Length : Math.Min(caret, value.Length);
        Show();
        if (inTell) OnChanged?.Invoke(value);
    }

    void Replace(int inFrom, int inTo, string inText)
    {
        if (inFrom == inTo && inText.Length == 0) return;
        history.Record(value, inFrom, inTo, inText);
        value = string.Concat(value.AsSpan(0, inFrom), inText, value.AsSpan(inTo));
        caret = mark = inFrom + inText.Length;
        Show();
        OnChanged?.Invoke(value);
    }

    /// <summary>Replaces the selection with typed or pasted text, as far as the field accepts it.</summary>
    public void Type(string inText)
    {
        if (ReadOnly || !IsInteractable) return;
        var start = SelectionStart;
        var rest = string.Concat(value.AsSpan(0, start), value.AsSpan(SelectionEnd));
        var (typed, isFull) = (new StringBuilder(), false);
        foreach (var letter in Flow(inText, start > 0 && !char.IsWhiteSpace(value[start - 1])))
        {
            isFull = Limit > 0 && rest.Length + typed.Length >= Limit;
            if (isFull) break;
            // The whole text is built only when a check needs it, because a pasted text may be long.
            var accepted = Accept(letter, start + typed.Length, () => rest.Insert(start, typed.ToString()));
            if (accepted != '\0') typed.Append(accepted);
        }
        // The limit may have cut a character that is stored as a surrogate pair. The first half alone is invalid.
        if (typed.Length > 0 && char.IsHighSurrogate(typed[^1])) typed.Length--;
        if (typed.Length > 0) Replace(start, SelectionEnd, typed.ToString());
        if (isFull) OnFull?.Invoke();
    }

    /// <summary>
    /// Replaces the tabs of a pasted text by spaces, and in a field of one line the line breaks, too. Those at
    /// the end of the text are removed, because a copied password often ends with a line break.
    /// </summary>
    string Flow(string inText, bool inFollowsWord)
    {
        // Word processors store a line break within a paragraph as a vertical tab.
        var text = inText.Replace('\v', '\n').ReplaceLineEndings("\n");
        if (MultiLine) return text.Contains('\t') ? string.Join('\n', text.Split('\n').Select(static line => Words(line, '\t'))) : text;
        if (text.AsSpan().IndexOfAny('\t', '\n') < 0) return text;
        var words = Words(text, '\t', '\n');
        return inFollowsWord && words.Length > 0 && char.IsWhiteSpace(text[0]) ? " " + words : words;
    }

    static string Words(string inText, params char[] inBetween) =>
        string.Join(' ', inText.Split(inBetween, StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries));

    /// <summary>Removes the last character, for keyboards on the screen.</summary>
    public void EraseLast()
    {
        if (value.Length == 0) OnNothingToErase?.Invoke();
        else Caret = value.Length;
        Erase(LetterBefore(value.Length));
    }

    char Accept(char inLetter, int inPlace, Func<string> inText)
    {
        if (char.IsControl(inLetter) && !(MultiLine && inLetter == '\n')) return '\0';
        if (content == InputContent.WholeNumber)
        {
            // Arabic keyboards type digits of their own.
            var digit = CharUnicodeInfo.GetDecimalDigitValue(inLetter);
            if (digit >= 0) inLetter = (char)('0' + digit);
            else if (inLetter != '-' || inPlace != 0 || inText().StartsWith('-')) return '\0';
        }
        return Filter?.Invoke(inText(), inPlace, inLetter) ?? inLetter;
    }

    public override void OnText(string inText)
    {
        if (!TakesKeys) return;
        composition = "";
        if (Refuses?.Invoke(inText) != true) Type(inText);
        Show();
    }

    public override void OnComposition(string inText)
    {
        if (!TakesKeys || ReadOnly || composition == inText) return;
        if (caret != mark) Erase(caret);
        composition = inText;
        Show();
    }

    public override bool OnKey(InputEvent inEvent)
    {
        if (!TakesKeys) return false;
        // While a character is being composed, its keys belong to the input method. Only the Tab key still moves the focus.
        if (composition.Length > 0) return inEvent.Key != Key.Tab;
        if (Takes?.Invoke(inEvent.Key) == true) return true;
        var isShift = (inEvent.Mods & KeyMods.Shift) != 0;
        var isCommand = (inEvent.Mods & (KeyMods.Control | KeyMods.Command)) != 0;
        switch (inEvent.Key)
        {
            case Key.Escape when EndsOnEscape: Host.Keyboard.Focus(null); return true;
            case Key.Enter when MultiLine && !isCommand: Type("\n"); return true;
            case Key.Enter: Submit(); return true;
            case Key.Left or Key.Right: Walk(inEvent.Key == Key.Right != Layout.RightToLeft, isCommand, isShift); return true;
            case Key.Up or Key.Down when text.Wrap: Climb(inEvent.Key == Key.Down, isShift); return true;
            case Key.Home: Go(isCommand ? 0 : Layout.LineAt(caret).start, isShift); return true;
            case Key.End: Go(isCommand ? value.Length : LineEnd(), isShift); return true;
            case Key.Backspace when value.Length == 0: OnNothingToErase?.Invoke(); return true;
            case Key.Backspace: Erase(isCommand ? WordBefore(caret) : LetterBefore(caret)); return true;
            case Key.Delete: Erase(isCommand ? WordAfter(caret) : ElementAfter(caret)); return true;
            case Key.A when isCommand: SelectAll(); return true;
            case Key.C when isCommand: Copy(); return true;
            case Key.X when isCommand: if (Copy()) Erase(caret); return true;
            case Key.V when isCommand: Type(Host.ReadClipboard()); return true;
            case Key.Z when isCommand && !isShift: Restore(history.Undo(value, caret)); return true;
            case Key.Y or Key.Z when isCommand: Restore(history.Redo(value, caret)); return true;
            default: return false;
        }
    }

    void Restore((string text, int caret)? inStep)
    {
        if (inStep is not var (text, place) || ReadOnly) return;
        value = text;
        caret = mark = place;
        Show();
        OnChanged?.Invoke(value);
    }

    void Submit()
    {
        if (!HasFocus) return;
        Host.Keyboard.Focus(null);
        OnSubmitted?.Invoke(value);
    }

    bool Copy()
    {
        if (content == InputContent.Masked || caret == mark) return false;
        Host.WriteClipboard(Selected);
        return true;
    }

    /// <summary>Removes the selection or, without one, the text between the caret and the given position.</summary>
    void Erase(int inTo)
    {
        if (ReadOnly || !IsInteractable) return;
        if (caret != mark) Replace(SelectionStart, SelectionEnd, "");
        else Replace(Math.Min(caret, inTo), Math.Max(caret, inTo), "");
    }

    void Go(int inPlace, bool inSelect) => Select(inSelect ? mark : inPlace, inPlace);

    void Walk(bool inForwards, bool inWord, bool inSelect)
    {
        if (caret != mark && !inSelect && !inWord) Go(inForwards ? SelectionEnd : SelectionStart, false);
        else if (inForwards) Go(inWord ? WordAfter(caret) : ElementAfter(caret), inSelect);
        else Go(inWord ? WordBefore(caret) : ElementBefore(caret), inSelect);
    }

    void Climb(bool inDown, bool inSelect)
    {
        var line = Layout.CaretAt(caret);
        var y = line.MidY + (inDown ? line.Height : -line.Height) * 1.2f;
        Go(y < 0 ? 0 : y > Layout.Height ? value.Length : Layout.IndexAt(line.Left, y), inSelect);
    }

    // A position between two wrapped lines belongs to the next one. So the caret stops before the last character of its line, usually a space.
    int LineEnd()
    {
        var (start, end) = Layout.LineAt(caret);
        return end > start && Layout.LineAt(end).start == end ? ElementBefore(end) : end;
    }

    int ElementAfter(int inPlace) =>
        inPlace >= value.Length ? value.Length : inPlace + StringInfo.GetNextTextElementLength(value.AsSpan(inPlace));

    int ElementBefore(int inPlace)
    {
        var at = 0;
        for (var next = 0; next < inPlace; next = ElementAfter(next)) at = next;
        return at;
    }

    /// <summary>Returns where the character before a position begins. Backspace removes a vowel mark first, and then its letter.</summary>
    int LetterBefore(int inPlace) =>
        inPlace > 1 && char.IsSurrogatePair(value[inPlace - 2], value[inPlace - 1]) ? inPlace - 2 : Math.Max(0, inPlace - 1);

    int WordAfter(int inPlace)
    {
        while (inPlace < value.Length && IsWord(inPlace)) inPlace++;
        while (inPlace < value.Length && !IsWord(inPlace)) inPlace++;
        return inPlace;
    }

    int WordBefore(int inPlace)
    {
        while (inPlace > 0 && !IsWord(inPlace - 1)) inPlace--;
        while (inPlace > 0 && IsWord(inPlace - 1)) inPlace--;
        return inPlace;
    }

    // In a masked text, moves by word must not reveal where words end.
    bool IsWord(int inPlace) => content == InputContent.Masked || char.IsLetterOrDigit(value[inPlace]) || ArabicText.IsMark(value[inPlace]);

    public override void OnPointerDown(PointerEvent inEvent)
    {
        base.OnPointerDown(inEvent);
        if (inEvent.Button != PointerButton.Primary || !IsInteractable) return;
        var place = PlaceAt(inEvent.Position);
        var isSecond = Host.Clock.Seconds - pressedAt < DoublePress && place >= SelectionStart && place <= SelectionEnd;
        pressedAt = Host.Clock.Seconds;
        if (isSecond) SelectWord(place);
        else Select(place, place);
    }

    void SelectWord(int inPlace)
    {
        var (from, to) = (inPlace, inPlace);
        while (from > 0 && IsWord(from - 1)) from--;
        while (to < value.Length && IsWord(to)) to++;
        Select(from, to);
    }

    public void OnDrag(PointerEvent inEvent)
    {
        if (IsInteractable) Select(mark, PlaceAt(inEvent.Position));
    }

    protected override bool ShowsFocus(bool inByKeyboard) => true;

    public override void OnFocus(bool inByKeyboard)
    {
        base.OnFocus(inByKeyboard);
        if (inByKeyboard) SelectAll();
        Show();
    }

    public override void OnBlur()
    {
        base.OnBlur();
        // Text that the input method hasn't finished counts as typed.
        if (composition.Length > 0)
        {
            var open = composition;
            composition = "";
            Type(open);
        }
        mark = caret;
        // The user may have scrolled a paragraph away from its caret, and goes on reading there.
        var place = text.Rect.AnchoredPosition;
        Show();
        if (MultiLine) text.Rect.AnchoredPosition = place;
        OnFinished?.Invoke(value);
    }
}
