using System.Globalization;
using System.Numerics;

namespace Norvel.Exercises.Pieces;

/// <summary>A picture that belongs into one of two columns.</summary>
public sealed class ColSelect1ImageBlock : CarriedPicture
{
    const int Right = 1, Left = 2;

    IReadOnlyList<ColSelect1ImageBlock> all = [];
    int column;

    /// <summary>The number of its column; 0 when its field names none.</summary>
    public override int ParentID => column;

    public static ColSelect1ImageBlock Build(Builder inParent) => Make<ColSelect1ImageBlock>(inParent, "Picture");

    /// <param name="inAll">All pictures of the question.</param>
    /// <param name="inNext">Where the keyboard sends it from a column, or from the tray.</param>
    public void Initialize(QuizFieldModel inField, IReadOnlyList<ColSelect1ImageBlock> inAll, Func<TableColumn?, Vector2> inNext)
    {
        all = inAll;
        column = int.TryParse(inField.textA, NumberStyles.Integer, CultureInfo.InvariantCulture, out var number) && number is Right or Left ? number : 0;
        NextPlace = () => inNext(Place as TableColumn);
        Plate.Show(inField.iconA, null);
        Prepare(inField);
    }

    public bool BelongsTo(TableColumn inColumn) => column == (inColumn.type == ColumnType.RightColumn ? Right : Left);

    /// <summary>Equal pictures can't be told apart, so that only their number counts.</summary>
    public override bool IsCorrect() =>
        Place is TableColumn mine && all.TakeWhile(other => other != this).Count(other => other.Place == Place && IsLike(other)) < all.Count(other => other.BelongsTo(mine) && IsLike(other));

    bool IsLike(ColSelect1ImageBlock inOther) => inOther.Model!.iconA == Model!.iconA;
}
