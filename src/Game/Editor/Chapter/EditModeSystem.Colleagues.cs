using System.Collections;
using Norvel.App;
using Norvel.Editor.Tree;
using Norvel.Server;

namespace Norvel.Editor.Chapter;

/// <summary>
/// Opens the chapter again when a change can't be saved because of a colleague's change.
/// The author then sees the latest version, and can copy the texts that were not saved.
/// </summary>
partial class EditModeSystem
{
    /// <summary>
    /// Seconds within which several messages become one, and seconds to wait for open requests before the chapter is opened again.
    /// </summary>
    const float Moment = 0.3f, Patience = 5;

    readonly List<string> news = [];

    /// <summary>True while the chapter is being opened again.</summary>
    internal bool IsLeaving { get; private set; }

    static List<ExerciseModel> Exercises => Application.GetEditorModel()!.selectedChapter!.Exercises;
    static bool IsAsking => Need<EditorPopupsView>().IsOpen || DataBaseManager.HasSessionEnded;

    /// <summary>
    /// Called when a colleague's change prevents a save. This is no conflict if the author
    /// is deleting the record or has chosen another exercise kind for its question.
    /// </summary>
    void OnOutdated(AppModel inRecord)
    {
        var exercise = Exercises.Find(exercise => exercise == inRecord || exercise.Questions.Exists(Holds));
        var question = exercise?.Questions.Find(Holds);
        if (exercise == null || desk.IsGoing(exercise) || desk.IsGoing(inRecord) || question != null && (desk.IsGoing(question) || question != inRecord && IsChangingTemplate(question))) return;
        OpenAnew();

        bool Holds(QuestionModel inQuestion) => inQuestion == inRecord || inQuestion.Fields.Contains(inRecord);
    }

    /// <param name="inNews">The message that the author gets in the reopened chapter.</param>
    internal void OpenAnew(string inNews = EditorPopUpText.Changed)
    {
        // Several responses may report the same conflict.
        if (IsLeaving) return;
        IsLeaving = true;
        StartRoutine(Leave(inNews));
    }

    IEnumerator Leave(string inNews)
    {
        // The author first answers the message that is open.
        while (IsAsking) yield return null;
        StartRoutine(Lock());
        var models = Application.GetEditorModel()!;
        (models.news, models.lastQuestion) = (inNews, SelectedQuestion?.id ?? 0);
        Need<PermanentUIPanel>().EndEdit();
        // Waits for records that are being created, moved or deleted, because opening the chapter again would cancel these requests.
        for (var until = Host.Clock.Seconds + Patience; IsAsking || desk.Unsaved > desk.Refused && Host.Clock.Seconds < until;) yield return null;
        desk.ForgetAll();
        var chapter = models.selectedChapter!;
        Need<KeptWork>().Send(chapter.id, mayOpen =>
        {
            if (mayOpen) Need<LoadingEditorDataSystem>().LoadExercises(chapter, opened =>
            {
                if (opened != null) MainEditorPanel.GoIn(opened);
                else PermanentUIPanel.OpenTree();
            });
            else
            {
                Records.Unlock(chapter.id);
                PermanentUIPanel.OpenTree();
            }
        });
    }

    /// <summary>Locks the screen, whose content is about to be replaced. Only messages can still be answered.</summary>
    static IEnumerator Lock()
    {
        for (; ; )
        {
            Application.Interactive = IsAsking;
            yield return null;
        }
    }

    internal void ShowNews(string inNews)
    {
        news.Add(inNews);
        OfferWords();
    }

    /// <summary>Shows all collected news in one message, together with the unsaved texts that the author can copy.</summary>
    void OfferWords()
    {
        CancelCall(nameof(TellAll));
        CallLater(nameof(TellAll), TellAll, Moment);
    }

    void TellAll()
    {
        // The reopened chapter will show the messages.
        if (IsLeaving) return;
        if (IsAsking)
        {
            OfferWords();
            return;
        }
        var (told, own) = (string.Join("\n\n", news.Distinct()), LostWords.Waiting);
        news.Clear();
        if (own.Count > 0) Offer(told, own);
        else if (told.Length > 0) Need<EditorPopupsSystem>().QuickInfo(told);
    }

    void Offer(string inNews, List<string> inWords)
    {
        Need<EditorPopupsSystem>().YesOrNoInfo($"{inNews}\nYour own words:\n{Quotation.Of(inWords)}\nCopy them, to paste them elsewhere? Otherwise they are lost.".Trim(), () =>
        {
            // If the clipboard still holds texts that were copied here before, the new ones are added
            // to them. Line breaks are ignored in the comparison, because some systems change them.
            var models = Application.GetEditorModel()!;
            var isThere = models.copied.Length > 0 && Host.ReadClipboard().ReplaceLineEndings() == models.copied.ReplaceLineEndings();
            models.copied = string.Join('\n', isThere ? inWords.Prepend(models.copied) : inWords);
            Host.WriteClipboard(models.copied);
            Answered();
        }, Answered, inYesIsHarmless: true);

        void Answered()
        {
            LostWords.Drop(inWords);
            if (LostWords.Waiting.Count > 0) OfferWords();
        }
    }
}
