using System.Collections.Concurrent;
using System.Diagnostics;
using Norvel.Content.Voices;

namespace Norvel.Recorder;

/// <summary>
/// Records the missing clips, several at the same time. Each clip is stored and listed as soon as it is spoken, so an interrupted recording
/// goes on where it ended.
/// </summary>
sealed class ClipRecorder(string inContentFolder, VoiceBook inBook, SignWriter inWriter, SpeechModel inModel)
{
    const int FirstNumber = 201, Pause = SpeechModel.Rate / 2;

    readonly Lock access = new();
    readonly Stopwatch clock = Stopwatch.StartNew();
    int number = inBook.Clips.Select(static clip => clip.id).DefaultIfEmpty(FirstNumber - 1).Max();
    int recorded;

    /// <returns>The texts that can't be recorded, with the reason.</returns>
    public async Task<IReadOnlyCollection<string>> Record()
    {
        var faults = new ConcurrentQueue<string>();
        await Parallel.ForEachAsync(inBook.Missing, new ParallelOptions { MaxDegreeOfParallelism = Environment.ProcessorCount }, (clip, _) =>
        {
            var parts = inWriter.Write(clip.Language, clip.Text);
            if (FindFault(string.Concat(parts)) is { } fault)
                faults.Enqueue($"content/{clip.File}: {clip.Place}: \"{clip.Text}\" {fault}");
            else
                Save(clip, OggFile.Encode(Speak(clip, parts), SpeechModel.Rate));
            return ValueTask.CompletedTask;
        });
        return faults;
    }

    static string? FindFault(string inSigns)
    {
        if (SpeechModel.FindUnknown(inSigns) is { Length: > 0 } unknown)
            return $"contains \"{unknown}\", which the voice can't say. Add a line to content/pronunciation.tsv that replaces it by words.";
        return inSigns.Any(char.IsLetter) ? null : "contains nothing that can be said.";
    }

    float[] Speak(WantedClip inClip, IReadOnlyList<string> inParts)
    {
        var samples = new List<float>();
        foreach (var part in inParts)
        {
            samples.AddRange(new float[samples.Count > 0 ? Pause : 0]);
            samples.AddRange(Speech.Trim(Speech.Level(inModel.Speak(inClip.Language, part)), SignWriter.EndsInVowel(part)));
        }

        var clip = samples.ToArray();
        if (inClip.Seconds > 0)
            Array.Resize(ref clip, inClip.Seconds * SpeechModel.Rate);
        return clip;
    }

    void Save(WantedClip inClip, byte[] inFile)
    {
        lock (access)
        {
            var id = inClip.Number > 0 ? inClip.Number : ++number;
            // If writing fails, no part of a clip remains under its name. The next clip replaces the unfinished file.
            var unfinished = Path.Combine(inContentFolder, "clips", "unfinished");
            File.WriteAllBytes(unfinished, inFile);
            File.Move(unfinished, VoiceBook.FileOf(inContentFolder, id), overwrite: true);
            if (inClip.Number == 0)
                File.AppendAllText(Path.Combine(inContentFolder, VoiceBook.ListFile), $"{id}\t{inClip.Language}\t{inClip.Text}\n");
            recorded++;
            Console.Write($"\r{recorded} of {inBook.Missing.Count} clips recorded, {clock.Elapsed / recorded * (inBook.Missing.Count - recorded):h\\:mm\\:ss} left ");
        }
    }
}
