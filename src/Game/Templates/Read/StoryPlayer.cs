using System.Collections;
using System.Globalization;
using Norvel.App;
using Norvel.Presentation;
using Norvel.Ui;

namespace Norvel.Templates;

/// <summary>Plays the narration of a story. Everything that follows the narration uses its <see cref="Position"/> as the only clock.</summary>
public sealed partial class StoryPlayer : SceneBehaviour
{
    /// <summary>The part of a narration that pupils must hear, and how many seconds the skip buttons move.</summary>
    const float Enough = 0.7f, Skip = 10;

    SoundSource audioSource = null!;
    Routine? following;
    bool wasHeard;
    int shownSecond = -1;

    public Slider slider = null!;
    public Text audioLengthText = null!, currentSecText = null!;
    public Button playButton = null!, resetButton = null!, forwardButton = null!, backwardButton = null!;

    /// <summary>Raised when the narration starts or stops, and when its position changes.</summary>
    public event Action? OnChanged;

    public bool HasAudio => audioSource.Clip.IsAlive();
    public bool IsPlaying => audioSource.IsPlaying;
    public float Position => audioSource.Position;
    float Length => audioSource.Clip?.Length ?? 0;

    /// <summary>
    /// True from the moment when the pupil has heard enough, even if the narration starts again. Also true for stories without a narration.
    /// </summary>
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

    /// <summary>Loads the narration of another story, at its start.</summary>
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
        // Several buttons call this method, so a double click is recognised here and not by each button.
        if (!Host.Input.Turns(this)) return;
        if (IsPlaying) PauseAudio();
        else ResumeAudio();
    }

    public void ResumeAudio()
    {
        if (!HasAudio) return;
        // Only one voice plays at a time, and no music with it.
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

    /// <summary>Stops the narration and returns to its start.</summary>
    public void ResetAudio()
    {
        // Reading this property stores whether the pupil has heard enough until now.
        _ = HasListenedToAudio;
        audioSource.Stop();
        ReturnMusic();
        Show();
    }

    // If another voice is playing, the music resumes when that voice ends.
    static void ReturnMusic()
    {
        if (!AudioSystem.IsSpeaking) AudioSystem.ResumeBgMusic();
    }

    void MoveTo(float inSeconds)
    {
        // Reading this property stores whether the pupil has heard enough until now. The new position may be an earlier one.
        _ = HasListenedToAudio;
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

    // The narration pauses when its question is hidden.
    protected override void OnDisabled() => PauseAudio();

    public override void ReleaseReferences() => OnChanged = null;
}
