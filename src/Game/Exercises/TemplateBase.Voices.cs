using Norvel.App;
using Norvel.Presentation;
using Norvel.Ui;

namespace Norvel.Exercises;

// Plays the voices of the question and its pieces, single ones or all one after the other.
partial class TemplateBase
{
    protected readonly List<(SoundClip? clip, AudioAnimation? button)> audioClips = [];

    /// <summary>The animation of the exercise's own voice button; null if there is none.</summary>
    public AudioAnimation? audioAnimations;

    /// <summary>Adds a clip to those that are played one after the other, and the button that pulses meanwhile, if there is one.</summary>
    protected void AddVoice(int inAudioId, AudioAnimation? inButton = null)
    {
        if (inAudioId > 0) audioClips.Add((Application.GetAudioClip(inAudioId), inButton));
    }

    /// <summary>Shows the button only if there is a voice, and adds that voice to those that are played one after the other.</summary>
    protected void BindVoice(Button inButton, int inAudioId)
    {
        inButton.ClearClicks();
        inButton.Object.Active = inAudioId > 0;
        inButton.TurnVoice(Reading.Chapter);
        if (inAudioId <= 0) return;
        var pulse = inButton.Get<AudioAnimation>();
        inButton.OnClick += () => PlayAudio(inAudioId, pulse);
        AddVoice(inAudioId, pulse);
    }

    /// <summary>False for exercise kinds that stay silent until the pupil presses something, even if the question is to be read aloud.</summary>
    protected virtual bool SpeaksByItself => true;

    /// <summary>Reads the question aloud for children who can't read yet: first the lines of the header, then the pieces.</summary>
    public void ReadAloud()
    {
        if (!Question.isAutoPlay || !SpeaksByItself) return;
        // Empties and refills the list, because other sounds may have changed it since the question appeared.
        AudioSystem.ClearAudioClipsList();
        Object.GetUpwards<QuestionCard>()?.questionHeader.AddVoices();
        PlayAudioClips();
    }

    public virtual void PlayAudioClips()
    {
        foreach (var (clip, button) in audioClips)
        {
            AudioSystem.AddAudios(clip);
            AudioSystem.AddAudioAnimationsBlocks(button);
        }
        AudioSystem.PlayListAudioClips(false);
        if (audioAnimations != null) AudioSystem.AddAudioAnimationsBlocks(audioAnimations);
    }

    public virtual void StopAllAudioClips() => AudioSystem.StopAllAudio();
    /// <summary>Stops the exercise's own audio player, if it has one.</summary>
    public virtual void StopAudioSource() { }
    public virtual void PlayAudio(int inAudioId) => PlayAudio(inAudioId, audioAnimations);

    public virtual void PlayAudio(int inAudioId, AudioAnimation? audioAnimation)
    {
        AudioSystem.ClearAudioClip();
        AudioSystem.PlayAudio(Application.GetAudioClip(inAudioId), audioAnimation, false);
        if (audioAnimations != null && audioAnimation != null) AudioSystem.AddAudioAnimationsBlocks(audioAnimation);
    }

    public virtual void ClearAudioList()
    {
        AudioSystem.ClearAudioClipsList();
        audioClips.Clear();
    }
}
