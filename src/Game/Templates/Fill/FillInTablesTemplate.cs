/*
 * Builds a table in which parent fields become columns and child fields become words. Each column
 * gets maxLines cells, so Build must count the rows before it calls BuildColumn. Words with
 * toggleA are assigned to their column at once and kept in given; the others go into the tray and
 * into pieces, and those alone decide the result. Voices are attached last, when the blocks of all
 * fields exist. Arrange then fits the columns and the tray into the area, using tables, given,
 * pieces and maxLines.
 */
using Norvel.Exercises;
using Norvel.Exercises.Pieces;
using Norvel.Exercises.Settings;

namespace Norvel.Templates;

/// <summary>
/// Pupils sort words into the columns of a table. Some words are given from the beginning, and in some questions the row counts, too.
/// </summary>
public sealed partial class FillInTablesTemplate : PlaceTemplate<DragOption, CaseBlock>
{
    /// <summary>How an author arranged the question.</summary>
    public struct SettingsData
    {
        public float headerLabelFontSize, headerHeight, headerWidth, dragOptionLabelFontSize, dragOptionHeight, dragOptionWidth, position;

        /// <summary>
        /// Arrange subtracts this position from the chosen one, so -15 means no shift, and 5 asks
        /// for a shift of 20, limited by the free height.
        /// </summary>
        public static SettingsData Default => new()
        {
            headerLabelFontSize = 50, headerHeight = 90, headerWidth = 380, dragOptionLabelFontSize = 45, dragOptionHeight = 90, dragOptionWidth = 320, position = -15
        };
    }

    readonly LayoutSettings<SettingsData> layout;
    readonly List<ColumnBlock> tables = [];
    /// <summary>
    /// These words are not in pieces, so the checks of the answer pass over them.
    /// </summary>
    readonly List<DragOption> given = [];
    /// <summary>
    /// The number of cells in each column: the largest number of child fields with the same
    /// parentId, or 0 without any. Columns with 3 and 5 fields both get 5 cells.
    /// </summary>
    int maxLines;

    public FillInTablesTemplate() => layout = new LayoutSettings<SettingsData>(SettingsData.Default)
        .Slider("SettingHeadingSize", 0, 100, static (ref v) => ref v.headerLabelFontSize, Arrange)
        .Slider("SettingHeadingHeight", 0, 200, static (ref v) => ref v.headerHeight, Arrange)
        .Slider("SettingColumnWidth", 0, 600, static (ref v) => ref v.headerWidth, Arrange)
        .Slider("SettingFontSize", 0, 100, static (ref v) => ref v.dragOptionLabelFontSize, Arrange)
        .Slider("SettingLabelHeight", 0, 200, static (ref v) => ref v.dragOptionHeight, Arrange)
        .Slider("SettingLabelWidth", 0, 600, static (ref v) => ref v.dragOptionWidth, Arrange)
        .Slider("SettingVerticalPadding", -300, 300, static (ref v) => ref v.position, Arrange);

    public override LayoutSettings Layout => layout;

    static List<QuizFieldModel> WordsOf(QuestionModel inQuestion) => inQuestion.Fields.FindAll(static field => field is { isChild: true, SaysA: true });

    /// <summary>
    /// The first check also catches a question without words, for which the second would pass,
    /// since TrueForAll is true for an empty list.
    /// </summary>
    public static string? Missing(QuestionModel inQuestion) =>
        !WordsOf(inQuestion).Exists(static word => !word.toggleA) ? "No word is left to drag yet: add one that isn’t “In its place”."
        : !WordsOf(inQuestion).TrueForAll(word => inQuestion.Fields.Exists(column => column.isParent && column.id == word.parentId)) ? "One word belongs to no column: make the table again." : null;

    protected override void Build()
    {
        tables.Clear();
        given.Clear();
        // The lookup gives an empty sequence for an unknown id, so a column without words is still
        // built, with empty cells.
        var children = Question.Fields.Where(static field => field.isChild).ToLookup(static field => field.parentId);
        // Fields without a word still count for the number of rows.
        maxLines = children.Select(static column => column.Count()).DefaultIfEmpty().Max();
        var isOrdered = Question.GetFieldByType(QuizFieldsType.Toggle)?.toggleA == true;
        foreach (var field in Question.Fields.Where(static field => field.isParent))
        {
            // Words are found by the id of their column, so a second column with this id would
            // build the same words again, and ToDictionary below would throw on the repeated key.
            if (tables.Exists(table => table.Model!.id == field.id)) Host.Log.Warning($"Question {Question.id} has two columns {field.id}; the second is left out");
            else BuildColumn(field, isOrdered, children[field.id].Where(static field => field.SaysA));
        }
        var blocks = tables.Concat<BlockBase>(given).Concat(pieces).ToDictionary(static block => block.Model!);
        // A field without a block, such as a child without a word, passes null instead of an
        // animation.
        foreach (var field in Question.Fields) AddVoice(field.textAVocal, blocks.GetValueOrDefault(field)?.audioAnimations);
    }

    void BuildColumn(QuizFieldModel inField, bool inIsOrdered, IEnumerable<QuizFieldModel> inWords)
    {
        var column = Take<ColumnBlock>(BlockName.ColumnBlock, tablesHolder);
        column.Initialize(inField);
        column.IsOrdered = inIsOrdered;
        tables.Add(column);
        var cells = Enumerable.Range(0, maxLines).Select(_ => Take<CaseBlock>(BlockName.CaseBlock, column.Room)).ToList();
        foreach (var cell in cells) column.AddSlot(cell);
        // The index counts given words too, so it is the place among all words of the column, not
        // just among those to drag.
        foreach (var (index, field) in inWords.Index())
        {
            var option = Take<DragOption>(BlockName.DragOption, options.Options);
            option.Initialize(field, index);
            if (field.toggleA)
            {
                column.Assign(option);
                given.Add(option);
                continue;
            }
            column.AddOption(option);
            Add(option);
        }
        // Runs after the loop, when the given words have been assigned. Cells that hold one are
        // not offered as slots.
        foreach (var cell in cells.Where(static cell => !cell.IsGiven)) Add(cell);
    }

    protected override bool Belongs(DragOption inPiece, CaseBlock inSlot) => inSlot.Wants(inPiece);

    // The words are checked and not the cells, because there may be more cells than words.
    public override bool GetResult() => pieces.TrueForAll(static piece => piece.IsCorrect());
    /// <summary>
    /// Wrongly placed words count as well, so finished doesn't mean correct.
    /// </summary>
    public override bool IsFinished() => pieces.TrueForAll(static piece => piece.IsPlaced);
}
