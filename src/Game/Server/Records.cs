using System.Globalization;
using Norvel.App;

namespace Norvel.Server;

/// <summary>Changes of single records at the back-end: one call saves one, one creates one, one deletes one.</summary>
public static class Records
{
    /// <summary>Saves what was changed in the record. In the authoring tool the <see cref="SavingDesk"/> does so, and looks after what is refused.</summary>
    /// <param name="inStored">Hears the record as the back-end has it now.</param>
    public static void Save(AppModel inRecord, Action<string>? inStored = null, Action<string>? inFailed = null)
    {
        if (Application.GetSystem<SavingDesk>() is { } desk) desk.Save(inRecord, inStored, inFailed);
        else DataBaseManager.SendRequest(SaveRequest(inRecord, () => inRecord.Changes()), inStored, Failure(inRecord, inFailed));
    }

    /// <param name="inMakeForm">Called each time that the request leaves. Nothing says that there is nothing left to send.</param>
    internal static RestRequest SaveRequest(AppModel inRecord, Func<Form?> inMakeForm)
    {
        var request = DataBaseManager.CreatePutRequest(AddressOf(inRecord));
        request.makeForm = inMakeForm;
        return request;
    }

    /// <summary>
    /// Changes these values at the back-end only. With the answer whoever asks takes them over, and lets the record know at the same moment that
    /// they are stored (<see cref="AppModel.KnowStored"/>): a save in between would bring the old ones back. Until then, and when it is refused, the record stays as it is.
    /// </summary>
    /// <param name="inValues">Asked each time that the request leaves: whoever has changed their mind by then is not overruled.</param>
    internal static RestRequest Change(AppModel inRecord, Func<Form> inValues, Action<string> inStored, Action<string> inFailed)
    {
        var request = SaveRequest(inRecord, inValues);
        DataBaseManager.SendRequest(request, inStored, Failure(inRecord, inFailed));
        return request;
    }

    /// <summary>Makes the record known to the back-end.</summary>
    /// <param name="inStored">Gets the one that exists there now, with its id.</param>
    /// <param name="inComesAgain">Whoever finds it missing has it made, without anybody's word. So nobody waits for it.</param>
    /// <param name="inSeesTo">Refusals that the caller speaks of.</param>
    /// <param name="inIsOnly">There is room for one in its place: the one that a colleague has made there meanwhile is meant.</param>
    public static void Create<T>(T inRecord, Action<T>? inStored = null, Action<string>? inFailed = null, bool inComesAgain = false, Predicate<string>? inSeesTo = null, bool inIsOnly = false) where T : AppModel
    {
        var request = CreationRequest(inRecord.GetUri(true), inRecord.ToForm());
        if (inIsOnly) request.form.Add("isOnly", "True");
        (request.comesAgain, request.seesTo) = (inComesAgain, inSeesTo);
        // Authors write on meanwhile.
        Send(request, inRecord, inStored, inFailed, inSkipLock: inComesAgain || inRecord is QuestionModel or QuizFieldModel);
    }

    internal static RestRequest CreationRequest(string inAddress, Form inForm) => Once(DataBaseManager.CreatePostRequest(inAddress), inForm);

    /// <summary>The back-end knows it by a number. So it can go out again when its answer got lost, and is carried out once all the same: a colleague may have gone on from there.</summary>
    internal static RestRequest Once(RestRequest inRequest, Form inForm)
    {
        inRequest.form = inForm;
        inRequest.form.Add("number", Guid.NewGuid().ToString("N"));
        return inRequest;
    }

    /// <summary>Only what is about to go is locked: the answer may take long.</summary>
    internal static void Delete(AppModel inRecord, Action? inDeleted)
    {
        var request = DataBaseManager.CreateDeleteRequest(AddressOf(inRecord));
        var answered = Application.GetSystem<SavingDesk>()?.LetGo(inRecord);
        DataBaseManager.SendRequest(request, answered + (_ => inDeleted?.Invoke()), Failure(inRecord, answered), true);
    }

    /// <summary>Saves a situation. A new one, with the id -1, then belongs to its question.</summary>
    /// <param name="inNumber">The same each time that its author tries to save it: an earlier try may have arrived, and only its answer got lost.</param>
    /// <param name="inSent">What that author has sent before, and may have arrived.</param>
    /// <param name="inStored">Hears the record with its id.</param>
    /// <param name="inFailed">Also sees to it when a colleague has deleted or written it meanwhile: the user hears nothing of that here.</param>
    public static void SaveSituation(SituationModel inSituation, string inNumber, List<SituationModel> inSent, Action<SituationModel>? inStored = null, Action<string>? inFailed = null)
    {
        var (isNew, sent, arrived) = (inSituation.id < 1, inSent.ConvertAll(static sent => sent.ToForm()), new Form());
        // Where the old text was typed back, the back-end may have another one by now.
        foreach (var (key, value) in sent.SelectMany(form => form.ChangedFrom(inSituation.Stored ?? []))) arrived[key] = value;
        var changes = inSituation.Changes(arrived);
        var request = SituationRequest(AddressOf(inSituation), inSituation, isNew ? changes : KeptChange.Of(inSituation, changes, sent).ToForm());
        // Its author keeps a draft until then.
        request.comesAgain = true;
        request.form.Add("number", inNumber);
        request.seesTo = static error => DataBaseManager.IsTaken(error) || DataBaseManager.IsGone(error);
        Send(request, inSituation, inStored, inFailed);
    }

    /// <param name="inDeleted">Hears the empty record that takes its place in the question.</param>
    internal static void DeleteSituation(SituationModel inSituation, Action<SituationModel> inDeleted, Action<string> inFailed) =>
        Send(SituationRequest(ApiList.DeleteSituation(inSituation.id), inSituation, inSituation.ToForm()), inSituation, inDeleted, inFailed);

    /// <summary>Asks what there is of an exercise or a question, just before something in it goes. Until that is known, it counts like the deletion itself.</summary>
    /// <param name="inGoes">What is to be deleted or changed.</param>
    internal static RestRequest Look(AppModel inWhole, AppModel inGoes, Action<string> inFound, Action<string> inFailed)
    {
        var request = SaveRequest(inWhole, static () => []);
        request.seesTo = DataBaseManager.IsGone;
        request.subject = inGoes is SituationModel situation ? SituationOf(situation.questionId) : AddressOf(inGoes);
        DataBaseManager.SendRequest(request, inFound, Failure(inGoes, inFailed), true);
        return request;
    }

    /// <summary>Keeps the mark that this author is working on a chapter. It ends when the back-end hears nothing for some minutes.</summary>
    /// <param name="inArrived">Hears when nothing of it is on its way any more.</param>
    public static void Lock(int inChapter, Action? inArrived = null) => Send(MarkRequest(ApiList.LockChapter(inChapter)), inArrived);

    /// <summary>Takes that mark away.</summary>
    public static void Unlock(int inChapter) => Send(UnlockRequest(inChapter));

    internal static RestRequest UnlockRequest(int inChapter) => MarkRequest(ApiList.UnlockChapter(inChapter));

    static RestRequest MarkRequest(string inAddress)
    {
        var request = DataBaseManager.CreateGetRequest(inAddress);
        request.isHarmlessTwice = true;
        return request;
    }

    /// <summary>Nobody on the screen waits for the answer.</summary>
    static void Send(RestRequest inMark, Action? inArrived = null)
    {
        // Signing out has taken all marks away.
        if (DataBaseManager.GetToken() == null) return;
        inMark.sort = RequestSort.Silent;
        DataBaseManager.SendRequest(inMark, _ => inArrived?.Invoke(), _ => inArrived?.Invoke(), true);
    }

    static RestRequest SituationRequest(string inAddress, SituationModel inSituation, Form inForm)
    {
        var request = DataBaseManager.CreatePostRequest(inAddress);
        request.form = inForm;
        // There is one in each question.
        request.subject = SituationOf(inSituation.questionId);
        return request;
    }

    static void Send<T>(RestRequest inRequest, T inRecord, Action<T>? inStored, Action<string>? inFailed, bool inSkipLock = false) where T : AppModel
    {
        DataBaseManager.LogRequestBody(inRequest);
        DataBaseManager.SendRequest(inRequest, reply =>
        {
            var stored = Json.Read<T>(reply);
            stored.KnowStored(stored.ToForm());
            inStored?.Invoke(stored);
        }, Failure(inRecord, inFailed), inSkipLock);
    }

    static Action<string> Failure(AppModel inRecord, Action<string>? inFailed) => error =>
    {
        GameHost.Current.Log.Error($"{inRecord.GetType().Name} {inRecord.GetId()} was not saved: {error}");
        inFailed?.Invoke(error);
    };

    internal static string SituationOf(int inQuestion) => $"Situation of {inQuestion}";

    internal static string AddressOf(AppModel inRecord) => inRecord switch
    {
        QuizFieldModel field => ApiList.UpdateQuizFiled(field.id),
        QuestionModel question => ApiList.UpdateQuestion(question.id),
        ExerciseModel exercise => ApiList.UpdateExercise(exercise.id),
        ChapterModel chapter => ApiList.EditChapter(chapter.id),
        SubjectModel subject => ApiList.EditSubject(subject.id),
        LevelModel level => ApiList.EditLevel(level.id),
        LabelModel label => ApiList.UpdateLabel(label.id),
        SituationModel situation => ApiList.UpdateSituation(situation.id),
        _ => throw new ArgumentException($"The back-end takes no changes of a {inRecord.GetType().Name}"),
    };
}
