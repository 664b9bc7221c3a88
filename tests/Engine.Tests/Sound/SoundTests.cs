/*
 * Checks playback, mixing and decoding of sounds without a loudspeaker. Without a device, Advance
 * moves the playing sources on. Once HasDevice is set, Hear pulls samples out of Mix, and the
 * tests judge what comes out by its peak, its number of waves and its steps. Most clips are sine
 * tones that Tone calculates and Wave packs into a WAV file in memory, while two tests read
 * tone.ogg from the output folder.
 */
using System.Text;
using Norvel.Engine;

namespace Norvel.Tests.Sound;

/// <summary>These tests advance time by hand and read from the mix what the loudspeakers would play.</summary>
public class SoundTests
{
    /// <summary>
    /// xUnit creates a new instance of the class for each test case, so a device that one test
    /// switches on does not reach the next.
    /// </summary>
    readonly Sounds sounds = new(new Log(new MainQueue()));

    [Fact]
    public void TheEndIsNoticedOnceAndTheSoundCanBePlayedAgain()
    {
        var source = Source(Tone(seconds: 2));
        var ends = 0;
        source.Ended += () => ends++;

        source.Play();
        sounds.Advance(1.5f);
        Assert.Equal((true, 1.5f, 0.5f), (source.IsPlaying, source.Position, sounds.SecondsToNextEnd));
        sounds.Advance(1);
        sounds.Advance(1);
        // By now 3.5 s have passed for a clip of 2 s. The position stays at the length, and the
        // second Advance after the end does not raise Ended again.
        Assert.Equal((false, 2f, 1), (source.IsPlaying, source.Position, ends));

        source.Play();
        Assert.Equal((true, 0f), (source.IsPlaying, source.Position));
    }

    [Fact]
    public void ASoundThatIsPlayedAgainAtItsEndStartsFromItsBeginning()
    {
        var (first, second) = (Source(Tone(seconds: 1)), Source(Tone(seconds: 1)));
        // Both sounds end in the same Advance. This exception must not keep the end of the second
        // sound from being handled, as that is what restarts the first.
        first.Ended += () => throw new InvalidOperationException("a listener with a fault");
        second.Ended += first.Play;
        first.Play();
        second.Play();

        sounds.Advance(1.2f);

        // The position is 0 and not 0.2: what is left of the 1.2 s after the end is not added to
        // the new start.
        Assert.Equal((true, 0f, false), (first.IsPlaying, first.Position, second.IsPlaying));
    }

    [Fact]
    public void PitchShortensAndLoopingNeverEnds()
    {
        var (fast, endless) = (Source(Tone(seconds: 2)), Source(Tone(seconds: 2)));
        fast.Pitch = 2;
        endless.Loop = true;
        endless.Ended += () => Assert.Fail("a loop has no end");
        fast.Play();
        endless.Play();

        sounds.Advance(1);
        // At double pitch 2 s of sound last 1 s.
        Assert.False(fast.IsPlaying);
        sounds.Advance(4.5f);
        // 5.5 s have passed in all, which is two full rounds of 2 s and 1.5 s of the third.
        Assert.Equal((true, 1.5f), (endless.IsPlaying, endless.Position));
    }

    [Fact]
    public void PlayingGoesOnAfterAPauseAndStartsOverOtherwise()
    {
        var source = Source(Tone(seconds: 10));
        source.Play();
        sounds.Advance(3);
        source.Pause();
        sounds.Advance(3);
        source.Play();
        sounds.Advance(1);
        // 3 s before the pause and 1 s after it. The 3 s during the pause do not count.
        Assert.Equal(4, source.Position);

        // Here the sound is already playing, so Play goes back to the beginning instead of going
        // on.
        source.Play();
        Assert.Equal(0, source.Position);

        // After its position was set, a sound that is started twice begins there both times.
        source.Position = 7;
        source.Play();
        source.Play();
        Assert.Equal(7, source.Position);

        source.Stop();
        source.Position = 99;
        // A position beyond the end is limited to the length of the clip, here 10 s.
        Assert.Equal((false, 10f), (source.IsPlaying, source.Position));
    }

    [Fact]
    public void OnlyALivingClipWithALengthPlays()
    {
        var source = Source(null);
        source.Play();
        // A valid WAV file without samples has a length of zero, and Play has to ignore it like a
        // missing clip.
        source.Clip = SoundClip.Read("empty", Wave([]));
        source.Play();
        Assert.False(source.IsPlaying);

        source.Clip = Tone(seconds: 1);
        source.Play();
        sounds.HasDevice = true;
        // The clip goes away while its source is playing. Setting the position, mixing, advancing
        // and playing again must all get along with that without an exception.
        source.Clip.Destroy();
        source.Position = 0.5f;
        Hear(seconds: 0.1f);
        sounds.Advance(0.1f);
        source.Play();
        Assert.False(source.IsPlaying);
    }

    [Fact]
    public void ADeviceHearsTheToneAtItsPitchAndVolume()
    {
        var source = Source(Tone(seconds: 1, hertz: 500));
        source.Volume = 0.5f;
        source.Pitch = 2;
        source.Play();
        sounds.HasDevice = true;

        var heard = Hear(seconds: 0.4f);

        // The tone has a peak of 16384 / 32768 = 0.5, and half the volume makes 0.25.
        Assert.Equal(0.25f, heard.Max(), 0.01f);
        // 500 Hz at double pitch is 1000 Hz, so 0.4 s hold 400 waves. They use up 0.8 s of the
        // clip, which therefore does not end in between.
        Assert.Equal(1000 * 0.4f, Rises(heard), 2f);

        source.Volume = float.NaN;
        // Gives the change of volume time to fade. At 0.46 s in all the clip, which lasts 0.5 s at
        // this pitch, is still playing, so the silence comes from the volume and not from the end.
        Hear(seconds: 0.05f);
        Assert.Equal(0, Hear(seconds: 0.01f).Max());
    }

    [Theory]
    [InlineData("stop"), InlineData("pause"), InlineData("jump"), InlineData("other clip"), InlineData("mute")]
    public void ChangesOfASoundCauseNoClicks(string change)
    {
        sounds.HasDevice = true;
        var source = Source(Tone(seconds: 2, hertz: 100));
        source.Play();
        // 0.1025 s at 100 Hz are 10.25 waves, so the change comes at a peak, where a hard cut
        // would make the largest step.
        var before = Hear(seconds: 0.1025f);
        switch (change)
        {
            case "stop": source.Stop(); break;
            case "pause": source.Pause(); break;
            case "jump": source.Position = 1; break;
            case "other clip": source.Clip = Tone(seconds: 1); break;
            case "mute": source.Volume = 0; break;
        }
        var after = Hear(seconds: 0.1f);

        Assert.True(Math.Abs(before[^1]) > 0.4f, "the change came at the top of the wave");
        var steps = before.Concat(after).ToArray();
        // A cut from the peak to silence would be a step of about 0.5 between two samples, so the
        // limit of 0.02 demands a fade.
        Assert.True(steps.Zip(steps.Skip(1), (a, b) => Math.Abs(a - b)).Max() < 0.02f);
        // Only the end of the recording is examined, after the fade. The jump goes on with the
        // tone, and a newly assigned clip does not start by itself.
        Assert.Equal(change == "jump", after.TakeLast(1000).Max() > 0.4f);
        // A muted sound goes on playing without being heard, so the mix does not count as silent.
        Assert.Equal(change is "stop" or "pause" or "other clip", sounds.IsSilent);
    }

    [Fact]
    public void OggVorbisIsDecodedWhilePlaying()
    {
        var clip = SoundClip.Read("tone", File.ReadAllBytes(Path.Combine(AppContext.BaseDirectory, "Sound", "tone.ogg")));
        Assert.Equal(0.5f, clip.Length);

        var source = Source(clip);
        sounds.HasDevice = true;
        source.Play();
        // Another thread decodes the clip. Waiting for all frames keeps the mix from reading ahead
        // of it, which would make the count of waves depend on the speed of the machine.
        Assert.True(SpinWait.SpinUntil(() => clip.DecodedFrames == clip.Frames, MainThread.Patience));
        var heard = Hear(seconds: 0.5f);

        Assert.Equal(441 * 0.5f, Rises(heard), 3f);
        Assert.Equal(0.5f, heard.Max(), 0.05f);
        // Reads a little past the end of the clip, so that the mix notices it.
        Hear(seconds: 0.01f);
        Assert.True(sounds.IsSilent);
    }

    /// <param name="inTimes">How many copies of the file are joined.</param>
    /// <param name="inHarm">How many bytes near the end of the file are overwritten with zeros.</param>
    [Theory]
    [InlineData(2, 0, 0)]
    [InlineData(1, 200, 1)]
    public void JoinedFilesArePlayedAndDamagedOnesReported(int inTimes, int inHarm, int inWarnings)
    {
        var file = File.ReadAllBytes(Path.Combine(AppContext.BaseDirectory, "Sound", "tone.ogg"));
        // Clears a range that starts 300 bytes before the end. With 200 bytes the last 100 stay
        // intact, and with 0 the file is unchanged.
        Array.Clear(file, file.Length - 300, inHarm);
        var clip = SoundClip.Read("tone", [.. Enumerable.Repeat(file, inTimes).SelectMany(static bytes => bytes)]);
        Assert.Equal(0.5f * inTimes, clip.Length);
        var queue = new MainQueue();
        var log = new Log(queue);
        var warnings = 0;
        log.OnEntry += _ => warnings++;
        clip.Decode(log);
        Assert.True(SpinWait.SpinUntil(() => clip.DecodedFrames == clip.Frames, MainThread.Patience));
        // Runs what the decoder has queued for the main thread before the warnings are counted.
        queue.Drain(static error => Assert.Fail(error.Message));
        // A damaged file still reaches its full number of frames, or the wait above would time
        // out. The frames that could not be decoded are silent, while the last samples of an
        // intact file hold the tone.
        Assert.Equal((inWarnings, inWarnings == 0), (warnings, clip.Samples[^2000..].Any(static sample => sample != 0)));
    }

    [Theory]
    [InlineData(""), InlineData("RIFF....WAVEfmt "), InlineData("OggS and nothing more"), InlineData("<html>404</html>")]
    public void ADamagedFileIsNamed(string file)
    {
        var error = Assert.Throws<InvalidDataException>(() => SoundClip.Read("lion.ogg", Encoding.ASCII.GetBytes(file)));
        Assert.Contains("lion.ogg", error.Message);
    }

    SoundSource Source(SoundClip? inClip)
    {
        var source = sounds.CreateSource();
        source.Clip = inClip;
        return source;
    }

    /// <summary>Returns the left channel of the next seconds, read in small parts as a device does.</summary>
    float[] Hear(float seconds)
    {
        // Each frame has a left and a right sample in turn, hence twice the number of frames, and
        // the left ones have even indexes. A part of 1024 values is 512 frames, and the last part
        // may be shorter.
        var heard = new float[(int)(seconds * Sounds.MixRate) * 2];
        for (var at = 0; at < heard.Length; at += 1024) sounds.Mix(heard.AsSpan(at, Math.Min(1024, heard.Length - at)));
        return heard.Where((_, index) => index % 2 == 0).ToArray();
    }

    /// <summary>
    /// Counts the steps from zero or below to above zero, one per wave. Silence counts as none.
    /// </summary>
    static int Rises(float[] inHeard) => inHeard.Zip(inHeard.Skip(1)).Count(pair => pair.First <= 0 && pair.Second > 0);

    /// <summary>
    /// A sine at half of full scale with 8000 samples per second. A tone of 1 s at 500 Hz has 8000
    /// samples, 16 for each wave.
    /// </summary>
    static SoundClip Tone(float seconds, float hertz = 440) =>
        SoundClip.Read("tone", Wave(Enumerable.Range(0, (int)(seconds * 8000)).Select(i => (short)(16384 * Math.Sin(i * hertz * Math.Tau / 8000))).ToArray()));

    static byte[] Wave(short[] inSamples)
    {
        var file = new MemoryStream();
        using var writer = new BinaryWriter(file);
        writer.Write("RIFF"u8);
        // The size of all that follows this field: 36 bytes for the rest of the header and two for
        // each sample.
        writer.Write(36 + inSamples.Length * 2);
        writer.Write("WAVEfmt "u8);
        writer.Write(16);
        // The casts to short matter, because BinaryWriter would write a plain 1 as four bytes and
        // shift the rest of the header.
        writer.Write((short)1);
        writer.Write((short)1);
        writer.Write(8000);
        writer.Write(16000);
        writer.Write((short)2);
        writer.Write((short)16);
        writer.Write("data"u8);
        writer.Write(inSamples.Length * 2);
        foreach (var sample in inSamples) writer.Write(sample);
        return file.ToArray();
    }
}
