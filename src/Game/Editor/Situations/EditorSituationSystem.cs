using System.Globalization;
using Norvel.App;
using Norvel.Editor.Chapter;
using Norvel.Play.Zoom;
using Norvel.Server;
using Norvel.Ui;

namespace Norvel.Editor.Situations;

/// <summary>
/// Saves and deletes the situations of questions. What was typed and not saved also lies on the device, so that a program which
/// ends too soon takes nothing along.
/// </summary>
public sealed class EditorSituationSystem : AppSystem, IAssignable
{
    const string LeftOut = "Some words could not be saved.";

    /// <summary>The chosen picture and clip lie there as well: the back-end doesn't name them among those of the chapter before they are saved.</summary>
    sealed class Draft
    {
        /// <summary>What was written, what the author saw there before, and all that was sent since: it may have arrived.</summary>
        public List<SituationModel> Items = [];
        public IconModel? icon;
        public AudioModel? clip;
    }

    // By which the back-end tells this tool's new situations from a colleague's.
    readonly string number = Guid.NewGuid().ToString("N");
    /// <summary>Questions whose situation the back-end still has to delete.</summary>
    readonly List<QuestionModel> givenUp = [];
    QuestionModel? question;

    static EditorModels Models => Application.GetEditorModel()!;
    static List<SituationModel> Situations => Models.situationModels ??= [];
    static SituationView View => Need<SituationView>();

    /// <summary>The one that is open; a new one has the id -1.</summary>
    public SituationModel Model { get; private set; } = new(-1, 0);

    /// <summary>It is about to be deleted, and nobody should write there any more.</summary>
    internal bool IsGoing => givenUp.Contains(question!);

    /// <summary>Older texts have signs for how they are shown. Where there are none, "@" and "#" are signs like all others.</summary>
    public void Assign()
    {
        if (Models.remoteConfig?.inGameParams.Exists(static entry => entry.key == nameof(FixDataTypes.FixSituation) && entry.toFix) == true) new ConvertOldDataToNew().FixSituations(Situations);
    }

    /// <summary>For the question that is being written.</summary>
    public void OpenDialog()
    {
        if (Need<EditModeSystem>().SelectedQuestion is not { } selected) return;
        question = selected;
        TakeModel();
        if (Host.Settings.Read<Draft>(DraftKey(selected)) is { } kept)
        {
            if (kept.icon != null) Need<EditModeSystem>().Keep(kept.icon);
            if (kept.clip != null) Need<EditModeSystem>().Keep(kept.clip);
        }
        View.OpenDialog(Model, DraftOf(selected, Model));
    }

    void TakeModel() => Model = question!.situation is { id: > 0 } situation ? situation : new(-1, question.id);

    /// <summary>What was written here last and never saved. Where a colleague has written since, theirs stays, and the own words can be taken along.</summary>
    SituationModel? DraftOf(QuestionModel inQuestion, SituationModel inNow)
    {
        var kept = Host.Settings.ReadList<SituationModel>(DraftKey(inQuestion));
        if (kept.Count == 0 || kept.Exists(known => AreSame(known, inNow))) return kept.FirstOrDefault();
        GiveUp(inQuestion);
        Need<EditModeSystem>().Tell(EditorPopUpText.ChangedSituation);
        return null;
    }

    static string OwnDrafts => string.Create(CultureInfo.InvariantCulture, $"SituationDraft{Models.editorUserModel?.id}-");
    static string DraftKey(QuestionModel inQuestion) => OwnDrafts + inQuestion.id.ToString(CultureInfo.InvariantCulture);

    internal void KeepDraft(SituationModel inDraft, params List<SituationModel> inSent) => Host.Settings.Set(DraftKey(question!), Json.Write(new Draft
    {
        Items = [inDraft, Model, .. SentFor(question!).Concat(inSent).DistinctBy(ValuesOf)],
        icon = Models.chapterIconsHolder.Icons.Find(icon => icon.id == inDraft.iconId),
        clip = Models.audioModelHolder.AudioClips.Find(clip => clip.id == inDraft.vocalNameId),
    }));
    internal List<SituationModel> SentFor(QuestionModel inQuestion) => [.. Host.Settings.ReadList<SituationModel>(DraftKey(inQuestion)).Skip(2)];
    /// <summary>Whether the back-end may have more of it than was answered.</summary>
    internal bool HasSent => SentFor(question!).Count > 0;
    internal void DropDraft() => DropDraft(question!);
    internal void DropDraft(QuestionModel inQuestion) => Host.Settings.Delete(DraftKey(inQuestion));

    /// <summary>The question is gone, and its dialog goes with it.</summary>
    internal void Leave(QuestionModel inQuestion)
    {
        if (question == inQuestion && View.IsOpen)
        {
            View.ClosePanel();
            CardScreen.CloseFrom(View.Object);
            ImageZoomPanel.Close();
        }
        // Whatever has the keyboard ends with the dialog.
        DropDraft(inQuestion);
    }

    /// <summary>Tells the author what has become of changes that the program had not saved when it ended.</summary>
    public void TellOfDrafts()
    {
        var (editing, questions) = (Need<EditModeSystem>(), Models.selectedChapter!.Exercises.SelectMany(static exercise => exercise.Questions).ToList());
        questions.FindAll(HasArrived).ForEach(DropDraft);
        var found = (from exercise in Models.selectedChapter.Exercises
                     from place in exercise.Questions.Index()
                     where Host.Settings.Has(DraftKey(place.Item))
                     select GroupQuestionButton.PlaceOf(exercise, place.Index)).ToList();
        if (found.Count > 0) editing.Tell($"A situation was not saved last time ({string.Join("; ", found)}). What you wrote is there when you open it.");
        if (Models.news.Length > 0) editing.Tell(Models.news);
        else if (LostWords.Waiting.Count > 0) editing.Tell(LeftOut);
        // The question of any other draft is in another chapter, or deleted.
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
                editing.Tell(LeftOut);
            }, true);
        }
    }

    /// <summary>The draft was saved, and only the answer got lost.</summary>
    bool HasArrived(QuestionModel inQuestion) =>
        inQuestion.situation is { id: > 0 } stored && Host.Settings.ReadList<SituationModel>(DraftKey(inQuestion)) is [var written, ..] && AreSame(written, stored);

    static bool AreSame(SituationModel inOne, SituationModel inOther) => ValuesOf(inOne) == ValuesOf(inOther);

    static (string, string, int, int, bool, bool) ValuesOf(SituationModel inOf) => (inOf.title, inOf.text, inOf.iconId, inOf.vocalNameId, inOf.isMathematical, inOf.isText);

    /// <summary>The draft has no place any more. Its author may take the words along.</summary>
    internal void GiveUp(QuestionModel inQuestion) => GiveUp(DraftKey(inQuestion));

    void GiveUp(string inKey)
    {
        if (Host.Settings.ReadList<SituationModel>(inKey) is [var written, var seen, ..])
        {
            written.KnowStored(seen.ToForm());
            LostWords.Add(KeptChange.WordsOf(written));
        }
        Host.Settings.Delete(inKey);
    }

    /// <param name="inChanged">A record of its own: the stored one stays as it is until the back-end has the new one.</param>
    /// <param name="inDone">Whether nothing is left to do: it was saved, or has no place any more.</param>
    public void SaveSituationChanges(SituationModel inChanged, Action<bool> inDone)
    {
        if (Model.Stored is { } known) inChanged.KnowStored(known);
        inChanged.CountParts();
        KeepDraft(inChanged, inChanged);
        Save(question!, inChanged, inDone);
    }

    void Save(QuestionModel mine, SituationModel inChanged, Action<bool> inDone)
    {
        inChanged.questionId = mine.id;
        Records.SaveSituation(inChanged, number, SentFor(mine), stored =>
        {
            inDone(true);
            // All that was written there has arrived.
            if (Host.Settings.ReadList<SituationModel>(DraftKey(mine)) is [var written, ..] && AreSame(written, inChanged)) DropDraft(mine);
            Attach(mine, stored, stored.id);
            Forget(stored.id);
            Situations.Add(stored);
        }, error =>
        {
            // A colleague has deleted it meanwhile: whoever writes last counts.
            if (inChanged.id > 0 && DataBaseManager.IsGone(error))
            {
                inChanged.id = -1;
                Save(mine, inChanged, inDone);
                return;
            }
            // A colleague has written one, or deleted the whole question.
            var isLost = this.IsAlive() && (DataBaseManager.IsTaken(error) || DataBaseManager.IsGone(error));
            if (isLost)
            {
                GiveUp(mine);
                Need<EditModeSystem>().OpenAnew();
            }
            inDone(isLost);
        });
    }

    /// <summary>What its author knows at this moment.</summary>
    internal KnownTexts Known => EditModeSystem.KnownIn(question!);

    internal void DeleteSituation(KnownTexts inKnown, string inQuestion, Action<bool> inDone)
    {
        var (mine, gone) = (question!, Model);
        givenUp.Add(mine);
        Need<EditModeSystem>().Look(mine, gone, inKnown, static record => record is SituationModel, inQuestion, () => Records.DeleteSituation(gone, empty =>
        {
            End(true);
            // Nobody could write there since.
            if (this.IsAlive()) DropDraft(mine);
            Attach(mine, empty, -1);
            Forget(gone.id);
        }, _ => End(false)), () => End(false));

        void End(bool inIsGone)
        {
            givenUp.Remove(mine);
            // Opened again, the dialog waits for it as well.
            if (question == mine) inDone(inIsGone);
        }
    }

    static void Forget(int inSituation) => Situations.RemoveAll(situation => situation.id == inSituation);

    /// <summary>The answer belongs to its own question, whatever is open by now. What was written there since stays, and builds on it.</summary>
    void Attach(QuestionModel inQuestion, SituationModel inSituation, int inId)
    {
        (inQuestion.situation, inQuestion.situationId) = (inSituation, inId);
        if (!this.IsAlive()) return;
        var draft = DraftOf(inQuestion, inSituation);
        if (question == inQuestion && View.IsOpen)
        {
            TakeModel();
            View.Follow(Model, draft);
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
