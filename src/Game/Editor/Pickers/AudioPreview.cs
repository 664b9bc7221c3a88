/*
 * Shows one voice clip at a time in a panel with its words, a player and a few facts. Build
 * creates the controls once, and Show fills them for a clip, moves the player beneath the words
 * and starts the sound. From then on OnUpdate reads the sound source to set the play button's
 * glyph and the bar, so PlayOrPause changes only the source. The close button just raises OnClose:
 * hiding the panel and calling Stop are up to the listener.
 */
using System.Globalization;
using Norvel.Presentation;
using Norvel.Ui;
using Norvel.Ui.Staff;

namespace Norvel.Editor.Pickers;

/// <summary>Shows all details of a voice clip, and plays the clip.</summary>
public sealed class AudioPreview : Component
{
    const float Edge = 28, TextTop = 100, MostText = 200, PlayerSide = 76;

    SoundSource audioPreviewSource = null!;
    Text title = null!, audioText = null!, length = null!, audioCategory = null!, idAudio = null!, referenceAudio = null!, indexAudio = null!;
    CanvasGroup player = null!;
    Button play = null!;
    Progress progress = null!;

    /// <summary>The shown clip, if its sound wasn't loaded yet.</summary>
    internal AudioModel? Waiting { get; private set; }

    public event Action? OnClose;

    internal static AudioPreview Build(Builder inInside)
    {
        var preview = inInside.Box("AudioPreview", StaffLook.Page.WithAlpha(150), StaffLook.PanelCorner).Object.Add<AudioPreview>();
        var inside = preview.Inside();
        preview.title = inside.Text("Title", "", 28, 700, Look.Ink).Edge(Anchor.Top, StaffLook.Control, Edge, Edge + 80, 24);
        preview.title.Overflow = TextOverflow.Ellipsis;
        inside.StaffTool("Close details", "close", StaffLook.Quiet with { Face = Look.Paper }).At(Anchor.UpperRight, -Edge, -24).OnClick += () => preview.OnClose?.Invoke();
        preview.audioText = inside.Text("Words", "", new TextStyle(28, 500) { Color = Look.Ink, Wrap = true });
        preview.audioText.Overflow = TextOverflow.Shrink;
        // Holds everything beneath the words, including the facts, so that Show can move it all by
        // placing this one group.
        preview.player = inside.Group("Player");
        var row = preview.player.Inside();
        preview.play = row.StaffTool("Play", "play", StaffLook.Next, PlayerSide).At(Anchor.Left);
        preview.play.Get<Box>()!.Corner = PlayerSide / 2;
        preview.progress = row.Progress("Heard", Look.Lagoon, StaffLook.Line).Edge(Anchor.Center, 12, PlayerSide + 20, 72);
        preview.length = row.Text("Length", "", StaffLook.CaptionSize, 700, Look.Ink, TextAnchor.MiddleRight).At(Anchor.Right).Size(70, 40);
        var facts = preview.player.Inside().Group("Facts").Edge(Anchor.Bottom, 0, inDistance: -24).Inside();
        preview.audioCategory = Facts.Line(facts, "Category", 0, 0);
        preview.idAudio = Facts.Line(facts, "Number", 52, 0);
        preview.referenceAudio = Facts.Line(facts, "File", 104, 0);
        preview.indexAudio = Facts.Line(facts, "Position", 156, 0);
        preview.play.OnToggle += preview.PlayOrPause;
        return preview;
    }

    protected override void OnCreated() => audioPreviewSource = Host.Sounds.CreateSource();

    internal void Show(AudioModel inClip)
    {
        title.Value = inClip.name;
        // The reading direction comes from the text's layout, so the value is set before the
        // anchor, here and for the words below.
        title.Anchor = new Reading(title.Layout.RightToLeft).Start;
        audioText.Value = inClip.text;
        audioText.Anchor = new Reading(audioText.Layout.RightToLeft).Of(TextAnchor.UpperLeft);
        audioText.Edge(Anchor.Top, MostText, Edge, Edge, TextTop);
        // The words are placed first, because their wrapped height depends on the width. A height
        // of 90 puts the player at 100 + 90 + 24 = 214. One of 350 counts as 200, which gives 324,
        // and the words shrink to fit. Empty words still take 40.
        var height = Math.Clamp(audioText.PreferredHeight, 40, MostText);
        player.Edge(Anchor.Top, PlayerSide, Edge, Edge, TextTop + height + 24);
        audioCategory.Value = inClip.category?.name ?? "";
        idAudio.Value = inClip.id.ToString(CultureInfo.InvariantCulture);
        referenceAudio.Value = inClip.reference;
        indexAudio.Value = inClip.index.ToString(CultureInfo.InvariantCulture);
        AudioSystem.StopAllAudio();
        audioPreviewSource.Stop();
        audioPreviewSource.Clip = inClip.audioClip.OrNull();
        // Rounds up to whole seconds: 3.2 seconds show as 0:04, and a missing sound as 0:00.
        length.Value = TimeSpan.FromSeconds(MathF.Ceiling(audioPreviewSource.Clip?.Length ?? 0)).ToString(@"m\:ss", CultureInfo.InvariantCulture);
        play.Interactable = audioPreviewSource.Clip != null;
        // Each call sets this anew, so showing a clip that has its sound clears it.
        Waiting = audioPreviewSource.Clip == null ? inClip : null;
        audioPreviewSource.Play();
    }

    void PlayOrPause()
    {
        if (audioPreviewSource.IsPlaying) audioPreviewSource.Pause();
        else
        {
            AudioSystem.StopAllAudio();
            audioPreviewSource.Play();
        }
    }

    /// <summary>
    /// Leaves the clip in the source, so the play button can start it again.
    /// </summary>
    public void Stop() => audioPreviewSource.Stop();

    protected override void OnUpdate()
    {
        var glyph = audioPreviewSource.IsPlaying ? "pause" : "play";
        // Comparing with the source also brings back "play" when a clip ends by itself. The glyph
        // is set only when it differs.
        if (play.Dress().Glyph != glyph) play.Dress().SetGlyph(glyph);
        // The pattern excludes a missing clip and a length of 0, by which the position would be
        // divided. At 3 of 12 seconds the bar is at 0.25.
        progress.Value = audioPreviewSource.Clip is { Length: > 0 } clip ? audioPreviewSource.Position / clip.Length : 0;
    }

    protected override void OnDestroyed() => audioPreviewSource.Stop();
}
