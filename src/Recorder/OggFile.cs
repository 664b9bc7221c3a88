using System.Diagnostics;

namespace Norvel.Recorder;

/// <summary>Encodes samples as Ogg Vorbis with the program oggenc (package vorbis-tools).</summary>
static class OggFile
{
    public static byte[] Encode(float[] inSamples, int inRate)
    {
        var start = new ProcessStartInfo("oggenc") { RedirectStandardInput = true, RedirectStandardOutput = true, RedirectStandardError = true };
        // By default the serial number is random, and the same sound would give a different file every time.
        foreach (var argument in (string[])["-Q", "-q", "-1", "-r", "-B", "16", "-C", "1", "-R", $"{inRate}", "-s", "1", "-o", "-", "-"])
            start.ArgumentList.Add(argument);
        using var encoder = SoundTool.Start(start, "vorbis-tools");
        var bytes = new byte[inSamples.Length * 2];
        for (var i = 0; i < inSamples.Length; i++)
            BitConverter.TryWriteBytes(bytes.AsSpan(i * 2), (short)(Math.Clamp(inSamples[i], -1, 1) * 32000));
        // The program writes while it reads, so its output is read at the same time.
        using var file = new MemoryStream();
        var reading = encoder.StandardOutput.BaseStream.CopyToAsync(file);
        encoder.StandardInput.BaseStream.Write(bytes);
        encoder.StandardInput.Close();
        var error = encoder.StandardError.ReadToEnd();
        reading.Wait();
        encoder.WaitForExit();
        return encoder.ExitCode == 0 ? file.ToArray() : throw new IOException($"oggenc could not encode a clip: {error}");
    }
}
