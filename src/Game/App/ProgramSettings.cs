namespace Norvel.App;

/// <summary>The settings that the program was started with.</summary>
public sealed class ProgramSettings
{
    /// <summary>Completes when the back-end inside this process listens; null when another back-end is used.</summary>
    public Task? ServerStart { get; set; }
    /// <summary>True when the program uses a common back-end, such as that of a school, and not one inside this process.</summary>
    public bool HasCommonServer => ServerStart == null;
    /// <summary>True when the back-end inside this process can't open its data, because another version of the program has used them.</summary>
    public bool HasOtherData { get; set; }
    /// <summary>True when the back-end inside this process has found its data damaged while it was running.</summary>
    public bool HasDamagedData { get; set; }
    /// <summary>The folder in which the back-end inside this process stores its data.</summary>
    public string ServerFolder { get; set; } = "";
    /// <summary>The steps that the program carries out by itself after its start; null when a person uses it.</summary>
    public ScriptedRun? Script { get; set; }
    /// <summary>The address of the link that opened the program.</summary>
    public string OpenedWith { get; set; } = "";
    /// <summary>The language and the country that the computer is set to, in two letters each, such as "fr" and "TN".</summary>
    public string Language { get; set; } = "";
    public string Country { get; set; } = "";
}
