using System.Text.Json;
using Norvel.App;
using Norvel.Server;

namespace Norvel.Editor.Tree;

/// <summary>Makes new levels, subjects and chapters known to the back-end and adds its answers to the tree.</summary>
public sealed class CreateDataSystem : AppSystem
{
    static EditorModels Models => Application.GetEditorModel()!;

    /// <param name="inDone">Whether the back-end has it.</param>
    public void CreateLevel(string inName, int inIndex, Action<bool> inDone)
    {
        var form = new Form { { "name", inName }, { "index", inIndex } };
        Create<LevelModel>(ApiList.Level(), form, "//. Create Level Success", level =>
        {
            Models.levels.Add(level);
            Models.selectedLevel = level;
        }, inDone);
    }

    public void CreateSubject(string inTitle, int inIndex, string inLanguage, IEnumerable<int> inLevels, Action<bool> inDone)
    {
        var level = Models.selectedLevel!;
        var form = new Form { { "name", inTitle }, { "levels[]", string.Join(',', inLevels) }, { "index", inIndex }, { "language", inLanguage } };
        Create<SubjectModel>(ApiList.Subject(), form, "//. Create  Subject Success", subject =>
        {
            level.subjects.Add(subject);
            Models.selectedSubject = subject;
        }, inDone);
    }

    public void CreateChapter(string inTitle, int inIndex, int inChapterType, Action<bool> inDone)
    {
        var (level, subject) = (Models.selectedLevel!, Models.selectedSubject!);
        var form = new Form { { "name", inTitle }, { "index", inIndex }, { "levelId", level.id }, { "subjectId", subject.id }, { "chapterTypeId", inChapterType } };
        Create<ChapterModel>(ApiList.Chapter(), form, "//. Create Chapter Success", chapter =>
        {
            subject.Chapters.Add(chapter);
            subject.ChapterTypes.Find(type => type.id == inChapterType)?.chapters.Add(chapter);
            Models.selectedChapter = chapter;
        }, inDone);
    }

    void Create<T>(string inAddress, Form inForm, string inSuccess, Action<T> inTake, Action<bool> inDone) where T : AppModel
    {
        void Fail(string inError)
        {
            Host.Log.Error("//. Error Occured " + inError);
            inDone(false);
        }
        var request = DataBaseManager.CreatePostRequest(inAddress);
        request.form = inForm;
        DataBaseManager.LogRequestBody(request);
        DataBaseManager.SendRequestGeneric<T>(request, reply =>
        {
            T? record;
            try { record = reply.Record; }
            catch (JsonException error)
            {
                Fail(error.Message);
                return;
            }
            if (record == null || record.GetId() <= 0)
            {
                Fail("The answer holds no record");
                return;
            }
            Host.Log.Info(inSuccess);
            inTake(record);
            inDone(true);
        }, (error, _) => Fail(error));
    }

    public override void ReleaseReferences() { }
}
