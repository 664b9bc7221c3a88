/*
 * Carries icons and audio clips, together with the assets that a device needs to show or play
 * them. IconData and AudioData copy the list they are given and derive the atlases or references
 * from that copy. The page records inherit this and add paging fields, which their constructors
 * leave for the caller to fill.
 */
namespace Norvel.Backend.Records;

sealed class Icon
{
    public int id, index;
    public string name = "", atlasReference = "";
    public int category;
    public int requirementType, requiredAmount;
    public bool isUnlocked = true;
}

class IconData
{
    public List<string> atlases = [];
    public List<Icon> icons = [];

    public IconData() { }

    public IconData(IEnumerable<Icon> inIcons)
    {
        icons = [.. inIcons];
        // Icons with the atlases "a", "", "b", "a" give just "a" and "b". This runs once, so an
        // icon added later doesn't bring its atlas along.
        atlases = [.. icons.Select(icon => icon.atlasReference).Where(atlas => atlas != "").Distinct()];
    }
}

sealed class IconPage : IconData
{
    public string nextUrl = "", previousUrl = "";
    public int totalPages, remainingPages, category, currentPage;

    public IconPage() { }

    public IconPage(IEnumerable<Icon> inIcons) : base(inIcons) { }
}

sealed class Clip
{
    public int id;
    public string text = "";
    public int index;
    public string name = "", reference = "";
    public ClipCategory category = new();
}

sealed class ClipCategory
{
    public int id;
    public string name = "";
}

class AudioData
{
    public List<string> references = [];
    public List<Clip> vocals = [];

    public AudioData() { }

    public AudioData(IEnumerable<Clip> inClips)
    {
        vocals = [.. inClips];
        // Clips that share a reference yield it once, and an empty one is dropped.
        references = [.. vocals.Select(clip => clip.reference).Where(reference => reference != "").Distinct()];
    }
}

sealed class ClipPage : AudioData
{
    public string nextUrl = "", previousUrl = "";
    public int totalPages, remainingPages, category, currentPages;

    public ClipPage() { }

    public ClipPage(IEnumerable<Clip> inClips) : base(inClips) { }
}
