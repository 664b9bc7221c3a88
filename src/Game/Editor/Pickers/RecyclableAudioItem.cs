using Norvel.App;
using Norvel.Exercises;
using Norvel.Presentation;
using Norvel.Ui;
using Norvel.Ui.Staff;

namespace Norvel.Editor.Pickers;

/// <summary>A voice clip in the picker: its name, the spoken text, and a button to play it.</summary>
public sealed class RecyclableAudioItem : Component
{
    internal const float Height = 119;
    const float Side = 76, Start = 120, End = 100;
    const string noneTextAudio = "لايحتوي علي نص";

    Box elementBackground = null!;
    Text audioTitle = null!, audioDescription = null!, mark = null!;
    Button innerBtn = null!, playAudioBtn = null!;

    public AudioModel AudioModel { get; private set; } = null!;

    internal static RecyclableAudioItem Build(Builder inInside, Action<AudioModel> inSelect, Action<AudioModel> inShow)
    {
        var button = inInside.Button("Clip", Look.Paper, StaffLook.Corner);
        var item = button.Object.Add(new RecyclableAudioItem { innerBtn = button, elementBackground = button.Get<Box>()! });
        var inside = button.Inside();
        item.playAudioBtn = inside.Voice("Hear", Side).At(Anchor.Left, 16);
        item.audioTitle = inside.Text("Title", "", 28, 700, Look.Ink);
        item.audioDescription = inside.Text("Words", "", 24, 500, Look.InkSoft);
        item.audioTitle.Overflow = item.audioDescription.Overflow = TextOverflow.Ellipsis;
        item.mark = inside.Text("Mark", "", StaffLook.CaptionSize, 700, Look.InkSoft, TextAnchor.MiddleRight).At(Anchor.Right, -End).Size(0, 40);
        inside.StaffTool("Details", "info").At(Anchor.Right, -20).OnClick += () => inShow(item.AudioModel);
        button.OnClick += () => inSelect(item.AudioModel);
        item.playAudioBtn.OnClick += item.Hear;
        return item;
    }

    void Hear()
    {
        SceneBehaviour.Need<SelectAudioDialogView>().StopPreview();
        if (AudioModel.audioClip.IsAlive()) AudioSystem.PlayAudio(AudioModel.audioClip, playAudioBtn.Get<AudioAnimation>(), false);
    }

    internal void BindData(AudioModel inClip, EntryLook inLook, bool inIsSilent)
    {
        // The list reuses this entry for another clip, so the animation of the former one must stop.
        if (AudioModel != inClip) playAudioBtn.Get<AudioAnimation>()!.StopAnimationAudioButton();
        AudioModel = inClip;
        var isInUse = inLook == EntryLook.InUse;
        // A search finds all languages, and some words are written alike in two of them, such as "table".
        mark.Value = isInUse ? "In use now" : inIsSilent ? "No sound" : inClip.category?.name ?? "";
        var end = End + (mark.Value.Length > 0 ? mark.PreferredWidth + 20 : 0);
        mark.Width(mark.PreferredWidth + 2);
        // Most clips are named after the beginning of their text. It is then shown only once.
        var isNamedAfterText = inClip.name.Length > 0 && inClip.text.StartsWith(inClip.name, StringComparison.Ordinal);
        Write(audioTitle, isNamedAfterText ? inClip.text : inClip.name, isNamedAfterText ? 38 : 18, 44, end);
        Write(audioDescription, inClip.text, 62, 38, end);
        audioDescription.Object.Active = !isNamedAfterText;
        audioTitle.Color = isInUse || inClip.name.Length == 0 ? Look.InkSoft : Look.Ink;
        elementBackground.Show(SceneBehaviour.Need<EditorColorSystem>().Map[EditorColorGroups.AudioItem], inLook);
        innerBtn.Interactable = !isInUse;
        playAudioBtn.Interactable = !inIsSilent;
        playAudioBtn.Object.Find("Face")!.Get<Box>()!.Color = inIsSilent ? StaffLook.Page : inLook == EntryLook.Chosen ? Look.Paper : Look.LagoonPale;
        playAudioBtn.Object.Find("Glyph")!.Get<Image>()!.Picture = Host.Pictures.Glyph("sound", inIsSilent ? StaffLook.Off : Look.Lagoon);
    }

    /// <summary>Writes a line of the entry, and aligns it for the direction of its text.</summary>
    static void Write(Text inLine, string inText, float inTop, float inHeight, float inEnd)
    {
        inLine.Value = inText.Length > 0 ? inText : noneTextAudio;
        inLine.Anchor = new Reading(inLine.Layout.RightToLeft).Start;
        inLine.Edge(Anchor.Top, inHeight, Start, inEnd, inTop);
    }
}
