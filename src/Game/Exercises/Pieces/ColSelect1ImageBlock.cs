using System.Globalization;
using System.Numerics;

namespace Norvel.Exercises.Pieces;

/// <summary>A picture that belongs into one of two columns.</summary>
public sealed class ColSelect1ImageBlock : CarriedPicture
{
    const int Right = 1, Left = 2;

    int column;

    /// <summary>The number of its column; 0 when its field names none.</summary>
    public override int ParentID => column;

    public static ColSelect1ImageBlock Build(Builder inParent) => Make<ColSelect1ImageBlock>(inParent, "Picture");

    /// <param name="inNext">Where the keyboard sends it from a column, or from the tray.</param>
    public void Initialize(QuizFieldModel inField, Func<TableColumn?, Vector2> inNext)
    {
        column = int.TryParse(inField.textA, NumberStyles.Integer, CultureInfo.InvariantCulture, out var number) && number is Right or Left ? number : 0;
        NextPlace = () => inNext(Place as TableColumn);
        Plate.Show(inField.iconA, null);
        Prepare(inField);
    }

    public bool BelongsTo(TableColumn inColumn) => column == (inColumn.type == ColumnType.RightColumn ? Right : Left);
    public override bool IsCorrect() => Place is TableColumn mine && BelongsTo(mine);
}
