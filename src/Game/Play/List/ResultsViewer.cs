/*
 * Builds four rows on a card and fills them from selectedChapter, which SelectExercisePanel sets
 * when it is initialized and SelectExerciseSystem replaces when an exam begins again.
 * UpdateChapterResult adds up the exercises' scores anew on each call, so it has to be called
 * after a score changes. In an exam the last row shows the time left instead of the time spent.
 */
using System.Globalization;
using Norvel.App;
using Norvel.Ui;

namespace Norvel.Play.List;

/// <summary>Shows what the pupil has reached in the chapter: exercises, mistakes, stars and time.</summary>
public sealed class ResultsViewer : SceneBehaviour
{
    static readonly SkiaSharp.SKColor timeLeft = new(0xFFFFF3D4);

    public ChapterModel? selectedChapter;
    public ResultsFields doneExercisesField = null!, nbMistakesField = null!, collectedStarsField = null!, timeField = null!;

    public static ResultsViewer Build(Builder inInside)
    {
        var card = inInside.Card("Results", 40, inFloats: true).Size(480, 472);
        var viewer = card.Object.Add<ResultsViewer>();
        viewer.doneExercisesField = viewer.Row(0, null, "ExerciseListExercises");
        viewer.nbMistakesField = viewer.Row(1, "pencil", "ExerciseListMistakes");
        viewer.collectedStarsField = viewer.Row(2, "star", "ExerciseListStars");
        viewer.timeField = viewer.Row(3, "stopwatch", IsExam ? "ExerciseListTimeLeft" : "ExerciseListTime");
        // Index 0 puts the light before the picture and the texts, which were built earlier.
        if (IsExam) viewer.timeField.Inside().Box("Light", timeLeft, 20).Fill(-20, 8, -20, 8).Untouchable().Object.SiblingIndex = 0;
        return viewer;
    }

    static bool IsExam => (PermanentController.GetModels() as PlayerModels)?.selectedChapter?.ChapterCategory == ChapterCategories.Exam;

    ResultsFields Row(int inPlace, string? inPicture, string inTextId) => Place(ResultsFields.Build(this.Inside(), inPicture, inTextId), inPlace);

    /// <summary>
    /// Places 0 to 3 begin at 40, 138, 236 and 334. The last row ends at 432, which leaves 40 below
    /// it on the card of 472.
    /// </summary>
    static ResultsFields Place(ResultsFields inRow, int inPlace) => inRow.Edge(Anchor.Top, 98, 36, 36, 40 + 98 * inPlace);

    public void UpdateChapterResult()
    {
        if (selectedChapter is not { } chapter) return;
        var exercises = chapter.PlayableExercises;
        doneExercisesField.Value = Text($"{exercises.Count(static e => e.IsDone)}/{exercises.Count}");
        nbMistakesField.Value = Text($"{exercises.Sum(static e => e.score?.totalMistakes ?? 0)}");
        collectedStarsField.Value = Text($"{exercises.Sum(static e => e.score?.stars ?? 0)}/{chapter.totalStars}");
        // A chapter that consists only of pages has no stars to earn.
        collectedStarsField.Object.Active = chapter.totalStars > 0;
        // The time moves up into the place of the hidden stars, so that no gap stays.
        Place(timeField, chapter.totalStars > 0 ? 3 : 2);
        // Without a ScoreSubmitSystem, the time stored in the chapter is used.
        var spent = Application.GetSystem<ScoreSubmitSystem>()?.TotalChapterTime ?? chapter.totalTime;
        // With 3600 seconds allowed and 3700 spent, an exam shows 0 and not a negative time.
        var shown = TimeSpan.FromSeconds(IsExam ? Math.Max(0, chapter.chapterTime - spent) : spent);
        // 3725 seconds read 01:02:05 in an exam and 1:02:05 elsewhere; 125 seconds outside an exam
        // read 2:05.
        if (IsExam) timeField.Value = ResultsFields.Clock(shown);
        else timeField.Value = shown.TotalHours >= 1 ? Text($"{(int)shown.TotalHours}:{shown.Minutes:00}:{shown.Seconds:00}") : Text($"{shown.Minutes}:{shown.Seconds:00}");
    }

    static string Text(FormattableString inText) => inText.ToString(CultureInfo.InvariantCulture);

    public override void ReleaseReferences() => selectedChapter = null;
}
