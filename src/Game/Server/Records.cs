using Norvel.App;

namespace Norvel.Server;

/// <summary>Changes of single records at the back-end: one call saves one, one creates one, one deletes one.</summary>
public static class Records
{
    /// <summary>Saves the whole record as it stands. In the authoring tool the <see cref="SavingDesk"/> does so, and looks after what is refused.</summary>
    /// <param name="inStored">Hears the record as the back-end has it now.</param>
    public static void Save(AppModel inRecord, Action<string>? inStored = null, Action<string>? inFailed = null)
    {
        if (Application.GetSystem<SavingDesk>() is { } desk) desk.Save(inRecord, inStored, inFailed);
        else DataBaseManager.SendRequest(SaveRequest(inRecord), inStored, Failure(inRecord, inFailed));
    }

    /// <param name="inLeaves">Sees the form, which is made when the request leaves.</param>
    internal static RestRequest SaveRequest(AppModel inRecord, Action<Form>? inLeaves = null)
    {
        var request = DataBaseManager.CreatePutRequest(AddressOf(inRecord));
        request.isSilent = inLeaves != null;
        request.makeForm = () =>
        {
            var form = inRecord.ToForm();
            inLeaves?.Invoke(form);
            return form;
        };
        return request;
    }

    /// <summary>Makes the record known to the back-end, which answers with its id.</summary>
    public static void Create(AppModel inRecord, Action<string>? inStored = null, Action<string>? inFailed = null, bool inSkipLock = false) =>
        Send(DataBaseManager.CreatePostRequest(inRecord.GetUri(true)), inRecord, inStored, inFailed, inSkipLock);

    public static void Delete(AppModel inRecord, Action? inDeleted = null, Action<string>? inFailed = null) =>
        DataBaseManager.SendRequest(DataBaseManager.CreateDeleteRequest(AddressOf(inRecord)), _ => inDeleted?.Invoke(), Failure(inRecord, inFailed));

    /// <summary>Saves a situation. A new one, with the id -1, then belongs to its question.</summary>
    /// <param name="inStored">Hears the record with its id.</param>
    public static void SaveSituation(SituationModel inSituation, Action<SituationModel>? inStored = null, Action<string>? inFailed = null) =>
        Send(DataBaseManager.CreatePostRequest(ApiList.UpdateSituation(inSituation.id)), inSituation, reply => inStored?.Invoke(Json.Read<SituationModel>(reply)), inFailed, false);

    /// <param name="inDeleted">Hears the empty record that takes its place in the question.</param>
    public static void DeleteSituation(SituationModel inSituation, Action<SituationModel>? inDeleted = null, Action<string>? inFailed = null) =>
        Send(DataBaseManager.CreatePostRequest(ApiList.DeleteSituation(inSituation.id)), inSituation, reply => inDeleted?.Invoke(Json.Read<SituationModel>(reply)), inFailed, false);

    /// <summary>Takes away the mark that this author is working on a chapter. Whoever calls this has nothing to wait for.</summary>
    public static void Unlock(int inChapter)
    {
        var request = DataBaseManager.CreateGetRequest(ApiList.UnlockChapter(inChapter));
        request.isSilent = true;
        DataBaseManager.SendRequest(request, null, null, true);
    }

    static void Send(RestRequest inRequest, AppModel inRecord, Action<string>? inStored, Action<string>? inFailed, bool inSkipLock)
    {
        inRequest.form = inRecord.ToForm();
        DataBaseManager.LogRequestBody(inRequest);
        DataBaseManager.SendRequest(inRequest, inStored, Failure(inRecord, inFailed), inSkipLock);
    }

    static Action<string> Failure(AppModel inRecord, Action<string>? inFailed) => error =>
    {
        GameHost.Current.Log.Error($"{inRecord.GetType().Name} {inRecord.GetId()} was not saved: {error}");
        inFailed?.Invoke(error);
    };

    static string AddressOf(AppModel inRecord) => inRecord switch
    {
        QuizFieldModel field => ApiList.UpdateQuizFiled(field.id),
        QuestionModel question => ApiList.UpdateQuestion(question.id),
        ExerciseModel exercise => ApiList.UpdateExercise(exercise.id),
        ChapterModel chapter => ApiList.EditChapter(chapter.id),
        SubjectModel subject => ApiList.EditSubject(subject.id),
        LevelModel level => ApiList.EditLevel(level.id),
        LabelModel label => ApiList.UpdateLabel(label.id),
        _ => throw new ArgumentException($"The back-end takes no changes of a {inRecord.GetType().Name}"),
    };
}
