/*
 * Turns the texts that the voice book reports as missing into Ogg clips and lines of the clip
 * list. Record takes them one by one: Speak runs espeak-ng and decodes its wave output, Trim cuts
 * the silence, and the result is stored. The book itself isn't changed, so only a newly built one
 * knows the new clips.
 */
using System.Diagnostics;
using Norvel.Content.Sounds;

namespace Norvel.Content.Voices;

/// <summary>
/// Speaks the missing texts with the program espeak-ng and adds them to the list. It is run once after texts were written; the clips are
/// committed.
/// </summary>
static class VoiceRecorder
{
    const int Rate = 22050, StoredRate = 13000, FirstNumber = 201;
    static readonly Dictionary<int, string[]> Voices = new()
    {
        [1] = ["-v", "ar+f2", "-s", "118", "-p", "52"],
        [10] = ["-v", "en-gb+f2", "-s", "135", "-p", "55"],
        [14] = ["-v", "fr-fr+f2", "-s", "130", "-p", "52"],
    };

    public static int Record(string inContentFolder, VoiceBook inBook)
    {
        // With an empty list this is 200, so the first clip gets 201.
        var number = inBook.Clips.Select(clip => clip.id).DefaultIfEmpty(FirstNumber - 1).Max();
        foreach (var wish in inBook.Missing)
        {
            number++;
            var samples = Trim(Speak(wish.Text, Voices[wish.Language]));
            // Cuts the end or pads it with silence: 2 seconds are 44100 samples.
            if (wish.Seconds > 0)
                Array.Resize(ref samples, wish.Seconds * Rate);
            OggFile.Write(Path.Combine(inContentFolder, "clips", number + ".ogg"), samples, Rate, StoredRate);
            // Listed only after its clip is written, so a failure leaves no line without a file.
            File.AppendAllText(Path.Combine(inContentFolder, VoiceBook.ListFile), $"{number}\t{wish.Language}\t{wish.Text}\n");
        }

        return inBook.Missing.Count;
    }

    static float[] Speak(string inText, string[] inVoice)
    {
        var start = new ProcessStartInfo("espeak-ng", [.. inVoice, "--stdin", "--stdout"]) { RedirectStandardInput = true, RedirectStandardOutput = true };
        using var speaker = SoundTool.Start(start, "espeak-ng");
        speaker.StandardInput.Write(inText);
        // Tells espeak-ng that the text is complete.
        speaker.StandardInput.Close();
        var wave = new MemoryStream();
        speaker.StandardOutput.BaseStream.CopyTo(wave);
        speaker.WaitForExit();
        const int Header = 44;
        if (speaker.ExitCode != 0 || wave.Length <= Header)
            throw new IOException($"espeak-ng said nothing for \"{inText}\"");
        var bytes = wave.ToArray();
        // Two bytes make one sample, scaled from -32768..32767 to -1 up to just below 1.
        return Enumerable.Range(0, (bytes.Length - Header) / 2).Select(i => BitConverter.ToInt16(bytes, Header + i * 2) / 32768f).ToArray();
    }

    /// <summary>Removes the silence around the words, except for 50 ms.</summary>
    static float[] Trim(float[] inSamples)
    {
        const float Quiet = 0.01f;
        const int Rest = Rate / 20;
        // Without a loud sample the index is -1, which gives 0 here and at most 1101 samples in
        // all.
        var first = Math.Max(0, Array.FindIndex(inSamples, sample => Math.Abs(sample) > Quiet) - Rest);
        var last = Math.Min(inSamples.Length, Array.FindLastIndex(inSamples, sample => Math.Abs(sample) > Quiet) + Rest);
        return inSamples[first..Math.Max(first, last)];
    }
}
