using Norvel.Ui;
using Norvel.Ui.Staff;

namespace Norvel.Editor.Fields;

/// <summary>The line in which a piece is written: what it is, its words, its place. Enter adds it and stays, so that a text is typed without the mouse.</summary>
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

    /// <summary>What is <see cref="Pending"/> belongs into the text now, and behind it a new line where it <see cref="BreaksLine"/>.</summary>
    public event Action? OnSubmit;
    /// <summary>With every letter, and with another kind.</summary>
    public event Action? OnTyped;
    /// <summary>1 for one place later in the text.</summary>
    public event Action<int>? OnMove;
    /// <summary>A sign was typed that the stored text needs for itself.</summary>
    public event Action? OnRefused;

    /// <param name="inSigns">Those that can't be written here.</param>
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

    /// <summary>How many letters the piece may have.</summary>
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
        // Later words of an Arabic text stand further left.
        button.OnClick += () => OnMove?.Invoke(inWay * Reading.Chapter.Way);
        return button;
    }

    /// <summary>The piece to change, or none to write a new one.</summary>
    public void Show(WordModel? inWord)
    {
        changes = inWord != null;
        kind?.Chosen = inWord == null ? usual : Math.Max(0, Array.IndexOf(types, inWord.Type));
        wordsType = types[usual];
        shownType = Type;
        text.Field.SetSilently(shown = inWord?.TextValue ?? "");
        ShowKind();
    }

    /// <summary>Only the arrows that the piece can follow can be pressed, as its text reads now. Both keep their places: whoever presses one again and again never hits the other.</summary>
    /// <param name="inPlace">Below 0 for a new piece, which comes last.</param>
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

    /// <summary>Somebody types while "new line" is chosen, which holds no words. They become a piece like the one before; a line that was chosen before anything was typed comes first.</summary>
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
        // The next piece follows at once.
        Focus();
    }

    /// <summary>Ready to type on at the end.</summary>
    public void Focus()
    {
        text.Field.Focus();
        text.Field.Caret = text.Field.Value.Length;
    }

    /// <summary>What was typed or changed and not added yet.</summary>
    public (string text, WordType type)? Pending => HasWords && (text.Field.Value != shown || changes && wordsType != shownType) ? (text.Field.Value, wordsType) : null;

    /// <summary>A new line holds no words. It follows the piece that is open, which keeps its own.</summary>
    public bool BreaksLine => Type == WordType.Line && shownType != WordType.Line;

    /// <summary>The author goes elsewhere: what is pending is added.</summary>
    public void End()
    {
        if (Pending != null || BreaksLine) OnSubmit?.Invoke();
    }
}
