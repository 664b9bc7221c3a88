/*
 * Shows the subjects of the selected level and, when one is opened, loads its chapter types into
 * the next column.
 */
namespace Norvel.Editor.Tree;

public sealed class SubjectHolder : TreeColumn<SubjectModel>
{
    public ChapterTypeHolder chaptersTypeHolder = null!;
    public event Action<SubjectModel>? OnSelectSubject;

    protected override string EmptyHint => "Choose them with the pencil";
    protected override string LabelOf(SubjectModel inRecord) => EditDataSystem.NameOf(inRecord, Models.selectedLevel!.subjects);
    protected override Picture? PictureOf(SubjectModel inRecord, int inPlace) => Loader.PictureOf(inRecord.iconId);

    protected override void Open(SubjectModel inRecord, MainButton inEntry)
    {
        // Must be set before the event, because the panel's listener shows the selected subject's
        // title.
        Models.selectedSubject = inRecord;
        OnSelectSubject?.Invoke(inRecord);
        // Kept for the callback, so that a retry after a failure still asks for this level.
        var level = Models.selectedLevel!;
        chaptersTypeHolder.Load(done => Loader.LoadChaptersType(level, inRecord, done));
    }

    public override void ReleaseReferences()
    {
        base.ReleaseReferences();
        OnSelectSubject = null;
    }
}
