using System.Collections;

namespace Norvel.Presentation;

// Plays voice clips, alone or one after the other.
partial class AudioSystem
{
    public static bool IsSpeaking => Instance?.voice?.IsPlaying == true;

    /// <summary>
    /// Plays one voice clip. If a button is given, it pulses meanwhile, and the music
    /// continues at the end. Without a button, the caller must resume the music.
    /// </summary>
    public static void PlayAudio(SoundClip? inClip, AudioAnimation? inAnimation, bool inLoop) => Instance?.PlayVoice(inClip, inAnimation, inLoop);

    void PlayVoice(SoundClip? inClip, AudioAnimation? inAnimation, bool inLoop)
    {
        audioClips.Clear();
        if (!inClip.IsAlive() || inClip.Length <= 0)
        {
            EndVoice();
            Host.Log.Warning("Invalid audio clip or audio length is 0.");
            return;
        }
        StopWatching();
        music.PauseMusic();
        isPlaylist = false;
        Speak(inClip, inLoop, inAnimation);
        if (inAnimation != null) watcher = StartRoutine(WaitForAudioClipEnd());
    }

    void Speak(SoundClip inClip, bool inLoop, AudioAnimation? inAnimation)
    {
        voice.Stop();
        currentAnimation.OrNull()?.StopAnimationAudioButton();
        voice.Clip = inClip;
        voice.Volume = VoiceVolume;
        voice.Loop = inLoop;
        voice.Play();
        currentAnimation = inAnimation;
        inAnimation.OrNull()?.PlayAnimateAudioButton();
    }

    IEnumerator WaitForAudioClipEnd()
    {
        yield return Wait.Until(() => !voice.IsPlaying);
        watcher = null;
        Finish();
    }

    /// <summary>Plays the collected clips in their order. The buttons that were collected with them pulse in turn.</summary>
    public static void PlayListAudioClips(bool inLoop) => Instance?.PlayList(Instance.audioClips, inLoop);
    public static void PlayListSequentially(IEnumerable<SoundClip?> inClips, bool inLoop) => Instance?.PlayList(inClips, inLoop);

    void PlayList(IEnumerable<SoundClip?> inClips, bool inLoop)
    {
        StopWatching();
        music.PauseMusic();
        isPlaylist = true;
        watcher = StartRoutine(PlayAudioClipsSequentially([.. inClips], inLoop));
        if (!watcher.IsRunning) watcher = null;
    }

    IEnumerator PlayAudioClipsSequentially(SoundClip?[] inClips, bool inLoop)
    {
        for (var i = 0; i < inClips.Length; i++)
        {
            if (!inClips[i].IsAlive())
            {
                Host.Log.Warning("One of the audio clips is null and will be skipped.");
                continue;
            }
            if (i >= audioAnimationsBlocks.Count) Host.Log.Warning("Index out of range for audioAnimationsBlocks.");
            var button = audioAnimationsBlocks.ElementAtOrDefault(i);
            Speak(inClips[i]!, inLoop, button);
            yield return Wait.Seconds(inClips[i]!.Length);
        }
        watcher = null;
        Finish();
    }

    /// <summary>Stops the button's animation and continues the music.</summary>
    void Finish()
    {
        currentAnimation.OrNull()?.StopAnimationAudioButton();
        currentAnimation = null;
        // A list of clips may be played again, so its buttons stay.
        if (!isPlaylist) audioAnimationsBlocks.Clear();
        music.ResumeMusic();
    }

    // Stops the routine that waits for the end of a voice. Otherwise it would take the gap between two clips of a later list for that end.
    void StopWatching()
    {
        watcher?.Stop();
        watcher = null;
    }

    void EndVoice()
    {
        voice?.Stop();
        if (watcher == null) return;
        StopWatching();
        Finish();
    }

    public static void StopAudio() => Instance?.EndVoice();

    /// <summary>Stops the voice that this button has started, but no other one.</summary>
    public static void StopAudio(AudioAnimation inAnimation)
    {
        if (Instance is { } system && system.currentAnimation == inAnimation) system.EndVoice();
    }

    public static void StopPlaylist()
    {
        if (Instance is not { } system) return;
        system.audioClips.Clear();
        system.EndVoice();
    }

    public static void StopAllAudio()
    {
        if (Instance is not { } system) return;
        system.EndVoice();
        system.ClearLists();
    }

    public static void StopCurrentAudioAnimation() => Instance?.currentAnimation.OrNull()?.StopAnimationAudioButton();

    /// <summary>Adds a clip to the list that <see cref="PlayListAudioClips"/> plays.</summary>
    public static void AddAudios(SoundClip? inClip) => Instance?.audioClips.Add(inClip);
    public static void AddAudioAnimationsBlocks(AudioAnimation? inAnimation) => Instance?.audioAnimationsBlocks.Add(inAnimation);
    public static void ClearAudioClip() => Instance?.ClearLists();
    public static void ClearAudioClipsList() => Instance?.ClearLists();

    void ClearLists()
    {
        audioClips.Clear();
        audioAnimationsBlocks.Clear();
    }
}
