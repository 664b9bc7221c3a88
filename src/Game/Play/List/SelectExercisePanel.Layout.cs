/*
 * Builds the screen of the list once: the titles at the top, the results and Tumbo on one side,
 * and on the other a card with the progress, the tiles and the way on to more chapters. Most
 * positions go through the chapter's reading direction, so that the sides follow it. The texts and
 * the arrangement of the tiles come later, from Initialize, UpdateVisuals and UpdateGeneralLayout.
 */
using Norvel.Figure;
using Norvel.Play.Hud;
using Norvel.Ui;
using Norvel.Ui.Scenery;

namespace Norvel.Play.List;

partial class SelectExercisePanel
{
    public static SelectExercisePanel Build(Builder inScene)
    {
        var panel = inScene.Add<SelectExercisePanel>("ExerciseList").Fill();
        panel.Canvas.Order = 5;
        var (inside, reading) = (panel.Inside(), Reading.Chapter);
        inside.Scenery(SceneryKind.Play, PlayLanguage.Subject, reading.FromRight);
        // Blocks presses on everything behind the list.
        inside.Box("Ground", SkiaSharp.SKColors.Transparent).Fill();
        panel.chapterTitle = inside.Text("Title", "", 56, 800, Look.Ink, reading.Start).Size(1480, 80).At(reading, Anchor.UpperLeft, 165, reading.FromRight ? -10 : -20);
        panel.chapterTitle.Overflow = TextOverflow.Shrink;
        panel.subjectTitle = inside.Text("Subject", "", 32, 600, Look.InkSoft, reading.Start).Size(1480, 48).At(reading, Anchor.UpperLeft, 165, reading.FromRight ? -98 : -88);

        // The cards and Tumbo are placed relative to the middle of the screen, so that they stay together on high screens.
        panel.resultsViewer = ResultsViewer.Build(inside).At(reading, Anchor.Left, 48, -256);
        panel.tumbo = inside.Tumbo("Tumbo").Size(340, 357).At(reading, Anchor.Left, 118, 162.5f);

        // DisableResult widens this card to 1920 less a margin on both sides, so it relies on this
        // width and margin.
        panel.card = inside.Card("Card", 40, inFloats: true).Size(CardWidth, 860).At(reading, Anchor.Right, -CardMargin, -62);
        var card = panel.card.Inside();
        // Ends at 48 + 1076 = 1124. The percentage begins at 1304 - 48 - 110 = 1146, so 22 stay
        // free between them.
        panel.chapterProgress = card.Progress("Progress").Size(1076, 28).At(reading, Anchor.UpperLeft, 48, -50);
        panel.chapterProgress.FromRight = reading.FromRight;
        panel.progressPercentage = card.Text("Percent", "", 40, 800, Look.Ink, reading.End).Size(110, 60).At(reading, Anchor.UpperRight, -48, -34);
        panel.emptyChapterText = card.Text("Empty", PlayLanguage.Text("ExerciseListEmpty"), 40, 600, Look.InkSoft).Size(1000, 200).Hidden();

        panel.scroll = card.Scroll("Exercises", reading.FromRight).Fill(18, ListTop, 18, ListBottom);
        // Held at the top edge, with the pivot there too, so that the content grows downwards when
        // UpdateGeneralLayout sets its height.
        panel.scroll.Content.Object.Get<CanvasGroup>()!.Edge(Anchor.Top, 0).Pivot(0.5f, 1);
        var list = panel.scroll.Content.Object.Inside().Add<CustomGridLayout>("List");
        list.alignment = reading.Of(Alignment.UpperLeft);
        list.layout = reading.Layout;
        list.spacing = new(Gap, Gap);
        panel.exerciseList = list;

        // Stays hidden until ShowWayOn shows it and shortens the list by MoreHeight to make room.
        panel.moreChapters = card.Push("More chapters", PlayLanguage.Text("ExerciseListMore"), Look.Primary, Look.Huge).Size(620, Look.Huge.Height).At(Anchor.Bottom, 0, 36).Hidden();
        ValidationButton.AddArrow(panel.moreChapters);
        panel.moreChapters.TakesEnter = true;
        panel.moreChapters.OnClick += static () => Need<InGameControlPanel>().ReturnToSubjects();
        return panel;
    }
}
