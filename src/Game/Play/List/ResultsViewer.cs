using System.Globalization;
using Norvel.App;
using Norvel.Data;
using Norvel.Engine;
using Norvel.Ui;

namespace Norvel.Play.List;

/// <summary>What the pupil has reached in the chapter: exercises, mistakes, stars, time.</summary>
public sealed class ResultsViewer : SceneBehaviour
{
    public ChapterModel? selectedChapter;
    public Text doneExercisesField = null!, nbMistakesField = null!, collectedStarsField = null!, timeField = null!;

    public static ResultsViewer Build(Builder inInside)
    {
        var card = inInside.Card("Results", 40, inFloats: true).Size(480, 472);
        var viewer = card.Object.Add<ResultsViewer>();
        var pictures = inInside.Host.Pictures;
        viewer.doneExercisesField = viewer.Row(0, null, "ExerciseListExercises");
        viewer.nbMistakesField = viewer.Row(1, pictures.Get("pencil"), "ExerciseListMistakes");
        viewer.collectedStarsField = viewer.Row(2, pictures.Get("star"), "ExerciseListStars");
        viewer.timeField = viewer.Row(3, pictures.Get("stopwatch"), IsExam ? "ExerciseListTimeLeft" : "ExerciseListTime");
        return viewer;
    }

    static bool IsExam => (PermanentController.GetModels() as PlayerModels)?.selectedChapter?.ChapterCategory == ChapterCategories.Exam;

    Text Row(int inPlace, Picture? inPicture, string inTextId)
    {
        var row = this.Inside().Group("Row" + inPlace).Edge(Anchor.Top, 98, 36, 36, 40 + 98 * inPlace).Inside();
        var reading = Reading.Chapter;
        var icon = row.Image("Picture", inPicture).Size(54, 54).At(reading, Anchor.Left).Untouchable();
        if (inPicture == null)
        {
            icon.Ground = Look.Leaf;
            icon.Corner = 27;
            row.Image("Tick", Host.Pictures.Glyph("check", Look.Paper)).Size(38, 38).At(reading, Anchor.Left, 8).Untouchable();
        }
        row.Text("Title", PlayLanguage.Text(inTextId), 32, 600, Look.InkSoft, reading.Start).Size(220, 60).At(reading, Anchor.Left, 72).Overflow = TextOverflow.Shrink;
        return row.Text("Value", "", 38, 800, Look.Ink, reading.End).Size(180, 60).At(reading, Anchor.Right);
    }

    public void UpdateChapterResult()
    {
        if (selectedChapter is not { } chapter) return;
        var exercises = chapter.PlayableExercises;
        doneExercisesField.Value = Text($"{exercises.Count(static e => e.IsDone)}/{exercises.Count}");
        nbMistakesField.Value = Text($"{exercises.Sum(static e => e.score?.totalMistakes ?? 0)}");
        collectedStarsField.Value = Text($"{exercises.Sum(static e => e.score?.stars ?? 0)}/{chapter.totalStars}");
        var spent = Application.GetSystem<ScoreSubmitSystem>()?.TotalChapterTime ?? chapter.totalTime;
        var shown = TimeSpan.FromSeconds(IsExam ? Math.Max(0, chapter.chapterTime - spent) : spent);
        timeField.Value = shown.TotalHours >= 1 ? Text($"{(int)shown.TotalHours}:{shown.Minutes:00}:{shown.Seconds:00}") : Text($"{shown.Minutes}:{shown.Seconds:00}");
    }

    static string Text(FormattableString inText) => inText.ToString(CultureInfo.InvariantCulture);

    public override void ReleaseReferences() => selectedChapter = null;
}
