using System.Collections;
using System.Globalization;
using Norvel.App;
using Norvel.Presentation;
using Norvel.Ui;

namespace Norvel.Templates;

/// <summary>Plays the narration of a story. All that follows it asks for its <see cref="Position"/>: there is no second clock.</summary>
public sealed partial class StoryPlayer : SceneBehaviour
{
    /// <summary>How much of a narration must have been heard, and how far the buttons skip.</summary>
    const float Enough = 0.7f, Skip = 10;

    SoundSource audioSource = null!;
    Routine? following;
    bool wasHeard;
    int shownSecond = -1;

    public Slider slider = null!;
    public Text audioLengthText = null!, currentSecText = null!;
    public Button playButton = null!, resetButton = null!, forwardButton = null!, backwardButton = null!;

    /// <summary>It plays or rests, or stands elsewhere.</summary>
    public event Action? OnChanged;

    public bool HasAudio => audioSource.Clip.IsAlive();
    public bool IsPlaying => audioSource.IsPlaying;
    public float Position => audioSource.Position;
    float Length => audioSource.Clip?.Length ?? 0;

    /// <summary>Stays true once it was: who then begins anew has heard it all the same. Where nothing is told there is nothing to hear.</summary>
    public bool HasListenedToAudio => wasHeard |= !HasAudio || Position >= Enough * Length;

    protected override void OnCreated()
    {
        audioSource = Host.Sounds.CreateSource();
        audioSource.Ended += () =>
        {
            wasHeard = true;
            ResetAudio();
        };
        playButton.OnClick += ToggleAudio;
        resetButton.OnClick += ResetAudio;
        forwardButton.OnClick += () => MoveTo(Position + Skip);
        backwardButton.OnClick += () => MoveTo(Position - Skip);
        slider.OnChanged += MoveTo;
    }

    /// <summary>Another story, from its start.</summary>
    public void InitializeAudio(SoundClip? inClip)
    {
        audioSource.Clip = inClip.OrNull();
        ResetAudio();
        wasHeard = false;
        slider.Max = MathF.Max(1, Length);
        audioLengthText.Value = FormatTime(Length);
        Arrange();
    }

    public void ToggleAudio()
    {
        // Several buttons lead here.
        if (!Host.Input.Turns(this)) return;
        if (IsPlaying) PauseAudio();
        else ResumeAudio();
    }

    public void ResumeAudio()
    {
        if (!HasAudio) return;
        // One voice at a time, and no music under it.
        AudioSystem.StopAudio();
        AudioSystem.PauseBgMusic();
        audioSource.Volume = Volume;
        audioSource.Play();
        following?.Stop();
        following = StartRoutine(Follow());
    }

    public void PauseAudio()
    {
        if (!IsPlaying) return;
        audioSource.Pause();
        ReturnMusic();
        Show();
    }

    /// <summary>Back to the start, silent.</summary>
    public void ResetAudio()
    {
        // What was heard until now counts.
        _ = HasListenedToAudio;
        audioSource.Stop();
        ReturnMusic();
        Show();
    }

    // Another voice brings it back itself.
    static void ReturnMusic()
    {
        if (!AudioSystem.IsSpeaking) AudioSystem.ResumeBgMusic();
    }

    void MoveTo(float inSeconds)
    {
        audioSource.Position = inSeconds;
        if (audioSource.Position >= Length) PauseAudio();
        Show();
    }

    static float Volume => PermanentController.GetSystem<AudioSystem>()?.VoiceVolume ?? 1;

    IEnumerator Follow()
    {
        while (IsPlaying)
        {
            if (AudioSystem.IsSpeaking) PauseAudio();
            audioSource.Volume = Volume;
            Show();
            yield return null;
        }
    }

    void Show()
    {
        slider.SetSilently(Position);
        playButton.Dress().SetGlyph(IsPlaying ? "pause" : "play");
        if (shownSecond != (int)Position)
        {
            shownSecond = (int)Position;
            currentSecText.Value = FormatTime(Position);
        }
        OnChanged?.Invoke();
    }

    public static string FormatTime(float inSeconds) => string.Create(CultureInfo.InvariantCulture, $"{(int)inSeconds / 60}:{(int)inSeconds % 60:00}");

    // A question that isn't seen any more is silent.
    protected override void OnDisabled() => PauseAudio();

    public override void ReleaseReferences() => OnChanged = null;
}
