/*
 * Builds the card that shows an exam's result and keeps its parts in the panel's fields. Build
 * leaves the changing texts empty; BindData fills them for each result and calls ShowLabel for the
 * small label above the title. Most places follow the reading direction of the chapter, so the
 * stars stand where a line begins and the percentage where it ends.
 */
using Norvel.Figure;
using Norvel.Play.Hud;
using Norvel.Play.List;
using Norvel.Ui;
using Norvel.Ui.Scenery;

namespace Norvel.Play.Exam;

partial class ExamResultPanel
{
    const int Order = 12;
    const float Width = 965, Height = 873, Edge = 56, ButtonWidth = 420;

    public static ExamResultPanel Build(Builder inScene)
    {
        var panel = inScene.CardScreen<ExamResultPanel>("ExamResult", Order, Width, Height);
        var (inside, reading) = (panel.Card.Inside(), Reading.Chapter);
        panel.tumbo = inside.Tumbo("Tumbo").Size(226, 237).At(Anchor.Top, 0, 168);
        panel.tumbo.Object.Find("shadow")!.Active = false;
        panel.tumbo.TakesTaps = false;
        panel.label = inside.Box("Label", Look.Sand, 26).Untouchable().Size(120, 52).At(Anchor.Top, 0, -72);
        panel.labelText = panel.label.Inside().Text("Text", "", 28, 700, Look.InkSoft).Fill(16, 0, 16, 0);
        panel.Title.At(Anchor.Top, 0, -128);

        // The star and its count share this group, so BindData can hide both at once when the
        // chapter has no stars to earn.
        panel.stars = inside.Group("Stars").Size(376, 70).At(reading, Anchor.UpperLeft, Edge, -238).Object;
        panel.stars.Inside().Image("Star", inScene.Host.Pictures.Get("star")).Size(62, 62).At(reading, Anchor.Left).Untouchable();
        panel.starsCounter = panel.stars.Inside().Text("Number", "", 48, 800, Look.Ink, reading.Start).Size(300, 70).At(reading, Anchor.Left, 76);
        panel.progressPercentage = inside.Text("Percent", "", 48, 800, Look.Ink, reading.End).Size(240, 70).At(reading, Anchor.UpperRight, -Edge, -238);
        var bar = inside.Progress("Progress").Edge(Anchor.Top, 36, Edge, Edge, 322);
        bar.FromRight = reading.FromRight;
        panel.progressBarAnimator = bar.Animated();
        panel.doneExercisesField = Row(0, null, "ExerciseListExercises");
        panel.nbMistakesField = Row(1, "pencil", "ExerciseListMistakes");
        panel.timeField = Row(2, "stopwatch", "ExerciseListTime");

        // Two buttons of 420 and two margins of 48 take 936 of the card's 965, which leaves a gap
        // of 29 between them.
        panel.resetExerciseButton = inside.Push("ExamAgain", PlayLanguage.Text("ExamReset"), Look.White).Framed().Size(ButtonWidth, Look.Large.Height).At(reading, Anchor.LowerLeft, 48, 48);
        panel.resetExerciseButton.Dress().ShowGlyph("retry", inReading: reading);
        // The lamps sit inside the button, because ShowWaiting swaps them with its glyph and text.
        panel.waiting = panel.resetExerciseButton.Inside().BusyLamps(inRadius: 14).At(Anchor.Center);
        panel.closeButton = inside.Push("ExamFinish", PlayLanguage.Text("ExamFinish"), Look.Primary).LeadsOut().Size(ButtonWidth, Look.Large.Height).At(reading, Anchor.LowerRight, -48, 48);
        ValidationButton.AddArrow(panel.closeButton);
        return panel;

        // The rows begin 97 apart but are 98 high, so neighbours overlap by 1: they start at 386,
        // 483 and 580.
        ResultsFields Row(int inPlace, string? inPicture, string inTextId) => ResultsFields.Build(inside, inPicture, inTextId).Edge(Anchor.Top, 98, Edge, Edge, 386 + 97 * inPlace);
    }

    /// <summary>Shows a label above the title, which tells the pupil if the exam has ended because its time ran out.</summary>
    void ShowLabel(bool inIsTimeUp)
    {
        labelText.Value = PlayLanguage.Text(inIsTimeUp ? "PlayTimeUp" : "CorrectionExamLabel");
        (label.Color, labelText.Color) = inIsTimeUp ? (Look.SunPale, Look.Ink) : (Look.Sand, Look.InkSoft);
        // Must follow the new text, whose width it reads. Of the 44 added, 32 are the text's
        // margins of 16 on either side.
        label.Width(labelText.PreferredWidth + 44);
    }
}
