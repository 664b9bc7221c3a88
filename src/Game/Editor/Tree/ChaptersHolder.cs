/*
 * Shows the chapters, the column that leads to no other: opening one only updates Models and tells
 * the subscribers.
 */
namespace Norvel.Editor.Tree;

public sealed class ChaptersHolder : TreeColumn<ChapterModel>
{
    public event Action<ChapterModel, MainButton>? OnSelectChapter;

    protected override bool LeadsOn => false;
    protected override string EmptyHint => "No chapter yet";
    protected override string LabelOf(ChapterModel inRecord) => inRecord.title;
    protected override Picture? PictureOf(ChapterModel inRecord, int inPlace) => Loader.PictureOf(inRecord.iconId);

    protected override void Open(ChapterModel inRecord, MainButton inEntry)
    {
        // Stored before the event is raised, so that a subscriber already finds the new chapter in
        // Models.
        Models.selectedChapter = inRecord;
        OnSelectChapter?.Invoke(inRecord, inEntry);
    }

    public override void ReleaseReferences()
    {
        base.ReleaseReferences();
        OnSelectChapter = null;
    }
}
