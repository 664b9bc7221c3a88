namespace Norvel.App;

/// <summary>What was decided when the program was started.</summary>
public sealed class ProgramSettings
{
    /// <summary>Ends when the back-end inside this process listens; null when another one serves.</summary>
    public Task? ServerStart { get; set; }
    /// <summary>That back-end can't open its data because another version of the program has worked with them.</summary>
    public bool HasOtherData { get; set; }
    /// <summary>That back-end has found its data damaged while it was running.</summary>
    public bool HasDamagedData { get; set; }
    /// <summary>Where that back-end keeps its data.</summary>
    public string ServerFolder { get; set; } = "";
    /// <summary>What the program does by itself after its start; null when people use it.</summary>
    public ScriptedRun? Script { get; set; }
    /// <summary>The address that a link opened the program with.</summary>
    public string OpenedWith { get; set; } = "";
    /// <summary>How the computer is set up, in two letters each: "fr", "TN".</summary>
    public string Language { get; set; } = "";
    public string Country { get; set; } = "";
}
