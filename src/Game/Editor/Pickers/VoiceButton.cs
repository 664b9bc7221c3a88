using Norvel.App;
using Norvel.Ui;
using Norvel.Ui.Staff;

namespace Norvel.Editor.Pickers;

/// <summary>A button that chooses the voice clip for a text, and shows whether the text has one.</summary>
public sealed class VoiceButton : Component, IAudioReceiver
{
    Action<bool> show = null!;

    /// <summary>Raised with the id of the chosen clip, which is 0 for none.</summary>
    public event Action<int>? OnChosen;

    /// <summary>Returns the text that needs the voice.</summary>
    public Func<string> Words { get; set; } = static () => "";
    public int GetCurrentAudio { get; private set; }
    public bool IsMissing { get; set { field = value; Show(GetCurrentAudio); } }

    /// <summary>Builds a square button for a row of controls.</summary>
    public static VoiceButton Build(Builder inInside, string inName, int inClip)
    {
        var button = inInside.StaffTool(inName, "sound");
        VoiceButton voice = null!;
        voice = On(button, hasClip =>
        {
            var isMissing = voice is { IsMissing: true };
            button.Dress().Colours = hasClip ? StaffLook.Outline : isMissing ? StaffLook.Missing : StaffLook.White with { Text = Look.InkSoft };
            button.Get<Box>()!.Dash = isMissing ? 8 : 0;
        }, inClip);
        return voice;
    }

    /// <param name="inShow">Sets the look of the button. It gets true if there is a clip.</param>
    internal static VoiceButton On(Button inButton, Action<bool> inShow, int inClip = 0)
    {
        var voice = inButton.Object.Add(new VoiceButton { show = inShow });
        inButton.OnClick += () => SceneBehaviour.Need<SelectAudioDialogSystem>().OpenDialog(voice, voice.GetCurrentAudio, voice.Words());
        voice.Show(inClip);
        return voice;
    }

    public void Show(int inClip)
    {
        GetCurrentAudio = inClip;
        show(inClip > 0);
    }

    public void SubmitAudio(AudioModel inAudio)
    {
        Show(inAudio.id);
        OnChosen?.Invoke(inAudio.id);
    }
}
