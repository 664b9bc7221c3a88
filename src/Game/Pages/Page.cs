namespace Norvel.Pages;

/// <summary>The content of a web page without its design.</summary>
/// <param name="FromRight">Whether the page is read from right to left, whatever the program's language is.</param>
public sealed record Page(bool FromRight, IReadOnlyList<PageBlock> Blocks);

public abstract record PageBlock;

/// <param name="Level">0 for a paragraph, 1 and more for headings.</param>
public sealed record PageText(string Words, int Level) : PageBlock;

/// <param name="HasHead">Whether the first row contains the names of the columns.</param>
public sealed record PageTable(IReadOnlyList<IReadOnlyList<PageCell>> Rows, bool HasHead) : PageBlock;

/// <param name="IsMarked">Whether the text is highlighted.</param>
public sealed record PageCell(string Words, bool IsMarked);
