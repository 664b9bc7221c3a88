namespace Norvel.Editor.Pickers;

/// <summary>One page of a library that is too large to be loaded whole.</summary>
public abstract class LibraryPage<TRecord>
{
    /// <summary>Complete addresses; empty at the ends.</summary>
    public string nextUrl = "", previousUrl = "";
    public int totalPages;

    /// <summary>The first page is 1.</summary>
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
