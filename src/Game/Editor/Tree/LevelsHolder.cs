namespace Norvel.Editor.Tree;

public sealed class LevelsHolder : TreeColumn<LevelModel>
{
    /// <summary>Levels have no pictures of their own: they take those of the school years, in order.</summary>
    static readonly string[] pictures = ["seedling", "herb", "tulip", "sunflower", "deciduous-tree", "evergreen-tree"];

    public SubjectHolder subjectsHolder = null!;
    public event Action<LevelModel>? OnSelectLevel;

    protected override string EmptyHint => "";
    protected override string LabelOf(LevelModel inRecord) => inRecord.name;
    protected override Picture? PictureOf(LevelModel inRecord, int inPlace) => Host.Pictures.Get(pictures[inPlace % pictures.Length]);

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
