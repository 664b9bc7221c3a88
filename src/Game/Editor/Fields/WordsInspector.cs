using Norvel.Ui;
using Norvel.Ui.Staff;

namespace Norvel.Editor.Fields;

/// <summary>
/// The input line for one piece: its type, its text and its position. The Enter key
/// adds the piece and keeps the focus, so that a text can be typed without the mouse.
/// </summary>
sealed class WordsInspector
{
    readonly WordType[] types;
    readonly int usual;
    readonly ChoiceRow? kind;
    readonly EditedText text;
    readonly Button toTheLeft, toTheRight, add, change;
    readonly FieldRow row;
    string shown = "";
    WordType shownType, wordsType;
    bool changes, beginsWithLine;

    /// <summary>
    /// Raised when the <see cref="Pending"/> piece must be added to the text, and after it a line break if <see cref="BreaksLine"/> is true.
    /// </summary>
    public event Action? OnSubmit;
    /// <summary>Raised for every typed key, and when another type of piece is chosen.</summary>
    public event Action? OnTyped;
    /// <summary>Raised with 1 to move the piece towards the end of the text, and with -1 to move it towards the beginning.</summary>
    public event Action<int>? OnMove;
    /// <summary>Raised when the author types a character that the stored text needs as a separator.</summary>
    public event Action? OnRefused;

    /// <param name="inSigns">The characters that can't be typed here.</param>
    public WordsInspector(FieldRow inRow, WordType[] inTypes, TemplateName inTemplate, string inSigns)
    {
        (row, types) = (inRow, inTypes);
        var inside = inRow.Inside();
        if (inTypes.Length > 1)
        {
            kind = inRow.Put(ChoiceRow.Build(inside, "Kind", inTemplate switch
            {
                TemplateName.DisassembleSentence => ["Word goes on", "Word ends", "New line"],
                TemplateName.SelectWord => ["Text", "To tap", "New line"],
                _ => ["Text", "Gap", "New line"],
            }));
            kind.OnChosen += _ =>
            {
                ShowKind();
                OnTyped?.Invoke();
                Focus();
            };
            usual = inTemplate == TemplateName.DisassembleSentence ? 1 : 0;
        }
        text = inRow.Put(EditedText.Build(inside, "Piece", inTypes[0] switch { WordType.Decoy => "A wrong word", WordType.Word => "The next word", _ => "A piece of the text" }), inStretches: true);
        toTheLeft = Move("To the left", "back", -1);
        toTheRight = Move("To the right", "next", 1);
        add = Push("Add", "plus");
        change = Push("Change", "check");
        text.OnGrown += inRow.Arrange;
        text.Field.OnChanged += _ =>
        {
            if (Type == WordType.Line && HasWords) GoOnWriting();
            ShowButtons();
            OnTyped?.Invoke();
        };
        text.Field.OnSubmitted += _ => Submit();
        text.Field.Filter = (_, _, letter) =>
        {
            if (!inSigns.Contains(letter)) return letter;
            OnRefused?.Invoke();
            return '\0';
        };
    }

    /// <summary>The maximum length of the piece.</summary>
    public int Room { set => text.Field.Limit = Math.Max(1, value); }

    WordType Type => types[kind?.Chosen ?? 0];

    Button Push(string inWord, string inGlyph)
    {
        var button = row.Put(row.Inside().StaffPush(inWord, inWord, StaffLook.Next, inGlyph));
        button.OnClick += Submit;
        return button;
    }

    Button Move(string inName, string inGlyph, int inWay)
    {
        var button = row.Put(row.Inside().StaffTool(inName, inGlyph));
        button.TakesFocus = false;
        // In an Arabic text, later words stand further to the left.
        button.OnClick += () => OnMove?.Invoke(inWay * Reading.Chapter.Way);
        return button;
    }

    /// <summary>Shows the piece to be changed, or an empty input line if there is none.</summary>
    public void Show(WordModel? inWord)
    {
        changes = inWord != null;
        kind?.Chosen = inWord == null ? usual : Math.Max(0, Array.IndexOf(types, inWord.Type));
        wordsType = types[usual];
        shownType = Type;
        text.Field.SetSilently(shown = inWord?.TextValue ?? "");
        ShowKind();
    }

    /// <summary>
    /// Enables each arrow if the piece can move in its direction. Both keep their
    /// positions, so that repeated presses on one arrow never hit the other.
    /// </summary>
    /// <param name="inPlace">The position of the piece; below 0 for a new one, which comes last.</param>
    public void ShowWays(int inPlace, int inCount)
    {
        var (earlier, later) = Reading.Chapter.FromRight ? (toTheRight, toTheLeft) : (toTheLeft, toTheRight);
        earlier.Object.Active = later.Object.Active = inPlace >= 0;
        (earlier.Interactable, later.Interactable) = (inPlace > 0, inPlace < inCount - 1);
        row.Arrange();
    }

    void ShowKind()
    {
        if (Type != WordType.Line) wordsType = Type;
        beginsWithLine = Type == WordType.Line && !changes && !HasWords;
        change.Object.Active = changes && !BreaksLine;
        add.Object.Active = !change.Object.Active;
        row.Arrange();
        ShowButtons();
    }

    /// <summary>
    /// Called when the author types while "New line" is chosen. The text becomes a piece of the type
    /// chosen before. If "New line" was chosen before the first letter, the line break comes first.
    /// </summary>
    void GoOnWriting()
    {
        var typed = text.Field.Value;
        if (beginsWithLine)
        {
            text.Field.SetSilently("");
            OnSubmit?.Invoke();
        }
        kind!.Chosen = Array.IndexOf(types, wordsType);
        ShowKind();
        text.Field.Value = typed;
    }

    bool HasWords => !string.IsNullOrWhiteSpace(text.Field.Value);

    void ShowButtons() => add.Interactable = change.Interactable = Type == WordType.Line || HasWords;

    void Submit()
    {
        if (Type == WordType.Line || HasWords) OnSubmit?.Invoke();
        // The author can type the next piece at once.
        Focus();
    }

    /// <summary>Moves the focus to the end of the text.</summary>
    public void Focus()
    {
        text.Field.Focus();
        text.Field.Caret = text.Field.Value.Length;
    }

    /// <summary>The text that was typed or changed and is not added yet, with its type; null if there is none.</summary>
    public (string text, WordType type)? Pending => HasWords && (text.Field.Value != shown || changes && wordsType != shownType) ? (text.Field.Value, wordsType) : null;

    /// <summary>Whether a line break must be added after the open piece. The piece itself isn't turned into one.</summary>
    public bool BreaksLine => Type == WordType.Line && shownType != WordType.Line;

    /// <summary>Adds the pending piece, because the author goes on elsewhere.</summary>
    public void End()
    {
        if (Pending != null || BreaksLine) OnSubmit?.Invoke();
    }
}
