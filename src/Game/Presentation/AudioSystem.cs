using Norvel.App;

namespace Norvel.Presentation;

/// <summary>
/// Plays all sounds of the program: effects, one voice at a time with its button pulsing, and music, which pauses while a voice speaks. The first
/// system of this kind plays everything until the process ends; later ones do nothing. If a sound fails, it is only missing, and the log says so.
/// </summary>
public sealed partial class AudioSystem : AppSystem, ITick
{
    sealed class Slot { public AudioSystem? Instance; }

    readonly Queue<SoundSource> pool = new();
    readonly Dictionary<AudioList, AudioData> audioMap = [];
    readonly List<SoundClip?> audioClips = [];
    readonly List<AudioAnimation?> audioAnimationsBlocks = [];
    internal SoundSource voice = null!;
    AudioAnimation? currentAnimation;
    // Waits for the end of the current voice, or plays a list of voices.
    Routine? watcher;
    bool isPlaylist, isChanged;
    AudioSettings currentSettings;
    string settingsKey = "";

    public int bufferSize = 12;
    public float masterVolume = 1, sfxVolume = 0.8f, inGameVolume = 1;
    public MusicBackground music = null!;
    public List<AudioData> audios = [];

    public float VoiceVolume => masterVolume * inGameVolume;
    float EffectVolume => masterVolume * sfxVolume;

    static AudioSystem? Instance => GameHost.Current.Service<Slot>().Instance.OrNull();

    public override void Initialize()
    {
        base.Initialize();
        if (Instance != null) return;
        Host.Service<Slot>().Instance = this;
        voice = Host.Sounds.CreateSource();
        music ??= new MusicBackground(Host.Sounds);
        for (var i = 0; i < bufferSize; i++) pool.Enqueue(Host.Sounds.CreateSource());
        if (audios.Count == 0) audios = Effects();
        foreach (var audio in audios)
            if (!audioMap.TryAdd(audio.label, audio)) throw new InvalidOperationException($"Two sound effects have the label {audio.label}");
        settingsKey = Application.Section == AppSection.Editor
            ? Application.GetEditorModel()!.editorPrefKeys.audioSettingsKey
            : Application.GetPlayerModel()!.playerPrefKeys.audioSettingsKey;
        LoadSettings();
    }

    static List<AudioData> Effects()
    {
        var labels = Enum.GetValues<AudioList>();
        SoundFiles.Prepare([.. labels.Select(static label => label.ToString())]);
        // When a button is pressed faster than its sound ends, the sound restarts: several at once would only be loud.
        return [.. labels.Select(static label => new AudioData { label = label, volume = VolumeOf(label), singleSource = label is AudioList.NormalClick or AudioList.MajorButtonClick })];
    }

    // The files of these sounds are louder than the voices.
    static float VolumeOf(AudioList inLabel) => inLabel switch
    {
        AudioList.CorrectAnswerFull or AudioList.ChapterAccomplishment => 0.6f,
        AudioList.CorrectAnswerQuick => 0.8f,
        _ => 1,
    };

    public void Tick()
    {
        if (!IsRun || music == null) return;
        music.Tick(Host.Clock.Delta);
        foreach (var audio in audios) audio.GiveBackFinished(pool);
    }

    public static void Play(AudioList inAudio)
    {
        if (Instance is not { } system)
        {
            GameHost.Current.Log.Error("AudioSystem instance is null.");
            return;
        }
        if (system.audioMap.TryGetValue(inAudio, out var audio)) audio.Play(system.EffectVolume, system.pool);
        else system.Host.Log.Warning($"AudioMap does not contain key: {inAudio}");
    }

    public static void Stop(AudioList inAudio) => Instance?.audioMap.GetValueOrDefault(inAudio)?.Stop();

    /// <summary>Pauses all effects until <see cref="Resume"/> is called.</summary>
    public void Pause() => audios.ForEach(static a => a.Pause());
    public void Resume() => audios.ForEach(static a => a.Resume());

    public static void PlayMusic(SoundClip? inClip, bool inLoop)
    {
        DataLog.Debug($"PlayMusic with loop: {inLoop}");
        if (Instance is { } system) system.music.Play(inClip, system.masterVolume, inLoop);
    }

    public static void StopMusic()
    {
        DataLog.Debug("Stop Bg Music");
        Instance?.music.Stop();
    }

    public static void PauseBgMusic() => Instance?.music.PauseMusic();
    public static void ResumeBgMusic() => Instance?.music.ResumeMusic();

    public override void ReleaseReferences()
    {
        // The window may be closed while the settings screen is open.
        if (isChanged) CacheSettings();
        audios = [];
        audioMap.Clear();
        ClearLists();
        currentAnimation = null;
    }
}
