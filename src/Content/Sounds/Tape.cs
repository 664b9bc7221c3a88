/*
 * Mixes synthetic notes by adding them into one array of samples. The instruments pass their
 * partials to Strike, or noise to Air, and both put each sample in place through Add. They return
 * the same tape, so calls can be chained, and overlapping notes simply add up. Finish comes last,
 * because it brings the sum back into range.
 */
namespace Norvel.Content.Sounds;

/// <summary>
/// A strip of sound onto which notes are laid: marimba, glass, felt, wood and air. Notes count in half tones from middle C.
/// A looping strip carries what rings on past its end over to its beginning.
/// </summary>
sealed class Tape(double inSeconds, bool inLoops = false)
{
    public const int Rate = 44100;

    readonly float[] samples = new float[(int)(inSeconds * Rate)];
    /// <summary>
    /// The fixed seed makes the same calls give the same noise in every run. Wood and Air draw from
    /// it in turn, so changing their order changes the sound.
    /// </summary>
    readonly Random noise = new(7);

    public Tape Marimba(double inAt, int inNote, double inVolume = 0.5) =>
        Strike(inAt, inNote, inVolume, 0.002, (1, 1, 5), (0.35, 3.93, 16), (0.12, 9.2, 40));

    public Tape Glass(double inAt, int inNote, double inVolume = 0.3) =>
        Strike(inAt, inNote, inVolume, 0.003, (1, 1, 3.2), (0.3, 2.76, 5), (0.14, 5.4, 9), (0.06, 8.9, 16));

    public Tape Felt(double inAt, int inNote, double inVolume = 0.6) =>
        Strike(inAt, inNote, inVolume, 0.018, (1, 1, 6), (0.22, 2, 10), (0.06, 3, 18));

    public Tape Wood(double inAt, int inNote, double inVolume = 0.5)
    {
        // A burst of noise of 12 milliseconds gives the knock; the partials below it die away fast
        // and give the pitch.
        Air(inAt, 0.012, inVolume * 0.5, 0.6);
        return Strike(inAt, inNote, inVolume, 0.001, (1, 1, 55), (0.5, 2.3, 80), (0.2, 4.1, 120));
    }

    /// <param name="inBrightness">0 dark to 1 bright.</param>
    public Tape Air(double inAt, double inLength, double inVolume, double inBrightness)
    {
        var (count, last) = ((int)(inLength * Rate), 0.0);
        for (var i = 0; i < count; i++)
        {
            // Moves only a part of the way to the next random value: at 1 it takes that value
            // whole, while at 0.1 it goes a tenth of the way, which smooths out the high tones.
            last += (noise.NextDouble() * 2 - 1 - last) * inBrightness;
            // The squared sine rises from 0 and falls back to it, so the noise starts and ends
            // without a click.
            Add((int)(inAt * Rate) + i, last * inVolume * Math.Pow(Math.Sin(Math.PI * i / count), 2));
        }

        return this;
    }

    Tape Strike(double inAt, int inNote, double inVolume, double inAttack, params (double Level, double Ratio, double Decay)[] inPartials)
    {
        // Twelve half tones double the pitch: note 12 gives 523.26 Hz.
        var pitch = 261.63 * Math.Pow(2, inNote / 12.0);
        // Stops when the first partial has sunk to e^-6, about 0.25 percent. That partial must
        // therefore be the slowest to fade, or others would be cut while still heard.
        var count = (int)(6 / inPartials[0].Decay * Rate);
        for (var i = 0; i < count; i++)
        {
            var time = (double)i / Rate;
            var sum = 0.0;
            // Leaves out partials from 19845 Hz upwards: above half the sample rate they would
            // fold back as false lower tones.
            foreach (var (level, ratio, decay) in inPartials)
                if (pitch * ratio < Rate * 0.45)
                    sum += level * Math.Exp(-decay * time) * Math.Sin(2 * Math.PI * pitch * ratio * time);
            Add((int)(inAt * Rate) + i, sum * inVolume * Math.Min(1, time / inAttack));
        }

        return this;
    }

    /// <summary>
    /// Past the end, a looping strip goes on from its beginning, and any other drops the sample.
    /// </summary>
    void Add(int inAt, double inValue)
    {
        if (inLoops)
            inAt %= samples.Length;
        if (inAt < samples.Length)
            samples[inAt] += (float)inValue;
    }

    /// <summary>
    /// Works on the tape's own array and returns it, not a copy, so call it once, after the last
    /// note.
    /// </summary>
    public float[] Finish()
    {
        var loudest = samples.Max(Math.Abs);
        // Only turns down, never up: a peak of 1.5 scales everything by 0.6, while a quiet strip
        // keeps its volume.
        if (loudest > 0.9f)
            for (var i = 0; i < samples.Length; i++)
                samples[i] *= 0.9f / loudest;
        // The last twentieth of a second, 2205 samples, falls to 0 to hide a cut note. A looping
        // strip gets no fade, as it would leave a gap at each repeat.
        var fade = inLoops ? 0 : Math.Min(samples.Length, Rate / 20);
        for (var i = 0; i < fade; i++)
            samples[^(i + 1)] *= (float)i / fade;
        return samples;
    }
}
