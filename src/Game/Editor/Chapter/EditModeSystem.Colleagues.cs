using System.Collections;
using Norvel.App;
using Norvel.Editor.Tree;
using Norvel.Server;

namespace Norvel.Editor.Chapter;

/// <summary>
/// Where a colleague was first in the same place, has deleted it or has given its question another template, the chapter is opened anew.
/// Its author sees all as it stands by now, and may take the own words along.
/// </summary>
partial class EditModeSystem
{
    /// <summary>Seconds in which several messages become one, and for what is still on its way.</summary>
    const float Moment = 0.3f, Patience = 5;

    readonly List<string> news = [];

    /// <summary>The chapter is being opened anew.</summary>
    internal bool IsLeaving { get; private set; }

    static List<ExerciseModel> Exercises => Application.GetEditorModel()!.selectedChapter!.Exercises;
    static bool IsAsking => Need<EditorPopupsView>().IsOpen || DataBaseManager.HasSessionEnded;

    /// <summary>What its author has just deleted is no conflict, nor are the fields of the former template.</summary>
    void OnOutdated(AppModel inRecord)
    {
        var exercise = Exercises.Find(exercise => exercise == inRecord || exercise.Questions.Exists(Holds));
        var question = exercise?.Questions.Find(Holds);
        if (exercise == null || desk.IsGoing(exercise) || desk.IsGoing(inRecord) || question != null && (desk.IsGoing(question) || question != inRecord && choices.ContainsKey(question))) return;
        OpenAnew();

        bool Holds(QuestionModel inQuestion) => inQuestion == inRecord || inQuestion.Fields.Contains(inRecord);
    }

    /// <param name="inNews">What the author reads then.</param>
    internal void OpenAnew(string inNews = EditorPopUpText.Changed)
    {
        // Several answers may tell of the same.
        if (IsLeaving) return;
        IsLeaving = true;
        StartRoutine(Leave(inNews));
    }

    IEnumerator Leave(string inNews)
    {
        // What the author is reading or asked at this moment comes first.
        while (IsAsking) yield return null;
        StartRoutine(Lock());
        var models = Application.GetEditorModel()!;
        (models.news, models.lastQuestion) = (inNews, SelectedQuestion?.id ?? 0);
        Need<PermanentUIPanel>().EndEdit();
        // What is being made, moved or deleted would be given up.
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

    /// <summary>Nobody writes in what is about to be replaced.</summary>
    static IEnumerator Lock()
    {
        for (; ; )
        {
            Application.Interactive = IsAsking;
            yield return null;
        }
    }

    internal void Tell(string inNews)
    {
        news.Add(inNews);
        OfferWords();
    }

    /// <summary>Together with the news.</summary>
    void OfferWords()
    {
        CancelCall(nameof(TellAll));
        CallLater(nameof(TellAll), TellAll, Moment);
    }

    void TellAll()
    {
        // The next screen offers them.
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
            // The last words that were copied may still be waiting there for their place. Some systems have line ends of their own.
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
