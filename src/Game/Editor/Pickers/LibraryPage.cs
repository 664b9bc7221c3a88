namespace Norvel.Editor.Pickers;

/// <summary>One page of a library that is too large to be loaded at once.</summary>
public abstract class LibraryPage<TRecord>
{
    /// <summary>The complete addresses of the next and the previous page; empty if there is none.</summary>
    public string nextUrl = "", previousUrl = "";
    public int totalPages;

    /// <summary>The number of this page. The first one is 1.</summary>
    public abstract int Number { get; }
    public abstract List<TRecord> Records { get; }
}

public sealed class IconResponseData : LibraryPage<IconModel>
{
    public List<string> atlases = [];
    public List<IconModel> icons = [];
    public int currentPage;

    public override int Number => currentPage;
    public override List<IconModel> Records => icons;
}

public sealed class AudioResponseData : LibraryPage<AudioModel>
{
    public List<string> references = [];
    public List<AudioModel> vocals = [];
    public int currentPages;

    public override int Number => currentPages;
    public override List<AudioModel> Records => vocals;
}
