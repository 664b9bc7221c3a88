namespace Norvel.Engine;

/// <summary>
/// One clip as the device plays it. The main thread sets volume, pitch and loop; the sound thread reads them and fades to each new volume.
/// </summary>
sealed class Voice
{
    // The volume goes from full to silent in 6 ms: short enough to seem immediate, long enough not to click.
    const float GainStep = 1 / (0.006f * Sounds.MixRate);

    readonly SoundClip clip;
    readonly short[] samples;
    double cursor;
    float gain;

    public Voice(SoundClip inClip, double inSeconds, float inVolume)
    {
        clip = inClip;
        samples = inClip.Samples;
        cursor = inSeconds * inClip.Rate;
        Volume = inVolume;
        gain = cursor > 0 ? 0 : inVolume;
    }

    public volatile float Volume, Pitch = 1;
    public volatile bool Loop, Stopping;

    /// <summary>Adds the next part of the clip to the mix (left and right alternate). Returns false when nothing is left to hear.</summary>
    public bool Mix(Span<float> ioMix)
    {
        var target = Stopping ? 0 : Volume;
        var step = (double)Pitch * clip.Rate / Sounds.MixRate;
        var right = clip.Channels - 1;
        for (var i = 0; i < ioMix.Length; i += 2)
        {
            if (cursor >= clip.Frames)
            {
                if (!Loop) return false;
                cursor %= clip.Frames;
            }
            var frame = (int)cursor;
            if (frame + 2 >= clip.DecodedFrames && clip.DecodedFrames < clip.Frames) return !Stopping;

            gain += Math.Clamp(target - gain, -GainStep, GainStep);
            if (gain == 0 && Stopping) return false;
            var between = (float)(cursor - frame);
            var left = Sample(frame, 0, between);
            ioMix[i] += left * gain;
            ioMix[i + 1] += (right == 0 ? left : Sample(frame, right, between)) * gain;
            cursor += step;
        }
        return true;
    }

    /// <summary>Interpolates with a curve through the four nearest samples. A straight line between two would make speech dull and distorted.</summary>
    float Sample(int inFrame, int inChannel, float inBetween)
    {
        float a = At(inFrame - 1, inChannel), b = At(inFrame, inChannel), c = At(inFrame + 1, inChannel), d = At(inFrame + 2, inChannel);
        var t = inBetween;
        return (b + 0.5f * t * (c - a + t * (2 * a - 5 * b + 4 * c - d + t * (3 * (b - c) + d - a)))) / short.MaxValue;
    }

    float At(int inFrame, int inChannel)
    {
        if (inFrame < 0 || inFrame >= clip.Frames)
        {
            if (!Loop) return 0;
            inFrame = (inFrame + clip.Frames) % clip.Frames;
        }
        return samples[inFrame * clip.Channels + inChannel];
    }
}
