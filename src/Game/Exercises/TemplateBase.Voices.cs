using Norvel.App;
using Norvel.Presentation;
using Norvel.Ui;

namespace Norvel.Exercises;

// Voice clips: of the question as a whole, and those of its pieces in reading order.
partial class TemplateBase
{
    protected readonly List<(SoundClip? clip, AudioAnimation? button)> audioClips = [];

    /// <summary>The template's own voice button.</summary>
    public AudioAnimation? audioAnimations;

    /// <summary>Adds a clip to those that are heard one after the other, with the button that pulses meanwhile, where there is one.</summary>
    protected void AddVoice(int inAudioId, AudioAnimation? inButton = null)
    {
        if (inAudioId > 0) audioClips.Add((Application.GetAudioClip(inAudioId), inButton));
    }

    /// <summary>The button is there exactly when there is a voice, which is also one of those that are heard in turn.</summary>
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

    /// <summary>Some kinds are silent until something is pressed, whatever their question wants.</summary>
    protected virtual bool SpeaksByItself => true;

    /// <summary>For children who can't read yet: first the lines of the question, then its pieces.</summary>
    public void ReadAloud()
    {
        if (!Question.isAutoPlay || !SpeaksByItself) return;
        // Whatever was heard since the question came has emptied the list.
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
    /// <summary>For templates with a player of their own.</summary>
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
