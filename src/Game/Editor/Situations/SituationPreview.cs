/*
 * Opens a card that shows one situation in a viewer. Show fills the viewer before the card opens,
 * and ClosePanel stops the sound before it closes.
 */
using Norvel.Play.Situation;
using Norvel.Presentation;
using Norvel.Ui;

namespace Norvel.Editor.Situations;

/// <summary>Shows a situation as pupils will see it, over the open screen.</summary>
public sealed class SituationPreview : CardScreen, IReadsWithChapter
{
    SituationSimpleViewer viewer = null!;

    public static SituationPreview Build(Builder inScene)
    {
        var preview = inScene.CardScreen<SituationPreview>("Situation preview", 11, SituationSimpleViewer.Width, SituationSimpleViewer.Height);
        preview.viewer = SituationSimpleViewer.Build(preview.Card.Inside(), () => preview.ClosePanel());
        return preview;
    }

    public void Show(SituationModel inSituation, Component inOpener)
    {
        // A situation that isn't valid is ignored, so the card stays as it is.
        if (!inSituation.IsValid) return;
        viewer.BindData(inSituation);
        OpenFrom(inOpener);
    }

    /// <summary>
    /// The viewer's own close action comes through here too, so a voice clip doesn't play on after
    /// it.
    /// </summary>
    public override void ClosePanel(Action? callback = null)
    {
        AudioSystem.StopAudio();
        base.ClosePanel(callback);
    }
}
