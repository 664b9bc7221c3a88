using Norvel.Editor.Chapter;
using Norvel.Editor.Tree;
using Norvel.Exercises;
using Norvel.Server;

namespace Norvel.Editor.Arrange;

/// <summary>Lists the chapters and exercises of the whole content tree, and moves and copies exercises and questions to them.</summary>
public sealed class ArrangeSystem : TreeDataSystem
{
    static string SubjectsOf(int inLevel) => $"{ApiList.LevelV2()}/{inLevel}/{ApiList.Subject(false)}";

    void LoadList<T>(string inAddress, Func<List<T>, IEnumerable<(int, string)>> inLabel, Action<List<(int, string)>?> inDone) =>
        Send<List<T>>(DataBaseManager.CreateGetRequest(inAddress), found => inDone(found == null ? null : [.. inLabel(found)]));

    /// <param name="inDone">Called with ids and names, or with null if the request failed.</param>
    public void LoadSubjects(int inLevel, Action<List<(int, string)>?> inDone) =>
        LoadList<SubjectModel>(SubjectsOf(inLevel), static found => found.Select(subject => (subject.id, EditDataSystem.NameOf(subject, found))), inDone);

    public void LoadChapterTypes(int inLevel, int inSubject, Action<List<(int, string)>?> inDone) =>
        LoadList<ChapterTypeModel>(ApiList.GetChapterType(inLevel, inSubject), static found => found.OrderBy(static type => type.index).Select(static type => (type.id, type.name)), inDone);

    public void LoadChapters(int inLevel, int inSubject, int inType, Action<List<(int, string)>?> inDone) =>
        LoadList<ChapterModel>(ApiList.GetChapterChapterTypes(inLevel, inSubject, inType),
            static found => found.OrderBy(static chapter => chapter.index).Select(static chapter => (chapter.id, chapter.title)), inDone);

    /// <summary>Loads the exercises of any chapter, with the names that they have in its own list.</summary>
    public void LoadExercises(int inLevel, int inSubject, int inChapter, Action<List<(int, string)>?> inDone) =>
        Send<ChapterModel>(DataBaseManager.CreateGetRequest($"{SubjectsOf(inLevel)}/{inSubject}/{ApiList.Chapter(false)}/{inChapter}"), chapter =>
        {
            // Loading the chapter has marked it as being edited by this author.
            if (inChapter != Models.selectedChapter?.id) Records.Unlock(inChapter);
            if (chapter == null)
            {
                inDone(null);
                return;
            }
            var exercises = chapter.Exercises.OrderBy(static exercise => exercise.index).ToList();
            Need<TemplatesSystem>().Number(exercises);
            inDone([.. exercises.Select(static exercise => (exercise.id, GroupQuestionButton.TargetNameOf(exercise)))]);
        });

    /// <param name="inDone">Called with the error, or with null if there was none.</param>
    public void MoveExercise(ExerciseModel inExercise, int inChapter, Action<string?> inDone) => Move(inExercise, "chapterId", inChapter, () => inExercise.chapterId = inChapter, inDone);
    public void MoveQuestion(QuestionModel inQuestion, int inExercise, Action<string?> inDone) => Move(inQuestion, "exerciseId", inExercise, () => inQuestion.exerciseId = inExercise, inDone);

    /// <summary>Moves a question to another exercise, or an exercise to another chapter. The back-end puts it last there.</summary>
    static void Move(AppModel inRecord, string inKey, int inTo, Action inTake, Action<string?> inDone) => Records.Change(inRecord, () => new() { { inKey, inTo } }, _ =>
    {
        inTake();
        inRecord.MarkStored(new() { { inKey, inTo } });
        inDone(null);
    }, inDone).seesTo = static error => DataBaseManager.IsGone(error) || DataBaseManager.IsTaken(error);

    public void CopyExercise(ExerciseModel inExercise, int inChapter, Action<string?> inDone) =>
        Copy(ApiList.CloneExercise(inExercise.id, inChapter), Json.Read<ExerciseModel>, static copy => GetSystem<MenuSystem>()?.TakeCopy(copy), inDone);
    public void CopyQuestion(QuestionModel inQuestion, int inExercise, Action<string?> inDone) =>
        Copy(ApiList.CloneQuestion(inQuestion.id, inExercise), Json.Read<QuestionModel>, static copy => GetSystem<MenuSystem>()?.TakeCopy(copy), inDone);

    static void Copy<T>(string inAddress, Func<string, T> inRead, Action<T> inMade, Action<string?> inDone) where T : AppModel
    {
        var request = Records.CreationRequest(inAddress, []);
        request.seesTo = DataBaseManager.IsGone;
        DataBaseManager.SendRequest(request, inRead, copy =>
        {
            inMade(copy);
            inDone(null);
        }, inDone);
    }
}
