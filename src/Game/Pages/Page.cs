namespace Norvel.Pages;

/// <summary>What a page says, without its looks.</summary>
/// <param name="FromRight">From which side the page reads, whatever the program speaks.</param>
public sealed record Page(bool FromRight, IReadOnlyList<PageBlock> Blocks);

public abstract record PageBlock;

/// <param name="Level">0 for a paragraph, from 1 on for headings.</param>
public sealed record PageText(string Words, int Level) : PageBlock;

/// <param name="HasHead">The first row names the columns.</param>
public sealed record PageTable(IReadOnlyList<IReadOnlyList<string>> Rows, bool HasHead) : PageBlock;
