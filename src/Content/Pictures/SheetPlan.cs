
/*
 * Plans one sheet per icon of the course, in the order of the icons. Make also changes the course:
 * it writes the sheet's key into atlasReference of the icons and of the pet items.
 */
namespace Norvel.Content.Pictures;

sealed record Sheet(string Key, string Picture, int Width, int Height);

/// <summary>Gives every picture a sheet of its own, so that a screen loads only the pictures that it shows.</summary>
static class SheetPlan
{
    const int PictureSide = 256, DrawingSide = 800;

    public static List<Sheet> Make(Course inCourse, PictureLibrary inLibrary)
    {
        foreach (var icon in inCourse.icons)
            icon.atlasReference = $"{icon.category}_{icon.id}";
        var clothes = inCourse.icons.Where(icon => icon.category == IconBook.PetItems).ToDictionary(icon => icon.id);
        // Copies references, so it has to follow the loop that sets them. If several equipments of
        // an item have an icon among the clothes, the last one counts.
        foreach (var item in inCourse.petItemCategories.SelectMany(category => category.items))
            foreach (var equipment in item.equipments)
                if (clothes.TryGetValue(equipment.iconId, out var icon))
                    item.atlasReference = icon.atlasReference;
        return inCourse.icons.ConvertAll(icon =>
        {
            var (width, height) = SizeOf(icon.name, inLibrary);
            return new Sheet(icon.atlasReference, icon.name, width, height);
        });
    }

    static (int Width, int Height) SizeOf(string inPicture, PictureLibrary inLibrary)
    {
        if (!inLibrary.IsDrawing(inPicture))
            return (PictureSide, PictureSide);
        var (width, height) = inLibrary.GetSize(inPicture);
        // Makes the longer side 800 pixels: 560 by 484 becomes 800 by 691, since 484 * 800 / 560
        // is about 691.4.
        var scale = DrawingSide / Math.Max(width, height);
        return ((int)MathF.Round(width * scale), (int)MathF.Round(height * scale));
    }
}
