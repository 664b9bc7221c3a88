namespace Norvel.Recorder;

/// <summary>Makes the speech model's samples into a clip: as loud as all others, without silence or noise around the words.</summary>
static class Speech
{
    const int Rate = SpeechModel.Rate;

    /// <summary>Brings the loud parts to -19 dB: those windows of 50 ms that have at least a hundredth of the power of the loudest.</summary>
    public static float[] Level(float[] inSamples)
    {
        var windows = inSamples.Chunk(Rate / 20).Select(Power).ToList();
        var least = windows.Max() / 100;
        var loudness = windows.Where(power => power >= least).Average();
        var factor = loudness > 0 ? (float)Math.Sqrt(Math.Pow(10, -1.9) / loudness) : 0;
        return [.. inSamples.Select(sample => sample * factor)];
    }

    /// <summary>Removes the silence around the words, except for 50 ms.</summary>
    /// <param name="inEndsInVowel">After a vowel the model often adds a click, which would be heard as a consonant. It is removed, too.</param>
    public static float[] Trim(float[] inSamples, bool inEndsInVowel)
    {
        const float Quiet = 0.01f;
        const int Rest = Rate / 20;
        var first = Array.FindIndex(inSamples, IsLoud);
        if (first < 0)
            return [];
        var (start, last, end) = (Math.Max(0, first - Rest), Array.FindLastIndex(inSamples, IsLoud), inSamples.Length);
        // There may be more than one click. The shorter range for those before the last keeps short syllables whole.
        for (var range = 70; inEndsInVowel && FindClick(inSamples, last, range) is { } click; range = 40)
            (end, last) = (click, Array.FindLastIndex(inSamples, click - 1, IsLoud));
        var samples = inSamples[start..Math.Max(start, Math.Min(end, last + Rest))];
        return end < inSamples.Length ? FadeOut(samples) : samples;

        static bool IsLoud(float inSample) => Math.Abs(inSample) > Quiet;
    }

    /// <returns>The quietest place in the last milliseconds after which the sound gets louder again by 8 dB, or null if there is none.</returns>
    static int? FindClick(float[] inSamples, int inLast, int inMilliseconds)
    {
        const int Window = Rate / 200, Step = Rate / 1000;
        var (loudest, lowest, found) = (0.0, double.MaxValue, (int?)null);
        for (var place = inLast + 1 - Window; place >= Math.Max(0, inLast + 1 - inMilliseconds * Step); place -= Step)
        {
            var power = Power(inSamples[place..(place + Window)]);
            loudest = Math.Max(loudest, power);
            if (power < lowest && loudest >= power * Math.Pow(10, 0.8))
                (lowest, found) = (power, place + Window / 2);
        }

        return found;
    }

    static float[] FadeOut(float[] inSamples)
    {
        var length = Math.Min(inSamples.Length, Rate / 100);
        for (var i = 1; i <= length; i++)
            inSamples[^i] *= (i - 1) / (float)length;
        return inSamples;
    }

    static double Power(float[] inSamples) => inSamples.Average(static sample => (double)sample * sample);
}
