using Norvel.Exercises;
using Norvel.Ui;

namespace Norvel.Play.Hud;

partial class PlayableExercisePanel
{
    /// <summary>The distance of the card's centre above the centre of the screen.</summary>
    const float Lift = 4;

    public static PlayableExercisePanel Build(Builder inScene)
    {
        var panel = inScene.Add<PlayableExercisePanel>("PlayableExercise").Fill();
        panel.Canvas.Order = Order;
        var (inside, reading) = (panel.Inside(), Reading.Chapter);
        panel.blurEffect = inside.Box("Dark", Look.Scrim).Fill().Hidden();
        panel.previousExercise = inside.Tool("PreviousExercise", reading.Back).At(reading, Anchor.Left, 40, Lift);
        panel.nextExercise = inside.Tool("NextExercise", reading.Onward).At(reading, Anchor.Right, -40, Lift);

        var group = PlaceGroup(inside.Group("Playable"));
        panel.playableGroup = group.Rect;
        panel.card = QuestionCard.Build(group.Inside()).Fill();

        panel.skipTutorialBtn = ValidationButton.BuildTutorialEnd(inside, "MyTurn");
        panel.skipTutorialBtn.IsWayOut = true;
        return panel;
    }

    static CanvasGroup PlaceGroup(CanvasGroup inGroup) => inGroup.At(Anchor.Center).Size(1584, 704).At(Anchor.Center, 0, Lift);
}
