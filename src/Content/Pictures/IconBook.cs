namespace Norvel.Content.Pictures;

/// <summary>
/// Gives every picture its id. The id of a lesson picture follows from its position in pictures.json. Avatars, rewards and other pictures are
/// numbered in the order in which the content names them. So a picture that is added at the end doesn't change earlier ids.
/// </summary>
sealed class IconBook
{
    public const string Levels = "levels", Pictures = "pictures", Avatars = "avatars", Rewards = "rewards", Prizes = "prizes", PetItems = "pet_items";
    static readonly Dictionary<string, int> FirstIds = new() { [Avatars] = 1, [Levels] = 1000, [Rewards] = 2000, [Prizes] = 3000, [PetItems] = 4000 };
    public const string PictureFile = "pictures.json";

    readonly PictureLibrary library;
    readonly Faults faults;
    readonly Dictionary<(string Family, string Name), CourseIcon> icons = [];

    public IconBook(string inContentFolder, PictureLibrary inLibrary, Faults inFaults)
    {
        library = inLibrary;
        faults = inFaults;
        var groups = faults.Read<Dictionary<string, List<string>>>(inContentFolder, PictureFile) ?? [];
        foreach (var (group, names) in groups)
        {
            var category = new Category { id = Categories.Count, name = group };
            Categories.Add(category);
            foreach (var (place, entry) in names.Index())
            {
                var (name, word) = entry.Split(" = ") is [var first, var second] ? (first, second) : (entry, "");
                if (icons.ContainsKey((Pictures, name)))
                    faults.Add(PictureFile, $"\"{name}\" is listed twice");
                // Each group has 1000 ids of its own, followed by those of the next group. Further pictures get higher ids.
                var id = place < 1000 ? 10000 + category.id * 1000 + place : 1_000_000 * (category.id + 1) + place;
                icons[(Pictures, name)] = new CourseIcon { id = id, name = name, word = word, category = Pictures, iconCategoryId = category.id };
                if (!library.Has(name))
                    faults.Add(PictureFile, $"there is no picture \"{name}\"");
            }
        }
    }

    public List<Category> Categories { get; } = [];

    public IEnumerable<CourseIcon> All => icons.Values.OrderBy(icon => icon.id);

    /// <param name="inPlace">The position in the file that names the picture.</param>
    public int GetId(string inFamily, string inName, string inFile, string inPlace = "") => Get(inFamily, inName, inFile, inPlace)?.id ?? -1;

    public CourseIcon? Get(string inFamily, string inName, string inFile, string inPlace = "")
    {
        if (!icons.TryGetValue((inFamily, inName), out var icon))
        {
            if (inFamily == Pictures)
            {
                faults.Add(inFile, $"there is no picture \"{inName}\" in {PictureFile}", inPlace);
                return null;
            }

            if (!library.Has(inName))
                faults.Add(inFile, $"there is no picture \"{inName}\"", inPlace);
            icon = new CourseIcon { id = FirstIds[inFamily] + icons.Keys.Count(key => key.Family == inFamily), name = inName, category = inFamily };
            // Authors choose the picture of a chapter by group and name, too. Pictures that pictures.json doesn't list go into its last group, "Chapters".
            var listed = icons.GetValueOrDefault((Pictures, inName));
            (icon.iconCategoryId, icon.word) = (listed?.iconCategoryId ?? Math.Max(0, Categories.Count - 1), listed?.word ?? "");
            icons[(inFamily, inName)] = icon;
        }

        return icon;
    }
}
