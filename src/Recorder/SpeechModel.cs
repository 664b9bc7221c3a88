using System.Runtime.InteropServices;
using Microsoft.ML.OnnxRuntime;

namespace Norvel.Recorder;

/// <summary>The speech model with its voices. Several threads may use it at the same time.</summary>
sealed class SpeechModel : IDisposable
{
    public const int Rate = 24000;
    const string ModelFile = "kokoro-v1.0.int8.onnx";
    const int StyleLength = 256, MostSigns = 509;

    // The number of a sign is its place here. No sign has the number of a dot.
    const string Signs = "·;:,.!?··—…\"()“” \u0303ʣʥʦʨᵝꭧAI·····O·Q·ST··W·Yᵊabcdef·hijklmnopqrstuvwxyzɑɐɒæ··βɔɕç·ɖðʤə·ɚɛɜ··ɟ·ɡ······ɥ·ɨɪʝ······ɯɰŋɳɲɴø·ɸθœ··ɹ·ɾɻ·ʁɽʂʃʈʧ·ʊʋ·ʌɣɤ·χʎ···ʒʔ·······ˈˌː···ʰ·ʲ····↓·→↗↘···ᵻ";

    static readonly Dictionary<int, (string File, float Speed)> Voices = new()
    {
        [1] = ("if_sara.bin", 0.9f), [10] = ("bf_emma.bin", 1), [14] = ("ff_siwis.bin", 1),
    };

    readonly InferenceSession session;
    readonly Dictionary<int, float[]> styles = [];

    /// <exception cref="IOException">A file is missing or damaged. The message says which, and how to get it.</exception>
    public SpeechModel(string inFolder)
    {
        const string Source = "content/README.md says where it comes from.";
        foreach (var file in Voices.Values.Select(static voice => voice.File).Prepend(ModelFile))
            if (!File.Exists(Path.Combine(inFolder, file)))
                throw new IOException($"The folder {inFolder} doesn't contain {file}: {Source}");
        foreach (var (language, voice) in Voices)
        {
            var bytes = File.ReadAllBytes(Path.Combine(inFolder, voice.File));
            if (bytes.Length != (MostSigns + 1) * StyleLength * sizeof(float))
                throw new IOException($"The voice {voice.File} is damaged: get it again. {Source}");
            styles[language] = MemoryMarshal.Cast<byte, float>(bytes).ToArray();
        }

        // Each clip is spoken by one thread, and several clips at the same time: that takes less time than several threads for each clip.
        using var options = new SessionOptions { IntraOpNumThreads = 1, LogSeverityLevel = OrtLoggingLevel.ORT_LOGGING_LEVEL_FATAL };
        try { session = new InferenceSession(Path.Combine(inFolder, ModelFile), options); }
        catch (OnnxRuntimeException error) { throw new IOException($"The model {ModelFile} is damaged: get it again. {Source}", error); }
    }

    /// <returns>The letters and digits among the signs that the model can't speak.</returns>
    public static string FindUnknown(string inSigns) => string.Concat(inSigns.Where(static sign => char.IsLetterOrDigit(sign) && !Signs.Contains(sign)).Distinct());

    public float[] Speak(int inLanguage, string inSigns)
    {
        var numbers = inSigns.Select(static sign => (long)Signs.IndexOf(sign)).Where(static number => number > 0).ToList();
        var (style, speed) = (styles[inLanguage].AsSpan(numbers.Count * StyleLength, StyleLength).ToArray(), Voices[inLanguage].Speed);
        using var tokens = OrtValue.CreateTensorValueFromMemory((long[])[0, .. numbers, 0], [1, numbers.Count + 2]);
        using var styleValue = OrtValue.CreateTensorValueFromMemory(style, [1, StyleLength]);
        using var speedValue = OrtValue.CreateTensorValueFromMemory(new[] { speed }, [1]);
        using var run = new RunOptions();
        using var results = session.Run(run, ["tokens", "style", "speed"], [tokens, styleValue, speedValue], ["audio"]);
        return results[0].GetTensorDataAsSpan<float>().ToArray();
    }

    public void Dispose() => session.Dispose();
}
