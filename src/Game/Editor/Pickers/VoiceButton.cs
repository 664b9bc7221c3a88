using Norvel.App;
using Norvel.Ui;
using Norvel.Ui.Staff;

namespace Norvel.Editor.Pickers;

/// <summary>Chooses the clip that speaks something, and shows whether there is one.</summary>
public sealed class VoiceButton : Component, IAudioReceiver
{
    Action<bool> show = null!;

    /// <summary>Another clip was chosen, or none: then its number is 0.</summary>
    public event Action<int>? OnChosen;

    public int GetCurrentAudio { get; private set; }
    public bool IsMissing { get; set { field = value; Show(GetCurrentAudio); } }

    /// <summary>A square one in a row of controls.</summary>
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

    /// <param name="inShow">Dresses the button for having a clip or not.</param>
    internal static VoiceButton On(Button inButton, Action<bool> inShow, int inClip = 0)
    {
        var voice = inButton.Object.Add(new VoiceButton { show = inShow });
        inButton.OnClick += () => SceneBehaviour.Need<SelectAudioDialogSystem>().OpenDialog(voice, voice.GetCurrentAudio);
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
