using System.Diagnostics;
using System.Text;

namespace Norvel.Recorder;

/// <summary>Asks the program espeak-ng how words are pronounced.</summary>
static class Pronouncer
{
    static readonly Dictionary<int, string> Voices = new() { [10] = "en-gb", [14] = "fr-fr" };

    /// <exception cref="IOException">The program isn't installed, or can't read the words.</exception>
    public static string Ask(int inLanguage, string inWords)
    {
        // With a byte order mark, espeak-ng changes vowels.
        var start = new ProcessStartInfo("espeak-ng", ["-q", "--ipa", "--tie=^", "-v", Voices[inLanguage], "--stdin"])
        {
            RedirectStandardInput = true, RedirectStandardOutput = true, StandardInputEncoding = new UTF8Encoding(false), StandardOutputEncoding = Encoding.UTF8,
        };
        using var program = SoundTool.Start(start, "espeak-ng");
        program.StandardInput.Write(inWords);
        program.StandardInput.Close();
        var sounds = program.StandardOutput.ReadToEnd();
        program.WaitForExit();
        if (program.ExitCode != 0)
            throw new IOException($"espeak-ng could not read \"{inWords}\".");
        return string.Join(' ', sounds.Split('\n', StringSplitOptions.TrimEntries | StringSplitOptions.RemoveEmptyEntries));
    }
}
