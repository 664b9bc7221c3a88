using Norvel.Engine;
using Norvel.Pet.Figure;
using Norvel.Ui;
using SkiaSharp;

namespace Norvel.Play.Hud;

partial class PlayableExercisePanel
{
    /// <summary>Of the card's middle above the middle of the screen.</summary>
    const float Lift = 4;

    public static PlayableExercisePanel Build(Builder inScene)
    {
        var panel = inScene.Add<PlayableExercisePanel>("PlayableExercise").Fill();
        panel.Canvas.Order = Order;
        var inside = panel.Inside();
        panel.blurEffect = inside.Box("Dark", Look.Scrim).Fill().Hidden();
        panel.previousExercise = inside.Tool("PreviousExercise", PlayLanguage.Arrow(false)).From(Anchor.Left, 40, Lift);
        panel.nextExercise = inside.Tool("NextExercise", PlayLanguage.Arrow(true)).From(Anchor.Right, -40, Lift);

        var group = inside.Group("Playable").Size(1584, 704).At(Anchor.Center, 0, Lift);
        panel.playableGroup = group.Rect;
        var card = group.Inside().Card("Card", 40, inFloats: true).Fill();
        panel.templateHolder = card.Inside().Group("Template").Fill().Rect;
        panel.questionHeader = QuestionHeader.Build(card.Inside());
        panel.BuildBrokenMessage(card.Inside());
        panel.exerciseLock = card.Inside().Box("Lock", SKColors.Transparent).Fill().Hidden();

        panel.skipTutorialBtn = inside.Push("MyTurn", PlayLanguage.Text("PlayMyTurn"), Look.Primary, Look.Huge).Size(540, 128).At(Anchor.Bottom, 0, 36).Hidden();
        ValidationButton.AddArrow(panel.skipTutorialBtn);
        return panel;
    }

    void BuildBrokenMessage(Builder inCard)
    {
        var message = inCard.Group("Broken").Fill().Hidden();
        brokenMessage = message.Object;
        brokenTumbo = message.Inside().Tumbo("Tumbo").Size(330, 346).At(Anchor.Top, 0, -84);
        message.Inside().Text("Text", PlayLanguage.Text("PlayQuestionBroken"), 44, 700, Look.Ink).Size(1200, 140).At(Anchor.Bottom, 0, 80);
    }
}
