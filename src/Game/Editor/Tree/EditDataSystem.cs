using Norvel.Presentation;
using Norvel.Server;

namespace Norvel.Editor.Tree;

/// <summary>All existing subjects, and those of one level.</summary>
public sealed record LevelSubjects(List<SubjectModel> All, List<SubjectModel> Own);

/// <summary>
/// Changes levels, subjects and chapters at the back-end, and then in the tree. Only values
/// that the author has changed are sent, because a colleague may have changed the others.
/// </summary>
public sealed class EditDataSystem : TreeDataSystem
{
    /// <param name="inDone">Called with null if one of the two lists could not be loaded.</param>
    public void LoadAllSubjects(int inLevel, Action<LevelSubjects?> inDone) => LoadSubjects(inLevel, own =>
    {
        if (own == null) inDone(null);
        else Send<List<SubjectModel>>(DataBaseManager.CreateGetRequest(ApiList.Subject()), all => inDone(all == null ? null : new(all, own)));
    });

    public void LoadSubjects(int inLevel, Action<List<SubjectModel>?> inDone) =>
        Send(DataBaseManager.CreateGetRequest($"{ApiList.LevelV2()}/{inLevel}/{ApiList.Subject(false)}"), inDone);

    /// <summary>Loads all levels with the subjects that they have now. The author doesn't wait for them.</summary>
    public void LoadAllLevels(Action<List<LevelModel>?> inDone)
    {
        var request = DataBaseManager.CreateGetRequest(ApiList.Level());
        (request.sort, request.isNowOrNever) = (RequestSort.Silent, true);
        Send(request, inDone);
    }

    /// <param name="inOldIndex">The place that the form showed when it was opened, counted from 1.</param>
    /// <param name="inSubjects">All subjects that the level is to have.</param>
    /// <param name="inKnown">
    /// The subjects that the level had when the author opened the form. Those that a colleague has added or removed since aren't changed.
    /// </param>
    /// <param name="inDone">Called with true if the back-end has stored the change.</param>
    public void EditLevel(LevelModel inLevel, string inName, int inIndex, int inOldIndex, IReadOnlyCollection<int> inSubjects, IReadOnlyCollection<int> inKnown, Action<bool> inDone)
    {
        var form = new Form { { "name", inName }, { "index", inIndex } }.ChangedFrom(new() { { "name", inLevel.name }, { "index", inOldIndex } });
        form.AddList("subjects", inSubjects);
        form.Add("seen[subjects]", string.Join(',', inKnown));
        Edit<LevelModel>(ApiList.EditLevel(inLevel.id), form, "//. Edit Level Success", level =>
        {
            var at = Models.levels.FindIndex(old => old.id == inLevel.id);
            if (at >= 0) Models.levels[at] = level;
        }, isDone => LoadLevels(isDone, () => inDone(isDone)));
    }

    /// <summary>Returns the back-end's code for the language of a subject.</summary>
    public static string LanguageOf(SubjectModel inSubject) => inSubject.Language.GetCode();

    /// <summary>Returns the name of the subject, with its language if another subject in the list has the same name.</summary>
    public static string NameOf(SubjectModel inSubject, List<SubjectModel> inList) => inList.Exists(other => other.id != inSubject.id && other.title == inSubject.title)
        ? $"{inSubject.title} – {Need<MLSystem>().AvailableLanguages.First(language => language.language == inSubject.language).label}" : inSubject.title;

    public void EditSubject(SubjectModel inSubject, string inTitle, int inIndex, int inOldIndex, string inLanguage, Action<bool> inDone)
    {
        var form = new Form { { "name", inTitle }, { "index", inIndex }, { "language", inLanguage } }
            .ChangedFrom(new() { { "name", inSubject.title }, { "index", inOldIndex }, { "language", LanguageOf(inSubject) } });
        // The place of a subject counts in the open level.
        form.Add("levelId", Models.selectedLevel!.id);
        Edit<SubjectModel>(ApiList.EditSubject(inSubject.id), form, "//. Edit Subject Success", subject =>
        {
            // Several levels may have the same subject.
            foreach (var known in Models.levels.SelectMany(static level => level.subjects).Where(known => known.id == subject.id))
                (known.index, known.description, known.title, known.language) = (subject.index, subject.description, subject.title, subject.language);
        }, inDone);
    }

    public void EditChapter(ChapterModel inChapter, string inTitle, int inIndex, int inOldIndex, int inLevel, int inSubject, int inChapterType, Action<bool> inDone)
    {
        var (level, subject, type) = (Models.selectedLevel!.id, Models.selectedSubject!.id, Models.selectedChapterType!.id);
        var form = new Form { { "name", inTitle }, { "index", inIndex }, { "levelId", inLevel }, { "subjectId", inSubject }, { "chapterTypeId", inChapterType } }
            .ChangedFrom(new() { { "name", inChapter.title }, { "index", inOldIndex }, { "levelId", level }, { "subjectId", subject }, { "chapterTypeId", type } });
        Edit<ChapterModel>(ApiList.EditChapter(inChapter.id), form, "//. Edit Chapter Success", static _ => { }, inDone);
    }

    void Edit<T>(string inAddress, Form inForm, string inSuccess, Action<T> inTake, Action<bool> inDone) where T : AppModel =>
        Store(Records.Once(DataBaseManager.CreatePutRequest(inAddress), inForm), inSuccess, inTake, record => inDone(record != null));
}
