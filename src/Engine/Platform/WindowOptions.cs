namespace Norvel.Engine;

public sealed record WindowOptions(string Title)
{
    /// <summary>The window's size in the units of the desktop. On a smaller screen the window is smaller.</summary>
    public int Width { get; init; } = 1280;
    public int Height { get; init; } = 720;

    /// <summary>True to open a larger window of the same shape on a large screen.</summary>
    public bool GrowsWithScreen { get; init; }

    /// <summary>The minimum size that the user can give the window, in the same units; 0 for no minimum.</summary>
    public int LeastWidth { get; init; }
    public int LeastHeight { get; init; }

    /// <summary>The icon of the program in task bars and window lists.</summary>
    public Picture? Icon { get; init; }

    /// <summary>Called once the first picture is on the screen.</summary>
    public Action? Shown { get; init; }
}
