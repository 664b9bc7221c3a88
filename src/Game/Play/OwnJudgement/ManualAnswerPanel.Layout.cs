/*
 * Builds the parts of the judging panel once, and places the tabs anew each time data is shown.
 * Build fills the fields that the rest of the class works with, so it must come before Initialize,
 * which takes the first tab and subscribes to the buttons. SetLayout runs from DisplayData,
 * FitCard on enabling and on each resize.
 */
using Norvel.Play.Hud;
using Norvel.Ui;
using SkiaSharp;

namespace Norvel.Play.OwnJudgement;

partial class ManualAnswerPanel
{
    /// <summary>The width of the card without its margins.</summary>
    public const float Inner = 1584 - 2 * Edge;

    const float Edge = 48, TabTop = 40, TabGap = 30;

    public static ManualAnswerPanel Build(Builder inScene)
    {
        var panel = inScene.Add<ManualAnswerPanel>("OwnJudgement").Fill();
        panel.Canvas.Order = Order;
        var inside = panel.Inside();
        panel.blurEffect = inside.Box("Dark", Look.Scrim).Fill().Hidden();
        // The card and the button below it cover those of the question exactly.
        var card = panel.card = inside.Card("Judgement", 40, inFloats: true).Size(1584, 704).At(Anchor.Center, 0, 4);
        card.Object.Add<TabGroup>();
        // The first tab is the one that Initialize selects and a reset opens. Each tab's view
        // needs a page with the same PanelTarget below, or the lookup with First throws.
        panel.panelSelectButtons =
        [
            ManualPanelNavigationButton.Build(card.Inside(), ManualView.UserAnswer, "ManualMyAnswer"),
            ManualPanelNavigationButton.Build(card.Inside(), ManualView.CorrectAnswer, "ManualModel"),
            ManualPanelNavigationButton.Build(card.Inside(), ManualView.EvaluateAnswer, "ManualOpinion")
        ];
        // The field and manualPanels must hold this same object, as its Chosen is what gets
        // submitted.
        panel.evaluation = EvaluateAnswerManualPanel.Build(card.Inside());
        panel.manualPanels = [MyAnswerManualPanel.Build(card.Inside()), CorrectAnswerManualPanel.Build(card.Inside()), panel.evaluation];
        foreach (var page in panel.manualPanels) page.Fill(Edge, 188, Edge, 41);
        panel.exerciseLock = card.Inside().Box("Lock", SKColors.Transparent).Fill().Hidden();
        panel.submitButton = inside.Push("SubmitJudgement", "", Look.Primary, Look.Huge).Size(540, Look.Huge.Height).At(Anchor.Bottom, 0, 36);
        panel.submitButton.Object.Add(new TabGroup { Order = 1 });
        panel.skipTutorialBtn = ValidationButton.BuildTutorialEnd(inside, "MyTurnToJudge");
        panel.skipTutorialBtn.IsWayOut = true;
        return panel;
    }

    void FitCard() => card.Scaled(PlayableExercisePanel.CardScale(this));

    void SetLayout()
    {
        var reading = Reading.Chapter;
        // Gives (1488 - 60) / 3 = 476, so the tabs start at 48, 554 and 1060, and the last ends at
        // 1536, 48 short of the card's width.
        var width = (Inner - 2 * TabGap) / 3;
        foreach (var (place, tab) in panelSelectButtons.Index()) tab.Size(width, 104).At(reading, Anchor.UpperLeft, Edge + place * (width + TabGap), -TabTop);
        submitButton.Dress().Label!.Value = PlayLanguage.Text("PlayCheck");
    }

    /// <summary>Returns the point that the hand touches. It lies near the lower edge, so that the hand doesn't cover the text.</summary>
    internal static System.Numerics.Vector2 LowerEdge(Component inThing) => inThing.Rect.ToWorld(inThing.Rect.Center + new System.Numerics.Vector2(0, inThing.Rect.Min.Y * 0.6f));
}
