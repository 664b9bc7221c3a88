/*
 * Lists the chapter types, without pictures or editing; opening one stores it in the shared
 * Models, raises the event and then has the chapters column load.
 */
namespace Norvel.Editor.Tree;

public sealed class ChapterTypeHolder : TreeColumn<ChapterTypeModel>
{
    public ChaptersHolder chaptersHolder = null!;
    public event Action<ChapterTypeModel>? OnSelectChapterType;

    protected override bool HasPictures => false;
    protected override bool CanEdit => false;
    protected override string EmptyHint => "No chapter type";
    protected override string LabelOf(ChapterTypeModel inRecord) => inRecord.name;

    protected override void Open(ChapterTypeModel inRecord, MainButton inEntry)
    {
        Models.selectedChapterType = inRecord;
        OnSelectChapterType?.Invoke(inRecord);
        // The lambda captures the level and subject of this moment, so it asks for the same pair
        // whenever Load runs it.
        var (level, subject) = (Models.selectedLevel!, Models.selectedSubject!);
        chaptersHolder.Load(done => Loader.LoadChapters(level, subject, inRecord, done), Loader.AllowNewChapters);
    }

    public override void ReleaseReferences()
    {
        base.ReleaseReferences();
        OnSelectChapterType = null;
    }
}
