using Norvel.App;
using Norvel.Editor.Chapter;
using Norvel.Editor.Tree;
using Norvel.Server;

namespace Norvel.Editor.Arrange;

/// <summary>Finds places in the content tree, and moves and copies exercises and questions there.</summary>
public sealed class ArrangeSystem : TreeDataSystem
{
    static string SubjectsOf(int inLevel) => $"{ApiList.LevelV2()}/{inLevel}/{ApiList.Subject(false)}";

    void LoadList<T>(string inAddress, Func<List<T>, IEnumerable<(int, string)>> inLabel, Action<List<(int, string)>?> inDone) =>
        Send<List<T>>(DataBaseManager.CreateGetRequest(inAddress), found => inDone(found == null ? null : [.. inLabel(found)]));

    /// <param name="inDone">Gets ids and names, and nothing when it failed.</param>
    public void LoadSubjects(int inLevel, Action<List<(int, string)>?> inDone) =>
        LoadList<SubjectModel>(SubjectsOf(inLevel), static found => found.Select(static subject => (subject.id, subject.title)), inDone);

    public void LoadChapterTypes(int inLevel, int inSubject, Action<List<(int, string)>?> inDone) =>
        LoadList<ChapterTypeModel>(ApiList.GetChapterType(inLevel, inSubject), static found => found.OrderBy(static type => type.index).Select(static type => (type.id, type.name)), inDone);

    public void LoadChapters(int inLevel, int inSubject, int inType, Action<List<(int, string)>?> inDone) =>
        LoadList<ChapterModel>(ApiList.GetChapterChapterTypes(inLevel, inSubject, inType), static found => found.OrderBy(static chapter => chapter.index).Select(static chapter => (chapter.id, chapter.title)), inDone);

    /// <summary>They are called as in the list of their own chapter.</summary>
    public void LoadExercises(int inLevel, int inSubject, int inChapter, Action<List<(int, string)>?> inDone) =>
        Send<ChapterModel>(DataBaseManager.CreateGetRequest($"{SubjectsOf(inLevel)}/{inSubject}/{ApiList.Chapter(false)}/{inChapter}"), chapter =>
        {
            // Looking into it has marked it as being edited.
            if (inChapter != Models.selectedChapter!.id) Records.Unlock(inChapter);
            if (chapter == null)
            {
                inDone(null);
                return;
            }
            var exercises = chapter.Exercises.OrderBy(static exercise => exercise.index).ToList();
            MenuSystem.Number(exercises);
            inDone([.. exercises.Select(static exercise => (exercise.id, GroupQuestionButton.ShortNameOf(exercise)))]);
        });

    /// <summary>The move is a save like others: none that is still under way can take it back.</summary>
    public void MoveExercise(ExerciseModel inExercise, int inChapter, Action<bool> inDone) =>
        Move(inExercise, inExercise.chapterId, inChapter, place => inExercise.chapterId = place, inDone);

    public void MoveQuestion(QuestionModel inQuestion, int inExercise, Action<bool> inDone) =>
        Move(inQuestion, inQuestion.exerciseId, inExercise, place => inQuestion.exerciseId = place, inDone);

    static void Move(AppModel inRecord, int inFrom, int inTo, Action<int> inPut, Action<bool> inDone)
    {
        var isRefused = false;
        inPut(inTo);
        Application.GetSystem<SavingDesk>()!.Save(inRecord, _ =>
        {
            // What is saved after a refusal has its old place again.
            if (!isRefused) inDone(true);
        }, _ =>
        {
            isRefused = true;
            inPut(inFrom);
            inDone(false);
        }, true);
    }

    public void CopyExercise(ExerciseModel inExercise, int inChapter, Action<bool> inDone) => Copy<ExerciseModel>(ApiList.CloneExercise(inExercise.id, inChapter), inDone);
    public void CopyQuestion(QuestionModel inQuestion, int inExercise, Action<bool> inDone) => Copy<QuestionModel>(ApiList.CloneQuestion(inQuestion.id, inExercise), inDone);

    void Copy<T>(string inAddress, Action<bool> inDone) where T : AppModel => Send<T>(DataBaseManager.CreatePostRequest(inAddress), copy => inDone(copy != null));
}
