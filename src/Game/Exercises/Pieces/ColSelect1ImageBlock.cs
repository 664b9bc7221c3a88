using System.Globalization;
using System.Numerics;

namespace Norvel.Exercises.Pieces;

/// <summary>A picture that belongs in one of two columns.</summary>
public sealed class ColSelect1ImageBlock : CarriedPicture
{
    const int Right = 1, Left = 2;

    IReadOnlyList<ColSelect1ImageBlock> all = [];
    int column;

    /// <summary>The number of the column in which the picture belongs.</summary>
    public override int ParentID => column;

    public static ColSelect1ImageBlock Build(Builder inParent) => Make<ColSelect1ImageBlock>(inParent, "Picture");

    /// <param name="inAll">All pictures of the question.</param>
    /// <param name="inNext">Returns where the keyboard moves the picture, from the given column or, for null, from the tray.</param>
    public void Initialize(QuizFieldModel inField, IReadOnlyList<ColSelect1ImageBlock> inAll, Func<TableColumn?, Vector2> inNext)
    {
        all = inAll;
        column = ColumnOf(inField);
        NextPlace = () => inNext(Place as TableColumn);
        Plate.Show(inField.iconA, null);
        Prepare(inField);
    }

    /// <returns>0 when the field names none.</returns>
    internal static int ColumnOf(QuizFieldModel inField) =>
        int.TryParse(inField.textA, NumberStyles.Integer, CultureInfo.InvariantCulture, out var number) && number is Right or Left ? number : 0;

    public bool BelongsTo(TableColumn inColumn) => column == NumberOf(inColumn);

    static int NumberOf(TableColumn inColumn) => inColumn.type == ColumnType.RightColumn ? Right : Left;

    public override bool IsCorrect() => this.IsRight(all, static one => one.Place is TableColumn place ? one.In(NumberOf(place)) : null, all.Select(static one => one.In(one.column)));

    (int picture, int column)? In(int inColumn) => (Model!.iconA, inColumn);
}
