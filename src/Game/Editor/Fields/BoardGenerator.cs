/*
 * Lets the author create, fill and clear a crossword board, whose text form goes into model.textA.
 * The inspector supplies the typed size, the holder edits the same LetterBoard that this class
 * keeps, and Advise compares that size with the board. A new or cleared board has to go through
 * Show, which replaces it here and in the holder together. Edits of single squares arrive in
 * Change, while the Clear and Save buttons end in Write, which reports the change at once.
 */
using Norvel.Presentation;
using Norvel.Ui;
using Norvel.Ui.Staff;

namespace Norvel.Editor.Fields;

/// <summary>The field for the board of a crossword: its letters, and the numbers of its words. Changes are saved when the author pauses.</summary>
public sealed class BoardGenerator() : QuizFieldBase()
{
    static readonly ButtonLook marking = StaffLook.Outline with { Face = Look.LagoonPale, Text = Look.LagoonLip };

    LetterBoard? board;
    BoardInspector inspector = null!;
    BoardHolder boardHolder = null!;
    FieldRow buttons = null!;
    Button mark = null!;
    CanvasGroup advice = null!;

    /// <summary>
    /// Parsed from the model on first use. After that this instance holds the state, and the model
    /// only receives its text.
    /// </summary>
    LetterBoard Board => board ??= LetterBoard.Read(model.textA);

    protected override QuizFieldDataType All => QuizFieldDataType.TextA;
    protected override QuizFieldDataType Filled() => Board.HasLetters ? QuizFieldDataType.TextA : QuizFieldDataType.None;

    protected override void Lay(FieldHeading inHeading)
    {
        inspector = new BoardInspector(Row);
        inspector.OnCreate += Create;
        inspector.OnChanged += () => Advise();
    }

    public override void SpecificInitialize(List<FieldsValidation>? inValidation, FieldHeading inHeading)
    {
        base.SpecificInitialize(inValidation, inHeading);
        advice = this.Inside().Group("Advice").Edge(Anchor.Top, StaffLook.Control, Edge + NumberRoom, Edge).Hidden();
        boardHolder = BoardHolder.Build(this.Inside(), Edge);
        boardHolder.OnChanged += Change;
        boardHolder.OnRefused += static sign => Need<EditorPopupsSystem>().Toast($"“{sign}” can’t be used here");
        buttons = FieldRow.Build(this.Inside(), "Board buttons", Edge, Edge);
        var inside = buttons.Inside();
        mark = buttons.Put(inside.StaffPush("Mark word starts", "Mark word starts", inGlyph: "check"));
        mark.OnToggle += () => ShowMarking(!boardHolder.IsChoosing);
        buttons.Put(inside.StaffPush("Clear board", "Clear")).OnClick += AskToClear;
        buttons.Put(inside.StaffPush("Save board", "Save", StaffLook.Next, "check")).OnClick += () =>
        {
            // A typed size that doesn't fit the board stops the save, and the advice tells the
            // author why.
            if (Advise()) Write();
        };
        MLSystem.OnLanguageChanged += Mirror;
        // The typed size has to be filled in first: Show ends with Advise, which would mark empty
        // fields as wrong beside a board that has letters.
        inspector.Show(Board);
        Show(Board);
    }

    void Mirror(Language inLanguage) => boardHolder.Arrange();

    void Show(LetterBoard inBoard)
    {
        board = inBoard;
        boardHolder.Show(inBoard);
        // A board without rows has no squares to edit, so the holder and the buttons stay hidden
        // until one is created.
        boardHolder.Object.Active = buttons.Object.Active = inBoard.Rows > 0;
        buttons.Arrange();
        // The holder leaves the marking mode when it gets a board, and the look of the button has
        // to follow.
        ShowMarking(false);
        Advise();
    }

    void ShowMarking(bool inIsOn)
    {
        boardHolder.IsChoosing = inIsOn;
        var dress = mark.Dress();
        dress.Colours = inIsOn ? marking : StaffLook.White;
        if (inIsOn) dress.ShowGlyph("check", inSize: 34, inReading: new(FromRight: false));
        else dress.HideGlyph();
    }

    /// <summary>Shows a message if the board can't have the typed number of rows or columns.</summary>
    /// <returns>True if both numbers are possible.</returns>
    bool Advise()
    {
        var (rows, columns) = (inspector.Rows, inspector.Columns);
        var hasBoard = Board.HasLetters;
        // A board with letters keeps its size, so every other number is wrong: with 5 rows and 7
        // columns, typing 6 and 7 marks only the rows. Without letters, only numbers above the
        // maximum are wrong.
        var (areRowsWrong, areColumnsWrong) = hasBoard ? (rows != Board.Rows, columns != Board.Columns) : (rows > LetterBoard.Most, columns > LetterBoard.Most);
        inspector.Mark(areRowsWrong, areColumnsWrong);
        var isRight = !areRowsWrong && !areColumnsWrong;
        // The note also appears while the numbers are right but no board exists, as the
        // instruction for making one. It is built anew each time, since its text and look depend
        // on the case.
        advice.Object.Active = !isRight || Board.Rows == 0;
        advice.Object.DestroyChildren();
        var text = isRight ? "Choose the number of rows and columns, then press +"
            : !hasBoard ? $"A board has at most {LetterBoard.Most} rows and {LetterBoard.Most} columns."
            : $"The board has {(areRowsWrong ? $"{Board.Rows} rows" : $"{Board.Columns} columns")}. Clear it to make another.";
        if (advice.Object.Active) PieceHolder.AddNote(advice.Inside(), text, !isRight, StaffLook.Control).At(Anchor.Left);
        return isRight;
    }

    /// <summary>Creates an empty board, unless the present one has letters.</summary>
    void Create()
    {
        // The zero checks are needed because Advise accepts 0 for a board without letters, and
        // FocusFirst needs at least one square. A board with letters is kept even if the typed
        // size equals its own.
        if (inspector.Rows <= 0 || inspector.Columns <= 0 || !Advise() || Board.HasLetters) return;
        Show(new LetterBoard(inspector.Rows, inspector.Columns));
        boardHolder.FocusFirst();
    }

    void AskToClear()
    {
        if (Board.HasLetters) Need<EditorPopupsSystem>().YesOrNoWarning("All letters of this board will be deleted. Clear it?", ClearBoard, null, inForm: this);
        else ClearBoard();
    }

    void ClearBoard()
    {
        // Show must come before Write, which saves whatever board is current.
        Show(new LetterBoard());
        Write();
    }

    void Change()
    {
        model.textA = Board.Write();
        NoteTyping();
        CheckData();
        // The first letter typed or the last one erased changes which sizes are allowed, so the
        // advice is checked again.
        Advise();
    }

    void Write()
    {
        model.textA = Board.Write();
        ReportChange(QuizFieldEvents.OnTextAChanged, model.textA);
    }

    public override void ReleaseReferences()
    {
        base.ReleaseReferences();
        MLSystem.OnLanguageChanged -= Mirror;
    }
}
