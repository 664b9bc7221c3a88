using Norvel.Server;

namespace Norvel.Editor.Tree;

/// <summary>Creates levels, subjects and chapters at the back-end, and adds them to the tree.</summary>
public sealed class CreateDataSystem : TreeDataSystem
{
    /// <param name="inDone">Called with the new record, or with null if the request failed.</param>
    public void CreateLevel(string inName, int inIndex, Action<LevelModel?> inDone)
    {
        var form = new Form { { "name", inName }, { "index", inIndex } };
        Create<LevelModel>(ApiList.Level(), form, "//. Create Level Success", Models.levels.Add, level => LoadLevels(level != null, () => inDone(level)));
    }

    public void CreateSubject(string inTitle, int inIndex, string inLanguage, IEnumerable<int> inLevels, Action<SubjectModel?> inDone)
    {
        var level = Models.selectedLevel!;
        var form = new Form { { "name", inTitle }, { "levels[]", string.Join(',', inLevels) }, { "index", inIndex }, { "language", inLanguage } };
        Create<SubjectModel>(ApiList.Subject(), form, "//. Create  Subject Success", level.subjects.Add, inDone);
    }

    /// <summary>Loads the chapters of this type in the chosen subject. The result is null if the request failed.</summary>
    public void LoadChapters(int inChapterType, Action<List<ChapterModel>?> inDone) =>
        Send(DataBaseManager.CreateGetRequest(ApiList.GetChapterChapterTypes(Models.selectedLevel!.id, Models.selectedSubject!.id, inChapterType)), inDone);

    public void CreateChapter(string inTitle, int inIndex, int inChapterType, Action<ChapterModel?> inDone)
    {
        var (level, subject) = (Models.selectedLevel!, Models.selectedSubject!);
        var form = new Form { { "name", inTitle }, { "index", inIndex }, { "levelId", level.id }, { "subjectId", subject.id }, { "chapterTypeId", inChapterType } };
        Create<ChapterModel>(ApiList.Chapter(), form, "//. Create Chapter Success", chapter =>
        {
            subject.Chapters.Add(chapter);
            subject.ChapterTypes.Find(type => type.id == inChapterType)?.chapters.Add(chapter);
        }, inDone);
    }

    void Create<T>(string inAddress, Form inForm, string inSuccess, Action<T> inTake, Action<T?> inDone) where T : AppModel =>
        Store(Records.CreationRequest(inAddress, inForm), inSuccess, inTake, inDone);
}
