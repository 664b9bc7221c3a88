
namespace Norvel.Content.Pictures;

sealed record Cell(string Picture, int X, int Y, int Width, int Height);

sealed record Sheet(string Key, int Width, int Height, List<Cell> Cells);

/// <summary>Places the pictures on sprite sheets, and writes into every icon where its picture is.</summary>
static class SheetPlan
{
    const int MaxSide = 2048, PictureSide = 256, DrawingSide = 800, MaxPictures = 40;

    /// <summary>The pictures of the subjects come first and fit on the first sheet, so the hub doesn't load those of the chapters.</summary>
    const int MaxLevelIcons = 8;

    public static List<Sheet> Make(Course inCourse, IconBook inIcons, PictureLibrary inLibrary)
    {
        var sheets = new List<Sheet>();
        foreach (var family in new[] { IconBook.Levels, IconBook.Avatars, IconBook.Rewards, IconBook.Prizes, IconBook.PetItems })
            sheets.AddRange(Lay(inCourse.icons.Where(icon => icon.category == family), "icons_" + family, inLibrary, family == IconBook.Levels ? MaxLevelIcons : int.MaxValue));

        var place = inIcons.UsedPictures.Select((name, index) => (name, index)).ToDictionary(pair => pair.name, pair => pair.index);
        var pictures = inCourse.icons.Where(icon => icon.category == IconBook.Pictures).OrderBy(icon => place.GetValueOrDefault(icon.name, int.MaxValue)).ThenBy(icon => icon.id);
        sheets.AddRange(Lay(pictures, "pictures_1", inLibrary, MaxPictures));
        var clothes = inCourse.icons.Where(icon => icon.category == IconBook.PetItems).ToDictionary(icon => icon.id);
        foreach (var item in inCourse.petItemCategories.SelectMany(category => category.items))
            foreach (var equipment in item.equipments)
                if (clothes.TryGetValue(equipment.iconId, out var icon))
                    (item.atlasReference, equipment.iconIndex) = (icon.atlasReference, icon.index);
        return sheets;
    }

    /// <summary>Places the pictures in rows from left to right. After a full sheet, one with the next number begins.</summary>
    static IEnumerable<Sheet> Lay(IEnumerable<CourseIcon> inIcons, string inKey, PictureLibrary inLibrary, int inMost)
    {
        var (number, x, y, row) = (1, 0, 0, 0);
        var cells = new List<Cell>();
        foreach (var icon in inIcons)
        {
            var (width, height) = CellSize(icon.name, inLibrary);
            if (x + width > MaxSide)
                (x, y, row) = (0, y + row, 0);
            if (y + height > MaxSide || cells.Count == inMost)
            {
                yield return Close(Key(inKey, number++), cells);
                (cells, x, y, row) = ([], 0, 0, 0);
            }

            (icon.atlasReference, icon.index) = (Key(inKey, number), cells.Count);
            cells.Add(new Cell(icon.name, x, y, width, height));
            (x, row) = (x + width, Math.Max(row, height));
        }

        if (cells.Count > 0)
            yield return Close(Key(inKey, number), cells);
    }

    static string Key(string inKey, int inNumber) => inKey.EndsWith("_1") ? inKey[..^1] + inNumber : inNumber == 1 ? inKey : $"{inKey}_{inNumber}";

    static (int Width, int Height) CellSize(string inPicture, PictureLibrary inLibrary)
    {
        if (!inLibrary.IsDrawing(inPicture))
            return (PictureSide, PictureSide);
        var (width, height) = inLibrary.GetSize(inPicture);
        var scale = DrawingSide / Math.Max(width, height);
        return ((int)MathF.Round(width * scale), (int)MathF.Round(height * scale));
    }

    static Sheet Close(string inKey, List<Cell> inCells) =>
        new(inKey, inCells.Max(cell => cell.X + cell.Width), inCells.Max(cell => cell.Y + cell.Height), inCells);
}
