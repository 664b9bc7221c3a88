using System.Text;
using Norvel.Engine;
using Norvel.Figure;
using Norvel.Presentation;

namespace Norvel.Tests;

public class AudioTests
{
    internal static SoundClip Clip(string inName, float inSeconds, byte inLoudness = 0)
    {
        var samples = new byte[(int)(inSeconds * 8000) * 2];
        Array.Fill(samples, inLoudness);
        using var file = new MemoryStream();
        using var writer = new BinaryWriter(file, Encoding.ASCII);
        writer.Write("RIFF"u8); writer.Write(36 + samples.Length); writer.Write("WAVEfmt "u8); writer.Write(16);
        writer.Write((short)1); writer.Write((short)1); writer.Write(8000); writer.Write(16000); writer.Write((short)2); writer.Write((short)16);
        writer.Write("data"u8); writer.Write(samples.Length); writer.Write(samples);
        return SoundClip.Read(inName, file.ToArray());
    }

    static (TestApp app, AudioSystem audio) Start(string? inFolder = null, int inBuffer = 3)
    {
        AudioSystem audio = null!;
        var app = new TestApp(systems =>
        {
            audio = systems.AddChild("audio").Add<AudioSystem>();
            audio.bufferSize = inBuffer;
            audio.audios = [new AudioData { label = AudioList.NormalClick, audioClip = Clip("click", 0.5f) }];
        }, inFolder);
        return (app, audio);
    }

    [Fact]
    public void MusicFadesOverAndRestsWhileAVoiceSpeaks()
    {
        var (app, audio) = Start();
        using var _ = app;
        audio.SetBackgroundSoundLevel(0.5f);
        var music = audio.music;
        AudioSystem.PlayMusic(Clip("valley", 10), true);
        app.Pass(1);
        AudioSystem.PlayMusic(Clip("play", 10), true);
        app.Pass(0.25f);
        Assert.Equal((0.25f, 0.25f), (MathF.Round(music.current.Volume, 3), MathF.Round(music.previous.Volume, 3)));
        Assert.Equal(1.25f, music.previous.Position, 2);
        app.Pass(0.3f);
        Assert.Equal((0.5f, false), (music.current.Volume, music.previous.IsPlaying));

        var button = app.Make<AudioAnimation>();
        AudioSystem.PlayAudio(Clip("voice", 1), button, false);
        app.Pass(0.5f);
        Assert.False(music.current.IsPlaying);
        Assert.NotEqual(1, button.Rect.Scale.X);
        app.Pass(0.6f);
        Assert.True(music.current.IsPlaying);
        Assert.Equal(1, button.Rect.Scale.X);
    }

    [Fact]
    public void AListIsSpokenInFullWhateverWasHeardBefore()
    {
        var (app, audio) = Start();
        using var _ = app;
        AudioSystem.PlayMusic(Clip("valley", 20), true);
        AudioSystem.PlayAudio(Clip("earlier", 1), app.Make<AudioAnimation>(), false);
        app.Pass(0.5f);
        var button = app.Make<AudioAnimation>();
        AudioSystem.ClearAudioClip();
        AudioSystem.AddAudioAnimationsBlocks(button);
        AudioSystem.PlayListSequentially([Clip("one", 1), null, Clip("two", 1)], false);
        app.Pass(0.9f);
        Assert.Equal(("one", false), (audio.voice.Clip!.Name, audio.music.current.IsPlaying));
        Assert.NotEqual(1, button.Rect.Scale.X);
        app.Pass(1);
        Assert.Equal(("two", false), (audio.voice.Clip!.Name, audio.music.current.IsPlaying));
        Assert.Equal(1, button.Rect.Scale.X);
        app.Pass(0.3f);
        Assert.True(audio.music.current.IsPlaying);
    }

    [Fact]
    public void EffectsShareTheirSourcesAndAPausedOneKeepsItsOwn()
    {
        var (app, audio) = Start(inBuffer: 2);
        using var _ = app;
        for (var i = 0; i < 3; i++) AudioSystem.Play(AudioList.NormalClick);
        Assert.Equal(["Error: Audio Source is null! you have to increase the pool size."], app.Lines.Where(static l => l.StartsWith("Error")));
        audio.Pause();
        app.Pass(1);
        AudioSystem.Play(AudioList.NormalClick);
        Assert.Equal(2, app.Lines.Count(static l => l.StartsWith("Error")));
        audio.Resume();
        app.Pass(1);
        AudioSystem.Play(AudioList.NormalClick);
        AudioSystem.Play(AudioList.CakeMachine);
        Assert.Equal(2, app.Lines.Count(static l => l.StartsWith("Error")));
        Assert.Contains("Warning: AudioMap does not contain key: CakeMachine", app.Lines);
    }

    [Fact]
    public void TumboIsOnlyHeardSleepingWhereHeIsVisible()
    {
        using var app = new TestApp(static systems => systems.AddChild("audio").Add<AudioSystem>().audios = [new AudioData { label = AudioList.Sleep, audioClip = Clip("breath", 1) }]);
        bool IsHeard() => float.IsFinite(app.Host.Sounds.SecondsToNextEnd);
        var canvas = app.Make<Canvas>();
        var tumbo = app.Host.Build(canvas.Object, static inside => inside.Tumbo("Tumbo", 1));
        app.Pass(4.5f);
        Assert.False(IsHeard());
        tumbo.Play(TumboState.Asleep);
        app.Pass(3.5f);
        Assert.False(IsHeard());
        app.Pass(1);
        Assert.True(IsHeard());
        canvas.Enabled = false;
        app.Pass(4);
        Assert.False(IsHeard());
        canvas.Enabled = true;
        app.Pass(4);
        Assert.True(IsHeard());
    }

    [Fact]
    public void VolumesSurviveARestartExceptMutedVoices()
    {
        var folder = Directory.CreateTempSubdirectory("audio-tests-").FullName;
        var (first, audio) = Start(folder);
        AudioSystem.SetAudioLevel(AudioSettingsType.Sfx, 0.25f);
        AudioSystem.SetAudioLevel(AudioSettingsType.InGame, 0);
        Assert.Equal(0, audio.inGameVolume);
        audio.CacheSettings();
        first.Dispose();

        var (second, restarted) = Start(folder);
        Assert.Equal((0.25f, 1f), (restarted.sfxVolume, restarted.inGameVolume));
        second.Host.Settings.Set(second.Models.playerPrefKeys.audioSettingsKey, "{\"masterVolume\":");
        second.Dispose();

        var (third, afterDamage) = Start(folder);
        Assert.Equal(1, afterDamage.masterVolume);
        third.Dispose();
        Directory.Delete(folder, true);
    }

    [Theory]
    [InlineData(AudioSettingsType.Master, "")]
    [InlineData(AudioSettingsType.Background, "effect voice list story")]
    [InlineData(AudioSettingsType.Sfx, "music voice list story")]
    [InlineData(AudioSettingsType.InGame, "music effect")]
    public void ASliderAtZeroSilencesItsSounds(AudioSettingsType inSlider, string inHeard)
    {
        AudioSystem audio = null!;
        var clip = Clip("noise", 20, 50);
        using var app = new TestApp(systems =>
        {
            audio = systems.AddChild("audio").Add<AudioSystem>();
            audio.audios = [new AudioData { label = AudioList.NormalClick, audioClip = clip }];
        });
        app.Host.Sounds.HasDevice = true;
        var story = app.Host.Build(app.Make<Canvas>().Object, Norvel.Templates.StoryPlayer.Build);
        story.InitializeAudio(clip);
        var heard = new List<string>();
        void Hear(string inWay, Action inPlay, Action inStop)
        {
            float Loudness(float inLevel, float inLater)
            {
                AudioSystem.SetAudioLevel(inSlider, inLevel);
                inPlay();
                app.Pass(0.1f);
                AudioSystem.SetAudioLevel(inSlider, inLater);
                app.Pass(0.1f);
                var mix = new float[9600];
                app.Host.Sounds.Mix(mix);
                inStop();
                app.Pass(0.1f);
                for (var rest = new float[9600]; !app.Host.Sounds.IsSilent;) app.Host.Sounds.Mix(rest);
                // A change becomes audible after a few milliseconds.
                return mix[4800..].Max();
            }
            Assert.NotEqual(0, Loudness(1, 1));
            var isSilent = Loudness(0, 0) == 0;
            // The slider also applies to sounds that are already playing.
            Assert.Equal(isSilent, Loudness(1, 0) == 0);
            if (!isSilent) heard.Add(inWay);
        }
        Hear("music", () => AudioSystem.PlayMusic(clip, true), AudioSystem.StopMusic);
        Hear("effect", static () => AudioSystem.Play(AudioList.NormalClick), static () => AudioSystem.Stop(AudioList.NormalClick));
        Hear("voice", () => AudioSystem.PlayAudio(clip, null, false), AudioSystem.StopAllAudio);
        Hear("list", () => AudioSystem.PlayListSequentially([clip], false), AudioSystem.StopAllAudio);
        Hear("story", story.ResumeAudio, story.ResetAudio);
        Assert.Equal(inHeard, string.Join(' ', heard));
    }
}
