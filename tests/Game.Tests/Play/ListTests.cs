using Norvel.Data;
using Norvel.Engine;

namespace Norvel.Tests;

public class ListTests
{
    [Theory]
    [InlineData(1)]
    [InlineData(2)]
    [InlineData(20)]
    public void NothingIsCutOffHoweverManyExercisesThereAre(int inExercises)
    {
        using var session = new PlaySession();
        var game = session.Game;
        session.Open([.. Enumerable.Range(1, inExercises).Select(static id => PlaySession.Exercise(id, ExerciseApp.Question(1, (int)ContentLanguage.French, "textCheckBox|A|right", "textCheckBox|B")))]);
        game.Pass(1);
        game.Picture("list-" + inExercises);
        RectTransform window = game.Find("Exercises")!.Rect, frame = game.Find("Now")!.Rect;
        Assert.True(frame.ToWorld(frame.Max).Y <= window.ToWorld(window.Max).Y, "The frame of the next exercise reaches out of the list");

        game.Tap("Exercise" + inExercises);
        game.WaitFor(() => game.Find("Exercise")?.Find("Number") != null, "the exercise");
        game.Pass(0.5f);
        game.Picture("badge-" + inExercises);
        var number = game.Find("Exercise")!.Find("Number")!.Get<Text>()!;
        Assert.Equal(inExercises.ToString(), number.Value);
        Assert.True(number.PreferredHeight < 2 * number.Size, "The number has two rows");
    }
}
