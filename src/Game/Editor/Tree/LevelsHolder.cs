/*
 * Shows the levels; opening one stores it in Models, raises the event and has the subjects column
 * load.
 */
using Norvel.Ui;

namespace Norvel.Editor.Tree;

public sealed class LevelsHolder : TreeColumn<LevelModel>
{
    public SubjectHolder subjectsHolder = null!;
    public event Action<LevelModel>? OnSelectLevel;

    protected override string EmptyHint => "";
    protected override string LabelOf(LevelModel inRecord) => inRecord.name;
    /// <summary>
    /// The pictures repeat when there are more levels than pictures: with 6 of them, place 7 gets
    /// the one at index 1.
    /// </summary>
    protected override Picture? PictureOf(LevelModel inRecord, int inPlace) => Host.Pictures.Get(Look.Years[inPlace % Look.Years.Count]);

    protected override void Open(LevelModel inRecord, MainButton inEntry)
    {
        Models.selectedLevel = inRecord;
        OnSelectLevel?.Invoke(inRecord);
        subjectsHolder.Load(done => Loader.LoadSubjects(inRecord, done), Loader.UpdateSubjectsButtonStatus);
    }

    public override void ReleaseReferences()
    {
        base.ReleaseReferences();
        OnSelectLevel = null;
    }
}
