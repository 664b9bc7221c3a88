namespace Norvel.Engine;

public sealed record WindowOptions(string Title)
{
    /// <summary>In the units of the desktop; made smaller where the screen is.</summary>
    public int Width { get; init; } = 1280;
    public int Height { get; init; } = 720;

    /// <summary>Nobody can make the window smaller than this, in the same units; 0 for any size.</summary>
    public int LeastWidth { get; init; }
    public int LeastHeight { get; init; }

    /// <summary>Stands for the program in task bars and window lists.</summary>
    public Picture? Icon { get; init; }

    /// <summary>Called once the first picture is on the screen.</summary>
    public Action? Shown { get; init; }
}
