using System.Globalization;
using Norvel.App;
using Norvel.Editor.Chapter;
using Norvel.Play.Zoom;
using Norvel.Server;
using Norvel.Ui;

namespace Norvel.Editor.Situations;

/// <summary>
/// Saves and deletes the situations of questions. Unsaved changes are also stored
/// on this device as drafts, so that they aren't lost if the program ends early.
/// </summary>
public sealed class EditorSituationSystem : AppSystem, IAssignable
{
    const string LeftOut = "Some words could not be saved.";

    /// <summary>
    /// An unsaved situation. Its picture and voice clip are stored with it, because the
    /// chapter's lists of pictures and clips contain them only once the situation is saved.
    /// </summary>
    sealed class Draft
    {
        /// <summary>
        /// All versions of the situation: first the author's, then the one that the
        /// author saw before, then those that were sent since and may have arrived.
        /// </summary>
        public List<SituationModel> Items = [];
        public IconModel? icon;
        public AudioModel? clip;
    }

    // Sent with each save. If a new situation is sent again because the response got lost, this
    // number tells the back-end that the stored one comes from this author, not from a colleague.
    readonly string number = Guid.NewGuid().ToString("N");
    /// <summary>The questions whose situation the back-end is deleting.</summary>
    readonly List<QuestionModel> givenUp = [];
    QuestionModel? question;

    new static EditorModels Models => Application.GetEditorModel()!;
    static List<SituationModel> Situations => Models.situationModels ??= [];
    static SituationView View => Need<SituationView>();

    /// <summary>The open situation; a new one has the id -1.</summary>
    public SituationModel Model { get; private set; } = new(-1, 0);

    /// <summary>True while the open situation is being deleted. The dialog is locked then.</summary>
    internal bool IsGoing => givenUp.Contains(question!);

    /// <summary>
    /// Converts older texts, in which "@" and "#" are formatting marks. The settings
    /// say whether that is needed: in newer texts both are ordinary characters.
    /// </summary>
    public void Assign()
    {
        if (Models.remoteConfig?.inGameParams.Exists(static entry => entry.key == nameof(FixDataTypes.FixSituation) && entry.toFix) == true) new ConvertOldDataToNew().FixSituations(Situations);
    }

    /// <summary>Opens the situation of the question that is being written.</summary>
    public void OpenDialog()
    {
        if (Need<EditModeSystem>().SelectedQuestion is not { } selected) return;
        question = selected;
        TakeModel();
        if (Host.Settings.Read<Draft>(DraftKey(selected)) is { } kept)
        {
            if (kept.icon != null) Need<EditModeSystem>().AddToChapter(kept.icon);
            if (kept.clip != null) Need<EditModeSystem>().AddToChapter(kept.clip);
        }
        View.OpenDialog(Model, DraftOf(selected, Model));
    }

    void TakeModel() => Model = question!.situation is { id: > 0 } situation ? situation : new(-1, question.id);

    /// <summary>
    /// Returns the unsaved draft of a situation. If a colleague has changed the situation
    /// since, their version stays, and the author can copy the text of the draft.
    /// </summary>
    SituationModel? DraftOf(QuestionModel inQuestion, SituationModel inNow)
    {
        var kept = Host.Settings.ReadList<SituationModel>(DraftKey(inQuestion));
        if (kept.Count == 0 || kept.Exists(known => AreSame(known, inNow))) return kept.FirstOrDefault();
        GiveUp(inQuestion);
        Need<EditModeSystem>().ShowNews(EditorPopUpText.ChangedSituation);
        return null;
    }

    static string OwnDrafts => string.Create(CultureInfo.InvariantCulture, $"{PlayerPrefKeys.SituationDraft}{Models.editorUserModel?.id}-");
    static string DraftKey(QuestionModel inQuestion) => OwnDrafts + inQuestion.id.ToString(CultureInfo.InvariantCulture);

    internal void KeepDraft(SituationModel inDraft) => KeepDraft(question!, Model, inDraft);

    /// <param name="inSeen">The version that the author saw before.</param>
    void KeepDraft(QuestionModel inQuestion, SituationModel inSeen, SituationModel inDraft, params List<SituationModel> inSent) => Host.Settings.Set(DraftKey(inQuestion), Json.Write(new Draft
    {
        Items = [inDraft, inSeen, .. SentFor(inQuestion).Concat(inSent).DistinctBy(ValuesOf)],
        icon = Models.chapterIconsHolder.Icons.Find(icon => icon.id == inDraft.iconId),
        clip = Models.audioModelHolder.AudioClips.Find(clip => clip.id == inDraft.vocalNameId),
    }));
    internal List<SituationModel> SentFor(QuestionModel inQuestion) => [.. Host.Settings.ReadList<SituationModel>(DraftKey(inQuestion)).Skip(2)];
    /// <summary>Whether the back-end may have stored a version of the situation although the response got lost.</summary>
    internal bool HasSent => SentFor(question!).Count > 0;
    internal void DropDraft() => DropDraft(question!);
    internal void DropDraft(QuestionModel inQuestion) => Host.Settings.Delete(DraftKey(inQuestion));

    /// <summary>Closes the dialog of a question that doesn't exist any more, and deletes its draft.</summary>
    internal void Leave(QuestionModel inQuestion)
    {
        if (question == inQuestion && View.IsOpen)
        {
            View.ClosePanel();
            CardScreen.CloseFrom(View.Object);
            ImageZoomPanel.Close();
        }
        // The draft is deleted last, because closing the dialog ends typing, which may store the draft again.
        DropDraft(inQuestion);
    }

    /// <summary>Tells the author about drafts and texts that were not saved when the program ended.</summary>
    public void OfferDrafts()
    {
        var (editing, questions) = (Need<EditModeSystem>(), Models.selectedChapter!.Exercises.SelectMany(static exercise => exercise.Questions).ToList());
        questions.FindAll(HasArrived).ForEach(DropDraft);
        var found = questions.FindAll(question => Host.Settings.Has(DraftKey(question)));
        if (found.Count > 0) editing.ShowNews($"A situation was not saved last time ({PlacesOf(found)}). What you wrote is there when you open it.");
        if (Models.news.Length > 0) editing.ShowNews(Models.news);
        else if (LostWords.Waiting.Count > 0) editing.ShowNews(LeftOut);
        // Any other draft belongs to a question that is in another chapter or was deleted. The back-end is asked which of the two.
        foreach (var key in Host.Settings.KeysFrom(OwnDrafts))
            if (int.TryParse(key.AsSpan(OwnDrafts.Length), NumberStyles.None, CultureInfo.InvariantCulture, out var id) && !questions.Exists(question => question.id == id))
                Ask(id, key);

        void Ask(int inId, string inKey)
        {
            var request = Records.SaveRequest(new QuestionModel(inId), static () => []);
            (request.sort, request.isHarmlessTwice) = (RequestSort.Silent, true);
            DataBaseManager.SendRequest(request, null, error =>
            {
                if (!this.IsAlive() || !DataBaseManager.IsGone(error)) return;
                GiveUp(inKey);
                editing.ShowNews(LeftOut);
            });
        }
    }

    static string PlacesOf(List<QuestionModel> inQuestions) => string.Join("; ",
        from exercise in Models.selectedChapter!.Exercises
        from place in exercise.Questions.Index()
        where inQuestions.Contains(place.Item)
        select GroupQuestionButton.PlaceOf(exercise, place.Index));

    /// <summary>Whether the back-end has stored the draft although the response got lost.</summary>
    bool HasArrived(QuestionModel inQuestion) =>
        inQuestion.situation is { id: > 0 } stored && Host.Settings.ReadList<SituationModel>(DraftKey(inQuestion)) is [var written, ..] && AreSame(written, stored);

    static bool AreSame(SituationModel inOne, SituationModel inOther) => ValuesOf(inOne) == ValuesOf(inOther);

    internal static (string, string, int, int, bool, bool) ValuesOf(SituationModel inOf) => (inOf.title, inOf.text, inOf.iconId, inOf.vocalNameId, inOf.isMathematical, inOf.isText);

    /// <summary>Deletes a draft that can't be saved any more, and offers its text to the author for copying.</summary>
    internal void GiveUp(QuestionModel inQuestion) => GiveUp(DraftKey(inQuestion));

    void GiveUp(string inKey)
    {
        if (Host.Settings.ReadList<SituationModel>(inKey) is [var written, var seen, ..])
        {
            written.MarkStored(seen.ToForm());
            LostWords.Add(KeptChange.WordsOf(written));
        }
        Host.Settings.Delete(inKey);
    }

    /// <summary>
    /// The other questions of the chapter with the same situation. One that has a draft only counts if the draft comes from an earlier save of the
    /// open situation.
    /// </summary>
    internal List<QuestionModel> Sharing => Model.id < 1 ? [] :
    [
        .. from exercise in Models.selectedChapter!.Exercises
           from other in exercise.Questions
           where other != question && !givenUp.Contains(other) && other.situation is { id: > 0 } stored && AreSame(stored, Model)
           where Host.Settings.ReadList<SituationModel>(DraftKey(other)) is not [var written, ..] || SentFor(question!).Exists(sent => AreSame(sent, written))
           select other
    ];

    /// <param name="inChanged">A new record. The stored one stays unchanged until the back-end has the new one.</param>
    /// <param name="inOthers">Other questions that get the same situation. Each one is saved by itself, because a colleague may have changed it.</param>
    /// <param name="inDone">Called with false if the author can retry. True means that the situation was saved, or can't be saved any more.</param>
    public void SaveSituationChanges(SituationModel inChanged, List<QuestionModel> inOthers, Action<bool> inDone)
    {
        Begin(question!, Model, inChanged, inDone);
        foreach (var other in inOthers)
        {
            var stored = other.situation!;
            Begin(other, stored, new(other.id, inChanged.title, inChanged.text, inChanged.iconId, stored.vocalTitleId, inChanged.vocalNameId)
            {
                id = stored.id,
                isMathematical = inChanged.isMathematical,
                isText = inChanged.isText,
            }, isDone =>
            {
                if (!isDone && this.IsAlive()) Need<EditModeSystem>().ShowNews($"A situation was not saved ({PlacesOf([other])}). What you wrote is there when you open it.");
            });
        }
    }

    void Begin(QuestionModel inQuestion, SituationModel inSeen, SituationModel inChanged, Action<bool> inDone)
    {
        if (inSeen.Stored is { } known) inChanged.MarkStored(known);
        inChanged.CountParts();
        KeepDraft(inQuestion, inSeen, inChanged, inChanged);
        Save(inQuestion, inChanged, inDone);
    }

    void Save(QuestionModel mine, SituationModel inChanged, Action<bool> inDone)
    {
        inChanged.questionId = mine.id;
        Records.SaveSituation(inChanged, number, SentFor(mine), stored =>
        {
            inDone(true);
            // Unless the author has typed something new since, the draft isn't needed any more.
            if (Host.Settings.ReadList<SituationModel>(DraftKey(mine)) is [var written, ..] && AreSame(written, inChanged)) DropDraft(mine);
            Attach(mine, stored, stored.id);
            Forget(stored.id);
            Situations.Add(stored);
        }, error =>
        {
            // A colleague has deleted the situation meanwhile. The author's change is newer, so it is saved as a new situation.
            if (inChanged.id > 0 && DataBaseManager.IsGone(error))
            {
                inChanged.id = -1;
                Save(mine, inChanged, inDone);
                return;
            }
            // A colleague has written a situation for this question, or has deleted the question.
            var isLost = this.IsAlive() && (DataBaseManager.IsTaken(error) || DataBaseManager.IsGone(error));
            if (isLost)
            {
                GiveUp(mine);
                Need<EditModeSystem>().OpenAnew();
            }
            inDone(isLost);
        });
    }

    /// <summary>The texts of this question that the author has seen or written so far. Any other text comes from a colleague.</summary>
    internal KnownTexts Known => EditModeSystem.KnownIn(question!);

    internal void DeleteSituation(KnownTexts inKnown, string inQuestion, Action<bool> inDone)
    {
        var (mine, gone) = (question!, Model);
        givenUp.Add(mine);
        Need<EditModeSystem>().CheckBeforeDeleting(mine, gone, inKnown, static record => record is SituationModel, inQuestion, () => Records.DeleteSituation(gone, empty =>
        {
            End(true);
            // The dialog was locked, so the draft contains nothing new.
            if (this.IsAlive()) DropDraft(mine);
            Attach(mine, empty, -1);
            Forget(gone.id);
        }, _ => End(false)), () => End(false));

        void End(bool inIsGone)
        {
            givenUp.Remove(mine);
            // If the author has closed the dialog and opened it again for the same question, it is locked until this response arrives.
            if (question == mine) inDone(inIsGone);
        }
    }

    static void Forget(int inSituation) => Situations.RemoveAll(situation => situation.id == inSituation);

    /// <summary>
    /// Adds the situation from the back-end's response to its question, even if another question is
    /// open by now. What the author has written since the request stays, as an unsaved change.
    /// </summary>
    void Attach(QuestionModel inQuestion, SituationModel inSituation, int inId)
    {
        (inQuestion.situation, inQuestion.situationId) = (inSituation, inId);
        if (!this.IsAlive()) return;
        var draft = DraftOf(inQuestion, inSituation);
        if (question == inQuestion && View.IsOpen)
        {
            TakeModel();
            View.ShowNewVersion(Model, draft);
        }
        else if (draft == null || AreSame(draft, inSituation)) DropDraft(inQuestion);
        if (Need<EditModeSystem>().SelectedQuestion == inQuestion) Need<EditModePanel>().UpdateQuestionFormSituationButton((SituationElements)inSituation.elements);
    }

    public override void ReleaseReferences()
    {
        question = null;
        givenUp.Clear();
    }
}
