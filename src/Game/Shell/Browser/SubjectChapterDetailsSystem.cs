/*
 * Hands a tapped subject or chapter to the details card, which gets its data before it opens.
 */
using Norvel.App;

namespace Norvel.Shell.Browser;

/// <summary>Opens the card of the subject or chapter that the pupil has tapped.</summary>
public sealed class SubjectChapterDetailsSystem : AppSystem
{
    SubjectChapterDetailsView? detailsPanel;

    /// <summary>
    /// Keeps the view once found, and looks it up again when OrNull yields null.
    /// </summary>
    SubjectChapterDetailsView DetailsPanel => detailsPanel = detailsPanel.OrNull() ?? Need<SubjectChapterDetailsView>();

    public void SetDetails(SubjectButton inSubject)
    {
        // Neither null nor an open card matches, so another tap leaves an open card unchanged.
        if (DetailsPanel is not { IsOpen: false } card) return;
        card.BindData(inSubject);
        card.OpenPanelTransition();
    }

    public void SetDetails(ChapterModel inChapter)
    {
        if (DetailsPanel is not { IsOpen: false } card) return;
        card.BindData(inChapter);
        card.OpenPanelTransition();
    }

    public override void ReleaseReferences() => detailsPanel = null;
}
