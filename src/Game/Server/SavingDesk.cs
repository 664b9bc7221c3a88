using Norvel.App;

namespace Norvel.Server;

/// <summary>
/// Saves what authors change, while they go on typing, and knows how that stands: the bar, the list and each field ask here.
/// Only what was changed is sent: the rest may be a colleague's by now.
/// A save that is refused waits for "Try again", for the record's next change, or for the connection.
/// </summary>
public sealed class SavingDesk : AppSystem, ITick
{
    /// <summary>Seconds after which a field's save that has no answer yet goes out again.</summary>
    const double Patience = 0.5;

    sealed class Draft(AppModel inRecord)
    {
        public readonly AppModel Record = inRecord;
        public readonly List<Action<string>> OnStored = [], OnRefused = [];
        public readonly HashSet<string> Texts = [];
        public int UnderWay;
        /// <summary>When the last request left; none has while they wait for the connection.</summary>
        public double LeftAt = double.PositiveInfinity;
        /// <summary>What the last request carried, and what the back-end confirmed last. A request carries all that was sent since the record was at rest.</summary>
        public Form? Sent, Confirmed;
        public string? Refusal;
        public bool IsAnswered, HasMore;
        public bool IsRefused => UnderWay == 0 && Refusal != null;
    }

    readonly Dictionary<AppModel, Draft> drafts = new(ReferenceEqualityComparer.Instance);
    InternetCheckSystem connection = null!;
    bool wasLost;

    /// <summary>Whenever a record is under way, stored or refused.</summary>
    public event Action? OnChanged;

    /// <summary>The question of this record is another one by now: a colleague has given it another template, or has deleted the answer.</summary>
    public event Action<AppModel>? OnOutdated;

    /// <summary>Records whose last change the back-end doesn't have yet, the refused ones included.</summary>
    public int Unsaved => drafts.Count;
    public int Refused => drafts.Values.Count(static d => d.IsRefused);
    /// <summary>Of the refused ones those that are there no more: a colleague has deleted them.</summary>
    public int Gone => drafts.Values.Count(static d => d.IsRefused && DataBaseManager.IsGone(d.Refusal!));
    public bool IsOffline => connection.Status is ConnectionStatus.NoConnection or ConnectionStatus.WalledGarden;

    public bool IsRefused(AppModel inRecord) => drafts.GetValueOrDefault(inRecord)?.IsRefused == true;

    /// <summary>Of a record with several texts, remembers which one the back-end still lacks.</summary>
    public void Remember(AppModel inRecord, string inText) => drafts.GetValueOrDefault(inRecord)?.Texts.Add(inText);
    public bool IsUnsaved(AppModel inRecord, string inText) => drafts.GetValueOrDefault(inRecord)?.Texts.Contains(inText) == true;

    public override void Initialize()
    {
        base.Initialize();
        connection = Need<InternetCheckSystem>();
        connection.OnChecked += OnConnection;
    }

    /// <summary>Sends what is changed in the record when the request leaves.</summary>
    /// <param name="inStored">Hears the record as the back-end has it, also when that takes a second try.</param>
    public void Save(AppModel inRecord, Action<string>? inStored = null, Action<string>? inRefused = null)
    {
        if (!drafts.TryGetValue(inRecord, out var draft)) drafts[inRecord] = draft = new Draft(inRecord);
        if (inStored != null) draft.OnStored.Add(inStored);
        if (inRefused != null) draft.OnRefused.Add(inRefused);
        Keep();
        if (draft.UnderWay == 0) Send(draft);
        // The request that waits for the connection will carry this change as well.
        else if (double.IsPositiveInfinity(draft.LeftAt)) return;
        else if (inRecord is QuizFieldModel) Send(draft);
        else draft.HasMore = true;
    }

    /// <param name="inIsSpare">Only needed when the one before it got lost.</param>
    void Send(Draft inDraft, bool inIsSpare = false)
    {
        inDraft.Refusal = null;
        inDraft.IsAnswered = false;
        inDraft.UnderWay++;
        Form? sent = null;
        var request = Records.SaveRequest(inDraft.Record, () =>
        {
            sent = inDraft.Record.Changes(inDraft.Sent);
            // Of two that differ the older may arrive last: then one more follows.
            inDraft.HasMore |= inDraft.UnderWay > 1 && !AreSame(sent, inDraft.Sent);
            inDraft.Sent = sent;
            inDraft.LeftAt = Host.Clock.Seconds;
            return sent;
        });
        request.isSilent = true;
        if (inIsSpare) request.mayLeave = () =>
        {
            // Many may have gathered at the gate; the first that gets through speaks for all.
            if (!AreSame(inDraft.Record.Changes(inDraft.Sent), inDraft.Confirmed)) return true;
            inDraft.UnderWay--;
            if (!GoesOn(inDraft)) OnChanged?.Invoke();
            return false;
        };
        DataBaseManager.SendRequest(request, Stored, error =>
        {
            // Nobody misses the number of what a colleague has deleted.
            if (DataBaseManager.IsGone(error) && sent!.Keys.All(static key => key is "index" or "indexIn")) Stored("{}");
            else Answered(inDraft, "", error);
        }, skipLock: true);
        OnChanged?.Invoke();

        void Stored(string inReply)
        {
            inDraft.Confirmed = sent;
            Answered(inDraft, inReply, null);
        }
    }

    void Answered(Draft inDraft, string inReply, string? inError)
    {
        inDraft.UnderWay--;
        inDraft.IsAnswered = true;
        if (inError != null)
        {
            inDraft.Refusal = inError;
            Host.Log.Error($"{inDraft.Record.GetType().Name} {inDraft.Record.GetId()} was not saved: {inError}");
        }
        if (GoesOn(inDraft)) return;
        Tell(inError == null ? inDraft.OnStored : inDraft.OnRefused, inError ?? inReply);
        OnChanged?.Invoke();
        if (inError != null && DataBaseManager.IsOutdated(inError)) TellOutdated(inDraft);
    }

    static bool AreSame(Form inOne, Form? inOther) => inOther != null && inOne.SequenceEqual(inOther);

    /// <summary>Whether one more save had to follow. Else, with the last one answered, the record is at rest.</summary>
    bool GoesOn(Draft inDraft)
    {
        if (inDraft.UnderWay > 0 || drafts.GetValueOrDefault(inDraft.Record) != inDraft) return false;
        if (inDraft.HasMore)
        {
            inDraft.HasMore = false;
            Send(inDraft);
            return true;
        }
        if (inDraft.Sent is { } sent && AreSame(sent, inDraft.Confirmed))
        {
            inDraft.Record.KnowStored(sent);
            drafts.Remove(inDraft.Record);
            Keep();
        }
        return false;
    }

    void Tell(List<Action<string>> inListeners, string inWord)
    {
        Action<string>[] told = [.. inListeners];
        inListeners.Clear();
        foreach (var listener in told) Host.Guard(() => listener(inWord));
    }

    void TellOutdated(Draft inDraft)
    {
        DataBaseManager.RequestFailed(inDraft.Refusal!);
        OnOutdated?.Invoke(inDraft.Record);
    }

    /// <summary>Sends again what was refused: one record, or all. Of an answer that is there no more the author sees what took its place.</summary>
    public void TryAgain(AppModel? inRecord = null)
    {
        bool IsMeant(Draft inDraft) => inRecord == null || inDraft.Record == inRecord;
        bool IsLost(Draft inDraft) => inDraft is { IsRefused: true, Record: QuizFieldModel } && DataBaseManager.IsGone(inDraft.Refusal!);
        Resend(draft => IsMeant(draft) && !IsLost(draft));
        if (drafts.Values.FirstOrDefault(draft => IsMeant(draft) && IsLost(draft)) is { } lost) TellOutdated(lost);
    }

    void Resend(Func<Draft, bool> inWhich)
    {
        foreach (var draft in drafts.Values.Where(d => d.IsRefused && inWhich(d)).ToArray()) Send(draft);
    }

    /// <summary>The record is deleted: nothing of it is to be saved any more.</summary>
    public void Forget(AppModel inRecord)
    {
        if (!drafts.Remove(inRecord)) return;
        Keep();
        OnChanged?.Invoke();
    }

    /// <summary>Drops all changes that are not saved: whoever works here next must not send them.</summary>
    public void ForgetAll()
    {
        drafts.Clear();
        Keep();
        OnChanged?.Invoke();
    }

    /// <summary>What is not saved yet outlives the program.</summary>
    void Keep()
    {
        if (Application.GetEditorModel()?.selectedChapter is { } chapter)
            KeptChanges.Keep(chapter.id, [.. drafts.Values.Select(static draft => KeptChange.Of(draft.Record, draft.Record.Changes(draft.Sent)))]);
    }

    public void Tick()
    {
        foreach (var draft in drafts.Values.ToArray())
        {
            if (draft.UnderWay == 0 || draft.Record is not QuizFieldModel) continue;
            if (IsOffline) draft.LeftAt = double.PositiveInfinity;
            else if (!draft.IsAnswered && Host.Clock.Seconds - draft.LeftAt >= Patience) Send(draft, true);
        }
    }

    void OnConnection()
    {
        // A line that broke once may carry the next request, whether or not anybody noticed the break. A back-end that said no is not asked by itself.
        if (!IsOffline) Resend(draft => wasLost || DataBaseManager.GetStatusCode(draft.Refusal!).Length == 0);
        wasLost = IsOffline;
        OnChanged?.Invoke();
    }

    public override void ReleaseReferences()
    {
        drafts.Clear();
        OnChanged = null;
        OnOutdated = null;
        if (connection.IsAlive()) connection.OnChecked -= OnConnection;
    }
}
