/*
 * Puts two number fields and a create button into a given row, and turns the typed text into
 * counts of rows and columns. It doesn't judge the size itself: the owner listens to the two
 * events, reads Rows and Columns, and answers through Mark. Show fills the fields from a board.
 */
using System.Globalization;
using Norvel.Ui;
using Norvel.Ui.Staff;

namespace Norvel.Editor.Fields;

/// <summary>The input fields for the number of rows and columns of a letter board.</summary>
sealed class BoardInspector
{
    readonly FieldRow row;
    readonly InputDress rowsField, columnsField;

    public event Action? OnCreate;
    public event Action? OnChanged;

    public BoardInspector(FieldRow inRow)
    {
        row = inRow;
        rowsField = Number("Rows");
        columnsField = Number("Columns");
        // This empty group takes up the free width, so the button after it sits at the end of the
        // row.
        row.Put(row.Inside().Group("Free").Height(StaffLook.Control), inStretches: true);
        row.Put(row.Inside().StaffTool("Create board", "plus", StaffLook.Outline)).OnClick += () => OnCreate?.Invoke();
    }

    InputDress Number(string inName)
    {
        var word = row.Put(row.Inside().Text(inName + " word", inName, StaffLook.CaptionSize, 600, Look.InkSoft, TextAnchor.MiddleLeft));
        word.Size(word.PreferredWidth + 1, StaffLook.Control);
        var entry = row.Put(row.Inside().StaffEntry(inName).Size(66, StaffLook.Control));
        var field = entry.Field;
        field.Text.Anchor = TextAnchor.MiddleCenter;
        (field.Content, field.Limit, field.EndsOnEscape) = (InputContent.WholeNumber, 2, true);
        field.OnChanged += _ => OnChanged?.Invoke();
        // Submitting either field does the same as pressing the plus button.
        field.OnSubmitted += _ => OnCreate?.Invoke();
        return entry;
    }

    /// <summary>The typed number of rows, or 0 if there is none.</summary>
    public int Rows => ValueOf(rowsField);
    public int Columns => ValueOf(columnsField);

    /// <summary>
    /// NumberStyles.None admits digits only, so the result is never negative: "12" gives 12, while
    /// "", "-3" and " 4" give 0.
    /// </summary>
    static int ValueOf(InputDress inEntry) => int.TryParse(inEntry.Field.Value, NumberStyles.None, CultureInfo.InvariantCulture, out var number) ? number : 0;

    public void Show(LetterBoard inBoard)
    {
        rowsField.Field.SetSilently(TextOf(inBoard.Rows));
        columnsField.Field.SetSilently(TextOf(inBoard.Columns));

        // A size of 0 becomes an empty field, which ValueOf reads as 0 again.
        static string TextOf(int inNumber) => inNumber > 0 ? inNumber.ToString(CultureInfo.InvariantCulture) : "";
    }

    public void Mark(bool inAreRowsWrong, bool inAreColumnsWrong)
    {
        Mark(rowsField, inAreRowsWrong);
        Mark(columnsField, inAreColumnsWrong);
    }

    static void Mark(InputDress inEntry, bool inIsWrong)
    {
        inEntry.State = inIsWrong ? EntryState.Wrong : EntryState.Plain;
        inEntry.Frame.Color = inIsWrong ? StaffLook.WrongGround : Look.Paper;
    }
}
