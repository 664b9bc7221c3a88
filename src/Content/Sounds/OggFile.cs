using System.Diagnostics;

namespace Norvel.Content.Sounds;

/// <summary>Writes samples as Ogg Vorbis with the program oggenc (package vorbis-tools).</summary>
static class OggFile
{
    /// <param name="inStoredRate">Samples per second in the file. Speech needs fewer than music.</param>
    public static void Write(string inPath, float[] inSamples, int inRate, int inStoredRate)
    {
        var start = new ProcessStartInfo("oggenc") { RedirectStandardInput = true, RedirectStandardError = true };
        // By default the serial number is random, and the same sound would give a different file every time.
        foreach (var argument in (string[])["-Q", "-q", "-1", "-r", "-B", "16", "-C", "1", "-R", $"{inRate}", "--resample", $"{inStoredRate}", "-s", "1", "-o", inPath, "-"])
            start.ArgumentList.Add(argument);
        using var encoder = SoundTool.Start(start, "vorbis-tools");
        var bytes = new byte[inSamples.Length * 2];
        for (var i = 0; i < inSamples.Length; i++)
            BitConverter.TryWriteBytes(bytes.AsSpan(i * 2), (short)(Math.Clamp(inSamples[i], -1, 1) * 32000));
        encoder.StandardInput.BaseStream.Write(bytes);
        encoder.StandardInput.Close();
        var error = encoder.StandardError.ReadToEnd();
        encoder.WaitForExit();
        if (encoder.ExitCode != 0)
            throw new IOException($"oggenc could not write {inPath}: {error}");
    }
}
