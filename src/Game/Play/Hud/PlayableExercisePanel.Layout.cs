using Norvel.App;
using Norvel.Exercises;
using Norvel.Ui;

namespace Norvel.Play.Hud;

partial class PlayableExercisePanel
{
    /// <summary>The distance of the card's centre above the centre of the screen.</summary>
    const float Lift = 4;
    const float CardHeight = 704, LargestScale = 1.16f;
    /// <summary>The height of the screen that the card leaves free when it grows.</summary>
    const float Around = 420;

    public static PlayableExercisePanel Build(Builder inScene)
    {
        var panel = inScene.Add<PlayableExercisePanel>("PlayableExercise").Fill();
        panel.Canvas.Order = Order;
        var (inside, reading) = (panel.Inside(), Reading.Chapter);
        panel.blurEffect = inside.Box("Dark", Look.Scrim).Fill().Hidden();
        panel.previousExercise = inside.Tool("PreviousExercise", reading.Back);
        panel.nextExercise = inside.Tool("NextExercise", reading.Onward);

        var group = inside.Group("Playable");
        panel.playableGroup = group.Rect;
        panel.card = QuestionCard.Build(group.Inside()).Fill();

        panel.skipTutorialBtn = ValidationButton.BuildTutorialEnd(inside, "MyTurn");
        panel.skipTutorialBtn.IsWayOut = true;
        return panel;
    }

    /// <summary>Returns the scale of the question card. It is 1 on a screen of 16:9 and grows on taller screens.</summary>
    internal static float CardScale(AppPanel inPanel) =>
        Math.Clamp((inPanel.Host.Display.ScreenOf(inPanel.Object).Size.Y - Around) / CardHeight, 1, LargestScale);

    void Arrange()
    {
        var (reading, scale) = (Reading.Chapter, CardScale(this));
        // While the pupil has zoomed into the question, the card is in another panel.
        if (playableGroup.Parent == Rect) playableGroup.Object.Get<CanvasGroup>()!.At(Anchor.Center).Size(1584, CardHeight).At(Anchor.Center, 0, Lift).Scaled(scale);
        // A larger card leaves no room for the buttons beside it.
        previousExercise.At(reading, scale > 1 ? Anchor.LowerLeft : Anchor.Left, 40, scale > 1 ? 56 : Lift);
        nextExercise.At(reading, scale > 1 ? Anchor.LowerRight : Anchor.Right, -40, scale > 1 ? 56 : Lift);
    }
}
