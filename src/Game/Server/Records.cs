using Norvel.App;

namespace Norvel.Server;

/// <summary>Saves, creates and deletes single records at the back-end.</summary>
public static class Records
{
    /// <summary>
    /// Saves what was changed in the record. In the authoring tool the <see cref="SavingDesk"/> does so, and retries what was refused.
    /// </summary>
    /// <param name="inStored">Called with the record as the back-end has stored it.</param>
    public static void Save(AppModel inRecord, Action<string>? inStored = null, Action<string>? inFailed = null)
    {
        if (Application.GetSystem<SavingDesk>() is { } desk) desk.Save(inRecord, inStored, inFailed);
        else DataBaseManager.SendRequest(SaveRequest(inRecord, () => inRecord.Changes()), inStored, Failure(inRecord, inFailed));
    }

    /// <param name="inMakeForm">Called each time the request is sent. Returns null when there is nothing left to send.</param>
    internal static RestRequest SaveRequest(AppModel inRecord, Func<Form?> inMakeForm)
    {
        var request = DataBaseManager.CreatePutRequest(AddressOf(inRecord));
        request.makeForm = inMakeForm;
        return request;
    }

    /// <summary>
    /// Changes these values at the back-end only; the record here stays as it is. When the response arrives, the caller must set
    /// the values and call <see cref="AppModel.MarkStored"/> at the same moment: a save in between would restore the old ones.
    /// </summary>
    /// <param name="inValues">Called each time the request is sent, so that it contains the author's latest choice.</param>
    internal static RestRequest Change(AppModel inRecord, Func<Form> inValues, Action<string> inStored, Action<string> inFailed)
    {
        var request = SaveRequest(inRecord, inValues);
        DataBaseManager.SendRequest(request, inStored, Failure(inRecord, inFailed));
        return request;
    }

    /// <summary>Creates the record at the back-end.</summary>
    /// <param name="inStored">Called with the record that exists there now, with its id.</param>
    /// <param name="inComesAgain">
    /// True when the program creates the record by itself wherever it is missing: if this request gets lost, a later one creates it. The screen isn't
    /// locked, and after an error of the back-end the request is sent again.
    /// </param>
    /// <param name="inSeesTo">Returns true for errors that the caller reports to the user itself.</param>
    /// <param name="inIsOnly">
    /// True when there can be only one such record in its place. If a colleague has created it meanwhile, that one is returned.
    /// </param>
    public static void Create<T>(T inRecord, Action<T>? inStored = null, Action<string>? inFailed = null,
        bool inComesAgain = false, Predicate<string>? inSeesTo = null, bool inIsOnly = false) where T : AppModel
    {
        var request = CreationRequest(inRecord.GetUri(true), inRecord.ToForm());
        if (inIsOnly) request.form.Add("isOnly", "True");
        (request.comesAgain, request.isHarmlessTwice, request.seesTo) = (inComesAgain, inComesAgain, inSeesTo);
        // A record with a temporary id can be edited before it exists. Its creation and these edits count as one unsaved record.
        if (inRecord.GetId() < 0) request.subject = AddressOf(inRecord);
        // The back-end puts each new question at the end of its exercise, so new questions have to arrive in the author's order.
        if (inRecord is QuestionModel { exerciseId: var exercise }) request.queue = $"questions of {exercise}";
        // Authors go on typing while a question or a field is created, so these don't lock the screen.
        Send(request, inRecord, inStored, inFailed, inSkipLock: inComesAgain || inRecord is QuestionModel or QuizFieldModel);
    }

    internal static RestRequest CreationRequest(string inAddress, Form inForm) => Once(DataBaseManager.CreatePostRequest(inAddress), inForm);

    /// <summary>
    /// Gives the request a unique number, and the back-end carries out each number only once. So the request
    /// can be sent again when its response got lost, even if a colleague has changed the result meanwhile.
    /// </summary>
    internal static RestRequest Once(RestRequest inRequest, Form inForm)
    {
        inRequest.form = inForm;
        inRequest.form.Add("number", Guid.NewGuid().ToString("N"));
        return inRequest;
    }

    /// <summary>Deletes the record. The response may take long, so only the record is locked until then, not the screen.</summary>
    internal static void Delete(AppModel inRecord, Action? inDeleted)
    {
        var request = DataBaseManager.CreateDeleteRequest(AddressOf(inRecord));
        DataBaseManager.SendRequest(request, _ => inDeleted?.Invoke(), Failure(inRecord, null), true);
    }

    /// <summary>Saves a situation. One with the id -1 is new, and is added to its question.</summary>
    /// <param name="inNumber">
    /// A unique number for this save. It stays the same for every retry, because an earlier attempt may have arrived although its response got lost.
    /// </param>
    /// <param name="inSent">Earlier versions that the author has sent and that may have arrived.</param>
    /// <param name="inStored">Called with the stored record, which has its id.</param>
    /// <param name="inFailed">
    /// Also handles the errors when a colleague has deleted or changed the situation meanwhile: the user gets no other message about them.
    /// </param>
    public static void SaveSituation(SituationModel inSituation, string inNumber, List<SituationModel> inSent, Action<SituationModel>? inStored = null, Action<string>? inFailed = null)
    {
        var (isNew, sent, arrived) = (inSituation.id < 1, inSent.ConvertAll(static sent => sent.ToForm()), new Form());
        // The back-end may have stored one of the earlier versions. If the author has restored the old text since, it must be sent, too.
        foreach (var (key, value) in sent.SelectMany(form => form.ChangedFrom(inSituation.Stored ?? []))) arrived[key] = value;
        var changes = inSituation.Changes(arrived);
        var request = SituationRequest(AddressOf(inSituation), inSituation, isNew ? changes : KeptChange.Of(inSituation, changes, sent).ToForm());
        // The author's draft stays on this device until the response arrives, so nothing is lost if the program ends.
        request.comesAgain = true;
        request.form.Add("number", inNumber);
        request.seesTo = static error => DataBaseManager.IsTaken(error) || DataBaseManager.IsGone(error);
        Send(request, inSituation, inStored, inFailed);
    }

    /// <param name="inDeleted">Called with the empty record that replaces the situation in the question.</param>
    internal static void DeleteSituation(SituationModel inSituation, Action<SituationModel> inDeleted, Action<string> inFailed) =>
        Send(SituationRequest(ApiList.DeleteSituation(inSituation.id), inSituation, inSituation.ToForm()), inSituation, inDeleted, inFailed);

    /// <summary>
    /// Reads an exercise or a question from the back-end, just before it or a part of it is changed or deleted.
    /// Until the response arrives, this request counts as a change of <paramref name="inGoes"/>.
    /// </summary>
    /// <param name="inGoes">The record that is to be changed or deleted: the exercise or question itself, or a part of it.</param>
    internal static RestRequest ReadAgain(AppModel inWhole, AppModel inGoes, Action<string> inFound, Action<string> inFailed)
    {
        var request = SaveRequest(inWhole, static () => []);
        request.seesTo = DataBaseManager.IsGone;
        request.subject = inGoes is SituationModel situation ? SituationOf(situation.questionId) : AddressOf(inGoes);
        DataBaseManager.SendRequest(request, inFound, Failure(inGoes, inFailed), true);
        return request;
    }

    /// <summary>Marks the chapter as being edited by this author. The mark expires after some minutes, unless this is called again.</summary>
    /// <param name="inArrived">Called when the request has ended, with or without success.</param>
    public static void Lock(int inChapter, Action? inArrived = null) => Send(MarkRequest(ApiList.LockChapter(inChapter)), inArrived);

    /// <summary>Removes the mark that this author is editing the chapter.</summary>
    public static void Unlock(int inChapter) => Send(UnlockRequest(inChapter));

    internal static RestRequest UnlockRequest(int inChapter) => MarkRequest(ApiList.UnlockChapter(inChapter));

    static RestRequest MarkRequest(string inAddress)
    {
        var request = DataBaseManager.CreateGetRequest(inAddress);
        request.isHarmlessTwice = true;
        return request;
    }

    static void Send(RestRequest inMark, Action? inArrived = null)
    {
        // The sign-out has already removed all marks.
        if (DataBaseManager.GetToken() == null) return;
        inMark.sort = RequestSort.Silent;
        DataBaseManager.SendRequest(inMark, _ => inArrived?.Invoke(), _ => inArrived?.Invoke());
    }

    static RestRequest SituationRequest(string inAddress, SituationModel inSituation, Form inForm)
    {
        var request = DataBaseManager.CreatePostRequest(inAddress);
        request.form = inForm;
        // Each question has only one situation, so the question's id identifies it.
        request.subject = SituationOf(inSituation.questionId);
        return request;
    }

    static void Send<T>(RestRequest inRequest, T inRecord, Action<T>? inStored, Action<string>? inFailed, bool inSkipLock = false) where T : AppModel
    {
        DataBaseManager.SendRequest(inRequest, reply =>
        {
            var stored = Json.Read<T>(reply);
            stored.MarkStored(stored.ToForm());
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
