using System.Globalization;
using Norvel.App;

namespace Norvel.Server;

/// <summary>
/// Saves what authors change, while they go on typing, and knows how that stands: the bar, the list and each field ask here.
/// Whatever differs from what the back-end has is saved once the typing rests, also what was typed and taken back while a save was on its way.
/// Only what was changed is sent: the rest may be a colleague's by now.
/// A save that is refused waits for "Try again", for the record's next change, or for the connection.
/// </summary>
public sealed class SavingDesk : AppSystem, ITick
{
    /// <summary>Seconds without a key after which the typing rests.</summary>
    internal const float Rest = 0.8f;

    /// <summary>Seconds after which a field's save that has no answer yet goes out again.</summary>
    const double Patience = 0.5, Never = double.PositiveInfinity;

    /// <summary>Where the last change of a record is. Once the back-end has it, the record has no draft any more.</summary>
    enum Standing
    {
        /// <summary>On its way, or waiting for the connection.</summary>
        UnderWay,
        /// <summary>Here, or perhaps overtaken by an older one: once all that is under way is answered, one more save follows.</summary>
        Newer,
        /// <summary>Here, until "Try again", the record's next change, or the connection.</summary>
        Refused,
    }

    sealed class Draft(AppModel inRecord)
    {
        public readonly AppModel Record = inRecord;
        public readonly int Chapter = Application.GetEditorModel()?.selectedChapter?.id ?? 0;
        public readonly List<Action<string>> OnStored = [], OnRefused = [];
        public readonly HashSet<string> Texts = [];
        /// <summary>All that has left since the record was at rest, or before its author left the chapter: any of it may have arrived.</summary>
        public readonly List<Form> Left = [.. LateOf(inRecord)];
        public Standing Standing;
        public string Refusal = "";
        /// <summary>How many have no answer yet.</summary>
        public int Requests;
        /// <summary>When the last request goes out once more: never before it has left, nor once any was answered.</summary>
        public double RepeatAt = Never;
        /// <summary>What the last request carried: all that was sent since the record was at rest.</summary>
        public Form? Sent;
        /// <summary>What the back-end confirmed last.</summary>
        public Form? Confirmed;
    }

    readonly Dictionary<AppModel, Draft> drafts = new(ReferenceEqualityComparer.Instance);
    InternetCheckSystem connection = null!;
    /// <summary>Records that somebody is typing into, and the names of the texts there.</summary>
    readonly Dictionary<AppModel, HashSet<string>> typedInto = new(ReferenceEqualityComparer.Instance);
    /// <summary>What the back-end still has to delete.</summary>
    readonly HashSet<AppModel> going = new(ReferenceEqualityComparer.Instance);
    /// <summary>Records that somebody has asked to change, once something else is done.</summary>
    readonly List<AppModel> planned = [];
    double restsAt = Never;
    bool wasLost;

    static Dictionary<string, List<Form>> Late => Application.GetEditorModel()!.lateChanges;
    static List<Form> LateOf(AppModel inRecord) => Late.GetValueOrDefault(KeptChange.PathOf(inRecord)) ?? [];

    /// <summary>What may have arrived of it, though nobody has heard so.</summary>
    internal List<Form> SentOf(AppModel inRecord) => drafts.GetValueOrDefault(inRecord)?.Left ?? LateOf(inRecord);

    /// <summary>Whenever a record is typed into, under way, stored, refused or going.</summary>
    public event Action? OnChanged;

    /// <summary>A colleague has deleted this record, has given its question another template, or has written in the same place: it can't be saved as it is.</summary>
    public event Action<AppModel>? OnOutdated;

    /// <summary>All that was changed and the back-end doesn't have yet, the refused included: texts, and what is to come, move or go. A record counts once, whatever happens to it.</summary>
    public int Unsaved => Count(Changed.Concat(planned), DataBaseManager.Changes);
    /// <summary>Of these, what is lost when the program ends now. The others lie on the device.</summary>
    public int Unkept => Count(planned, DataBaseManager.Changes.Where(static change => !change.Request.comesAgain));
    public int Refused => Count(drafts.Values.Where(static draft => draft.Standing == Standing.Refused).Select(static draft => draft.Record), DataBaseManager.Changes.Where(static change => change.IsRefused));
    public bool IsOffline => connection.Status is ConnectionStatus.NoConnection or ConnectionStatus.WalledGarden;

    static int Count(IEnumerable<AppModel> inRecords, IEnumerable<OpenRequest> inRequests) =>
        inRecords.Select(Records.AddressOf).Union(inRequests.Select(static request => request.Subject)).Count();

    IEnumerable<AppModel> Changed => drafts.Keys.Union<AppModel>(typedInto.Keys, ReferenceEqualityComparer.Instance);

    public bool IsRefused(AppModel inRecord) => drafts.GetValueOrDefault(inRecord)?.Standing == Standing.Refused || DataBaseManager.Changes.Any(change => change.IsRefused && IsAbout(change, inRecord));

    /// <summary>Whether any answer about it is still to come.</summary>
    public bool IsSaving(AppModel inRecord) => !IsRefused(inRecord) && (IsUnsaved(inRecord) || DataBaseManager.Changes.Any(change => IsAbout(change, inRecord)));

    /// <summary>Whether it changes the record, a question's situation, or what an exercise holds.</summary>
    static bool IsAbout(OpenRequest inChange, AppModel inRecord) => inChange.Subject.Equals(Records.AddressOf(inRecord))
        || inRecord is QuestionModel question && inChange.Subject.Equals(Records.SituationOf(question.id))
        || inRecord is ExerciseModel exercise && inChange.Request.form.GetValueOrDefault("exerciseId") == exercise.id.ToString(CultureInfo.InvariantCulture);

    /// <summary>Whether the back-end may lack anything of it.</summary>
    public bool IsUnsaved(AppModel inRecord) => drafts.ContainsKey(inRecord);

    /// <summary>Of a record with several texts, whether the back-end still lacks this one.</summary>
    public bool IsUnsaved(AppModel inRecord, string inText) => drafts.GetValueOrDefault(inRecord)?.Texts.Contains(inText) == true;

    /// <summary>Its author has deleted it, and the back-end has yet to hear of that. Nobody should write there any more: it would go along.</summary>
    public bool IsGoing(AppModel inRecord) => going.Contains(inRecord);

    /// <summary>A change of this record is to follow, by a request of its own. Whoever sends it says so (<see cref="EndPlan"/>).</summary>
    internal void Plan(AppModel inRecord)
    {
        planned.Add(inRecord);
        OnChanged?.Invoke();
    }

    internal void EndPlan(AppModel inRecord)
    {
        if (planned.Remove(inRecord)) OnChanged?.Invoke();
    }

    /// <returns>To be called with the answer, whatever that is.</returns>
    internal Action<string> LetGo(AppModel inRecord)
    {
        going.Add(inRecord);
        OnChanged?.Invoke();
        return _ =>
        {
            going.Remove(inRecord);
            OnChanged?.Invoke();
        };
    }

    public override void Initialize()
    {
        base.Initialize();
        connection = Need<InternetCheckSystem>();
        connection.OnChecked += OnConnection;
        DataBaseManager.OnChange += Tell;
    }

    /// <summary>Sends what is changed in the record when the request leaves.</summary>
    /// <param name="inStored">Hears the record as the back-end has it, also when that takes a second try.</param>
    public void Save(AppModel inRecord, Action<string>? inStored = null, Action<string>? inRefused = null)
    {
        if (!drafts.TryGetValue(inRecord, out var draft)) drafts[inRecord] = draft = new Draft(inRecord);
        if (inStored != null) draft.OnStored.Add(inStored);
        if (inRefused != null) draft.OnRefused.Add(inRefused);
        if (typedInto.Remove(inRecord, out var texts)) draft.Texts.UnionWith(texts);
        Keep();
        // A field's change goes out beside the one before. That of any other record waits for the answer.
        if (draft.Requests == 0 || inRecord is QuizFieldModel && !IsOffline) Send(draft);
        else draft.Standing = Standing.Newer;
    }

    /// <summary>Somebody is typing into the record, which is saved once the typing rests. Should the program end before, nothing is lost.</summary>
    public void Note(AppModel inRecord, string inText = "")
    {
        restsAt = Host.Clock.Seconds + Rest;
        var isFirst = !typedInto.TryGetValue(inRecord, out var texts);
        if (isFirst) typedInto[inRecord] = texts = [];
        texts!.Add(inText);
        Keep();
        if (isFirst) OnChanged?.Invoke();
    }

    /// <summary>The typing rests, or its author goes elsewhere.</summary>
    public void SaveTyped()
    {
        restsAt = Never;
        if (typedInto.Count == 0) return;
        foreach (var record in typedInto.Keys.ToArray())
            if (IsBehind(record)) Save(record);
        typedInto.Clear();
        Keep();
        OnChanged?.Invoke();
    }

    /// <summary>Whether the record holds anything that the back-end neither has nor will get with what is on its way.</summary>
    bool IsBehind(AppModel inRecord) =>
        drafts.TryGetValue(inRecord, out var draft) ? !AreSame(inRecord.Changes(draft.Sent), draft.Sent) : inRecord.Changes().Count > 0;

    /// <param name="inIsSpare">Only needed when the one before it got lost.</param>
    void Send(Draft inDraft, bool inIsSpare = false)
    {
        if (inDraft.Requests++ == 0) inDraft.Standing = Standing.UnderWay;
        inDraft.RepeatAt = Never;
        Form sent = [];
        var request = Records.SaveRequest(inDraft.Record, () =>
        {
            // Many may have gathered at the gate; the first that gets through speaks for all.
            if (inIsSpare && AreSame(inDraft.Record.Changes(inDraft.Sent), inDraft.Confirmed))
            {
                inDraft.Requests--;
                if (!GoesOn(inDraft)) OnChanged?.Invoke();
                return null;
            }
            sent = inDraft.Record.Changes(inDraft.Sent);
            if (inDraft.Requests == 1) inDraft.Standing = Standing.UnderWay;
            else if (!AreSame(sent, inDraft.Sent)) inDraft.Standing = Standing.Newer;
            // Nothing hangs on a chapter's picture: there the last choice counts.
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
            // Its author has left, and would be asked about it.
            if (!drafts.ContainsValue(inDraft)) KeptChanges.Confirm(inDraft.Chapter, inDraft.Record, sent);
            Answered(inDraft, reply, null);
        }, error => Answered(inDraft, "", error), skipLock: true);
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
        if (inError == null) inDraft.Record.Hear(inReply);
        Tell(inError == null ? inDraft.OnStored : inDraft.OnRefused, inError ?? inReply);
        OnChanged?.Invoke();
        if (inDraft.Standing == Standing.Refused && (DataBaseManager.IsGone(inDraft.Refusal) || DataBaseManager.IsOutdated(inDraft.Refusal) || DataBaseManager.IsTaken(inDraft.Refusal))) OnOutdated?.Invoke(inDraft.Record);
    }

    static bool AreSame(Form inOne, Form? inOther) => inOther != null && inOne.SequenceEqual(inOther);

    /// <summary>Whether one more save had to follow. Else, with the last one answered, the record is saved or refused.</summary>
    bool GoesOn(Draft inDraft)
    {
        if (inDraft.Requests > 0 || drafts.GetValueOrDefault(inDraft.Record) != inDraft) return false;
        if (inDraft.Standing == Standing.Newer)
        {
            Send(inDraft);
            return true;
        }
        if (AreSame(inDraft.Sent!, inDraft.Confirmed))
        {
            inDraft.Record.KnowStored(inDraft.Sent!);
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

    /// <summary>Sends again what was refused: one record, or all.</summary>
    public void TryAgain(AppModel? inRecord = null)
    {
        Resend(draft => inRecord == null || draft.Record == inRecord);
        if (inRecord == null) DataBaseManager.TryChangesAgain();
    }

    void Resend(Func<Draft, bool> inWhich)
    {
        foreach (var draft in drafts.Values.Where(draft => draft.Standing == Standing.Refused && inWhich(draft)).ToArray()) Send(draft);
    }

    /// <summary>The record is deleted: nothing of it is to be saved any more.</summary>
    public void Forget(AppModel inRecord)
    {
        if (!(typedInto.Remove(inRecord) | drafts.Remove(inRecord))) return;
        Keep();
        OnChanged?.Invoke();
    }

    /// <summary>The author goes. What was written and is not saved stays on the device, and is sent when the same person opens the chapter again. All else is given up.</summary>
    public void ForgetAll()
    {
        DataBaseManager.GiveUpChanges(static change => !change.comesAgain);
        planned.Clear();
        going.Clear();
        foreach (var draft in drafts.Values) Late[KeptChange.PathOf(draft.Record)] = draft.Left;
        drafts.Clear();
        typedInto.Clear();
        OnChanged?.Invoke();
    }

    /// <summary>What is not saved yet outlives the program.</summary>
    void Keep()
    {
        if (Application.GetEditorModel()?.selectedChapter is not { } chapter) return;
        var changes = from record in Changed
                      let draft = drafts.GetValueOrDefault(record)
                      select KeptChange.Of(record, record.Changes(draft?.Sent), SentOf(record));
        KeptChanges.Keep(chapter.id, [.. changes.Where(static change => change.values.Count > 0)]);
    }

    public void Tick()
    {
        if (Host.Clock.Seconds >= restsAt) SaveTyped();
        foreach (var draft in drafts.Values.ToArray())
        {
            // What left in vain waits for the connection with the others.
            if (IsOffline) draft.RepeatAt = Never;
            else if (draft.Record is QuizFieldModel && Host.Clock.Seconds >= draft.RepeatAt) Send(draft, true);
        }
    }

    void OnConnection()
    {
        // A line that broke once may carry the next request, whether or not anybody noticed the break. A back-end that said no is not asked by itself.
        if (!IsOffline) Resend(draft => wasLost || DataBaseManager.GetStatusCode(draft.Refusal).Length == 0);
        wasLost = IsOffline;
        OnChanged?.Invoke();
    }

    public override void ReleaseReferences()
    {
        drafts.Clear();
        typedInto.Clear();
        going.Clear();
        planned.Clear();
        OnChanged = null;
        OnOutdated = null;
        if (connection.IsAlive()) connection.OnChecked -= OnConnection;
        DataBaseManager.OnChange -= Tell;
    }
}
