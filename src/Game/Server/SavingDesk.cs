using System.Globalization;
using Norvel.App;

namespace Norvel.Server;

/// <summary>
/// Saves what authors change while they go on typing, and provides the state of each save to the screens of the authoring tool.
/// When an author pauses, all changed values are saved. If the author restores the old text while the save of a new one is under way, the
/// old text is sent, too: the back-end may have stored the new one. Unchanged values aren't sent, because a colleague may have changed them.
/// A refused save is sent again after "Try again", with the record's next change, or when the connection is back.
/// </summary>
public sealed class SavingDesk : AppSystem, ITick
{
    /// <summary>Seconds without a key press after which typed texts are saved.</summary>
    internal const float Rest = 0.8f;

    /// <summary>Seconds after which a field's save that has no response yet is sent again.</summary>
    const double Patience = 0.5, Never = double.PositiveInfinity;

    /// <summary>The state of a record's last change. Once the back-end has stored it, the record's draft is removed.</summary>
    enum Standing
    {
        /// <summary>The change was sent, or waits for the connection.</summary>
        UnderWay,
        /// <summary>
        /// The change wasn't sent yet, or an earlier request that is still under way may overwrite it. One more save follows when all requests have ended.
        /// </summary>
        Newer,
        /// <summary>
        /// The change was refused. It is sent again after "Try again", with the record's next change, or when the connection is back.
        /// </summary>
        Refused,
    }

    sealed class Draft(AppModel inRecord)
    {
        public readonly AppModel Record = inRecord;
        public readonly int Chapter = Application.GetEditorModel()?.selectedChapter?.id ?? 0;
        public readonly List<Action<string>> OnStored = [], OnRefused = [];
        /// <summary>
        /// The forms that may have reached the back-end: all that were sent since the record was last
        /// completely saved, even if the author has left the chapter and opened it again since.
        /// </summary>
        public readonly List<Form> Left = [.. LateOf(inRecord)];
        public Standing Standing;
        public string Refusal = "";
        /// <summary>The number of requests that have no response yet.</summary>
        public int Requests;
        /// <summary>
        /// The time at which the last request is sent again if no response has arrived. <see cref="Never"/> while the request waits for the connection.
        /// </summary>
        public double RepeatAt = Never;
        /// <summary>The form of the last request. It contains all values that were sent since the record was last completely saved.</summary>
        public Form? Sent;
        /// <summary>The form that the back-end confirmed last.</summary>
        public Form? Confirmed;
    }

    // drafts and typedInto keep the order in which the author wrote: texts that can't be saved any more are offered for copying in this order.
    readonly OrderedDictionary<AppModel, Draft> drafts = new(ReferenceEqualityComparer.Instance);
    InternetCheckSystem connection = null!;
    /// <summary>The records that an author is typing into.</summary>
    readonly List<AppModel> typedInto = [];
    /// <summary>The records that an author has asked to change or to delete, but whose request can't be sent yet.</summary>
    readonly List<(AppModel Record, bool IsDeletion)> planned = [];
    double restsAt = Never;
    bool wasLost;

    static Dictionary<string, List<Form>> Late => Application.GetEditorModel()!.lateChanges;
    static List<Form> LateOf(AppModel inRecord) => Late.GetValueOrDefault(KeptChange.PathOf(inRecord)) ?? [];

    /// <summary>Returns the forms of the record that may have reached the back-end, though no response confirms it.</summary>
    internal List<Form> SentOf(AppModel inRecord) => drafts.GetValueOrDefault(inRecord)?.Left ?? LateOf(inRecord);

    /// <summary>Raised when a record is typed into, sent, stored, refused or being deleted, and after each connection check.</summary>
    public event Action? OnChanged;

    /// <summary>
    /// Raised when a record can't be saved as it is, because a colleague has deleted
    /// it, has given its question another template, or has written in the same place.
    /// </summary>
    public event Action<AppModel>? OnOutdated;

    /// <summary>
    /// The number of records with changes that the back-end doesn't have yet, refused ones included: changed values,
    /// and records that are being created, moved or deleted. A record counts once, however many changes it has.
    /// </summary>
    public int Unsaved => Count(Changed.Concat(Planned), DataBaseManager.Changes);
    /// <summary>The number of unsaved records whose changes would be lost if the program ended now. The others are stored on this device.</summary>
    public int Unkept => Count(Planned, DataBaseManager.Changes.Where(static change => !change.Request.comesAgain));
    public int Refused => Count(drafts.Values.Where(static draft => draft.Standing == Standing.Refused).Select(static draft => draft.Record),
        DataBaseManager.Changes.Where(static change => change.IsRefused));
    public bool IsOffline => connection.Status is ConnectionStatus.NoConnection or ConnectionStatus.WalledGarden;

    static int Count(IEnumerable<AppModel> inRecords, IEnumerable<OpenRequest> inRequests) =>
        inRecords.Select(Records.AddressOf).Union(inRequests.Select(static request => request.Subject)).Count();

    IEnumerable<AppModel> Changed => drafts.Keys.Union<AppModel>(typedInto, ReferenceEqualityComparer.Instance);
    IEnumerable<AppModel> Planned => planned.Select(static change => change.Record);

    public bool IsRefused(AppModel inRecord) => drafts.GetValueOrDefault(inRecord)?.Standing == Standing.Refused
        || DataBaseManager.Changes.Any(change => change.IsRefused && IsAbout(change, inRecord));

    /// <summary>Whether a request that changes the record is under way or waits to be sent, and none of them was refused.</summary>
    public bool IsSaving(AppModel inRecord) => !IsRefused(inRecord) && (IsUnsaved(inRecord) || DataBaseManager.Changes.Any(change => IsAbout(change, inRecord)));

    /// <summary>Whether the request changes the record, the situation of a question, or adds a question to an exercise.</summary>
    static bool IsAbout(OpenRequest inChange, AppModel inRecord) => inChange.Subject.Equals(Records.AddressOf(inRecord))
        || inRecord is QuestionModel question && inChange.Subject.Equals(Records.SituationOf(question.id))
        || inRecord is ExerciseModel exercise && inChange.Request.form.GetValueOrDefault("exerciseId") == exercise.id.ToString(CultureInfo.InvariantCulture);

    /// <summary>Whether a save of the record isn't confirmed yet. Changes that are still being typed don't count.</summary>
    public bool IsUnsaved(AppModel inRecord) => drafts.ContainsKey(inRecord);

    /// <summary>Whether the last save of the record was refused, and contained this value.</summary>
    /// <param name="inKey">The value's key in the record's form.</param>
    public bool IsRefused(AppModel inRecord, string inKey) =>
        drafts.GetValueOrDefault(inRecord) is { Standing: Standing.Refused } draft && draft.Sent?.ContainsKey(inKey) == true;

    /// <summary>
    /// True from the author's deletion of the record until the back-end's response. A text typed there meanwhile would be deleted, too.
    /// </summary>
    public bool IsGoing(AppModel inRecord) => planned.Contains((inRecord, true))
        || DataBaseManager.Changes.Any(change => change.Request.method == "DELETE" && change.Subject.Equals(Records.AddressOf(inRecord)));

    /// <summary>
    /// Announces a change of this record that will be sent later, in a request of its own. Its sender then calls <see cref="EndPlan"/>.
    /// </summary>
    internal void Plan(AppModel inRecord, bool inIsDeletion = false)
    {
        planned.Add((inRecord, inIsDeletion));
        OnChanged?.Invoke();
    }

    internal void EndPlan(AppModel inRecord, bool inIsDeletion = false)
    {
        if (planned.Remove((inRecord, inIsDeletion))) OnChanged?.Invoke();
    }

    public override void Initialize()
    {
        base.Initialize();
        connection = Need<InternetCheckSystem>();
        connection.OnChecked += OnConnection;
        DataBaseManager.OnChange += Tell;
    }

    /// <summary>Saves the record. The request contains everything that is changed at the moment when it is sent.</summary>
    /// <param name="inStored">
    /// Called with the record as the back-end has stored it, even if that takes a retry. Not called if the back-end is still creating the record.
    /// </param>
    public void Save(AppModel inRecord, Action<string>? inStored = null, Action<string>? inRefused = null)
    {
        // The back-end is still creating the record. Its author's changes are saved as soon as it exists.
        if (inRecord.GetId() < 1)
        {
            NoteTyping(inRecord);
            return;
        }
        if (!drafts.TryGetValue(inRecord, out var draft)) drafts[inRecord] = draft = new Draft(inRecord);
        if (inStored != null) draft.OnStored.Add(inStored);
        if (inRefused != null) draft.OnRefused.Add(inRefused);
        typedInto.Remove(inRecord);
        Keep();
        // A field's change is sent even while an earlier one has no response yet. Any other record waits for the response.
        if (draft.Requests == 0 || inRecord is QuizFieldModel && !IsOffline) Send(draft);
        else draft.Standing = Standing.Newer;
    }

    /// <summary>Called at each change in a record, such as a typed key. Stores it on this device, and sends it when the author pauses.</summary>
    public void NoteTyping(AppModel inRecord)
    {
        restsAt = Host.Clock.Seconds + Rest;
        var isFirst = !typedInto.Contains(inRecord);
        if (isFirst) typedInto.Add(inRecord);
        Keep();
        if (isFirst) OnChanged?.Invoke();
    }

    /// <summary>
    /// Saves all typed texts, except in records that the back-end is still creating. Called when the author pauses or opens something else.
    /// </summary>
    public void SaveTyped()
    {
        restsAt = Never;
        var records = typedInto.Where(static record => record.GetId() > 0).ToArray();
        if (records.Length == 0) return;
        foreach (var record in records)
        {
            if (IsBehind(record)) Save(record);
            typedInto.Remove(record);
        }
        Keep();
        OnChanged?.Invoke();
    }

    /// <summary>Whether the record has changes that the back-end lacks and that no request under way contains.</summary>
    bool IsBehind(AppModel inRecord) =>
        drafts.TryGetValue(inRecord, out var draft) ? !AreSame(inRecord.Changes(draft.Sent), draft.Sent) : inRecord.Changes().Count > 0;

    /// <param name="inIsSpare">True for a repeated save, which is only needed if the one before it got lost.</param>
    void Send(Draft inDraft, bool inIsSpare = false)
    {
        if (inDraft.Requests++ == 0) inDraft.Standing = Standing.UnderWay;
        inDraft.RepeatAt = Never;
        Form sent = [];
        var request = Records.SaveRequest(inDraft.Record, () =>
        {
            // Several repeated saves may wait for the connection. Once the first has been confirmed, the others aren't needed.
            if (inIsSpare && AreSame(inDraft.Record.Changes(inDraft.Sent), inDraft.Confirmed))
            {
                inDraft.Requests--;
                if (!GoesOn(inDraft)) OnChanged?.Invoke();
                return null;
            }
            sent = inDraft.Record.Changes(inDraft.Sent);
            if (inDraft.Requests == 1) inDraft.Standing = Standing.UnderWay;
            else if (!AreSame(sent, inDraft.Sent)) inDraft.Standing = Standing.Newer;
            // A chapter's changes, such as its picture, aren't compared with a colleague's: the last one wins.
            var form = inDraft.Record is ChapterModel ? sent : KeptChange.Of(inDraft.Record, sent, inDraft.Left).ToForm();
            inDraft.Sent = sent;
            var left = KeptChange.InShort(sent);
            if (!inDraft.Left.Exists(earlier => AreSame(earlier, left))) inDraft.Left.Add(left);
            inDraft.RepeatAt = Host.Clock.Seconds + Patience;
            return form;
        });
        request.sort = RequestSort.Silent;
        DataBaseManager.SendRequest(request, reply =>
        {
            inDraft.Confirmed = sent;
            // The author has left the chapter. Without this, the saved change would be sent again when the chapter is opened.
            if (!drafts.ContainsValue(inDraft)) KeptChanges.Confirm(inDraft.Chapter, inDraft.Record, sent);
            Answered(inDraft, reply, null);
        }, error => Answered(inDraft, "", error));
        OnChanged?.Invoke();
    }

    void Answered(Draft inDraft, string inReply, string? inError)
    {
        inDraft.Requests--;
        inDraft.RepeatAt = Never;
        if (inError != null)
        {
            inDraft.Refusal = inError;
            Host.Log.Error($"{inDraft.Record.GetType().Name} {inDraft.Record.GetId()} was not saved: {inError}");
        }
        if (GoesOn(inDraft)) return;
        if (inError == null) inDraft.Record.ApplyReply(inReply);
        Tell(inError == null ? inDraft.OnStored : inDraft.OnRefused, inError ?? inReply);
        OnChanged?.Invoke();
        if (inDraft.Standing == Standing.Refused
            && (DataBaseManager.IsGone(inDraft.Refusal) || DataBaseManager.IsOutdated(inDraft.Refusal) || DataBaseManager.IsTaken(inDraft.Refusal))) OnOutdated?.Invoke(inDraft.Record);
    }

    static bool AreSame(Form inOne, Form? inOther) => inOther != null && inOne.SequenceEqual(inOther);

    /// <summary>
    /// Sends one more save if one is needed, and returns whether it did. If not, and no request is under way any more, the record counts as
    /// saved if the back-end has confirmed the values that were sent last, and otherwise as refused.
    /// </summary>
    bool GoesOn(Draft inDraft)
    {
        if (inDraft.Requests > 0 || drafts.GetValueOrDefault(inDraft.Record) != inDraft) return false;
        if (inDraft.Standing == Standing.Newer)
        {
            // An earlier request may have overwritten the values that were confirmed, so only a response to this save counts.
            inDraft.Confirmed = null;
            Send(inDraft);
            return true;
        }
        if (AreSame(inDraft.Sent!, inDraft.Confirmed))
        {
            inDraft.Record.MarkStored(inDraft.Sent!);
            drafts.Remove(inDraft.Record);
            Keep();
        }
        else inDraft.Standing = Standing.Refused;
        return false;
    }

    void Tell() => OnChanged?.Invoke();

    void Tell(List<Action<string>> inListeners, string inWord)
    {
        Action<string>[] told = [.. inListeners];
        inListeners.Clear();
        foreach (var listener in told) Host.Guard(() => listener(inWord));
    }

    /// <summary>Sends refused changes again: those of one record, or all.</summary>
    public void TryAgain(AppModel? inRecord = null)
    {
        Resend(draft => inRecord == null || draft.Record == inRecord);
        if (inRecord == null) DataBaseManager.TryChangesAgain();
    }

    void Resend(Func<Draft, bool> inWhich)
    {
        foreach (var draft in drafts.Values.Where(draft => draft.Standing == Standing.Refused && inWhich(draft)).ToArray()) Send(draft);
    }

    /// <summary>Called when a record was deleted: its changes are no longer saved.</summary>
    public void Forget(AppModel inRecord)
    {
        if (!(typedInto.Remove(inRecord) | drafts.Remove(inRecord))) return;
        Keep();
        OnChanged?.Invoke();
    }

    /// <summary>
    /// Called before the chapter is closed or opened again. Unsaved values stay on this device, and are sent when
    /// the same author opens the chapter again. Changes that aren't stored here, such as a deletion, are given up: their requests are cancelled.
    /// </summary>
    public void ForgetAll()
    {
        DataBaseManager.GiveUpChanges(static change => !change.comesAgain);
        planned.Clear();
        foreach (var draft in drafts.Values) Late[KeptChange.PathOf(draft.Record)] = draft.Left;
        drafts.Clear();
        typedInto.Clear();
        OnChanged?.Invoke();
    }

    /// <summary>Stores all unsaved changes on this device, so that they outlive the program.</summary>
    void Keep()
    {
        if (Application.GetEditorModel()?.selectedChapter is not { } chapter) return;
        var changes = from record in Changed
                      let draft = drafts.GetValueOrDefault(record)
                      select KeptChange.Of(record, record.Changes(draft?.Sent), SentOf(record));
        KeptChanges.Store(chapter.id, [.. changes.Where(static change => change.values.Count > 0)]);
    }

    public void Tick()
    {
        if (Host.Clock.Seconds >= restsAt) SaveTyped();
        foreach (var draft in drafts.Values.ToArray())
        {
            // Without a connection, the last request already waits for it, so no repetition is needed.
            if (IsOffline) draft.RepeatAt = Never;
            else if (draft.Record is QuizFieldModel && Host.Clock.Seconds >= draft.RepeatAt) Send(draft, true);
        }
    }

    void OnConnection()
    {
        // After each successful check, saves that failed without a response are sent again.
        // Those that the back-end has refused are only sent again if the connection was lost before.
        if (!IsOffline) Resend(draft => wasLost || DataBaseManager.GetStatusCode(draft.Refusal).Length == 0);
        wasLost = IsOffline;
        OnChanged?.Invoke();
    }

    public override void ReleaseReferences()
    {
        drafts.Clear();
        typedInto.Clear();
        planned.Clear();
        OnChanged = null;
        OnOutdated = null;
        if (connection.IsAlive()) connection.OnChecked -= OnConnection;
        DataBaseManager.OnChange -= Tell;
    }
}
