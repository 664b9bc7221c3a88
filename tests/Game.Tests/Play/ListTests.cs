using Norvel.Data;
using Norvel.Engine;

namespace Norvel.Tests;

public class ListTests
{
    /// <param name="inNext">The exercise with which the pupil goes on.</param>
    [Theory]
    [InlineData(1, 1)]
    [InlineData(2, 1)]
    [InlineData(20, 1)]
    [InlineData(30, 30)]
    public void NothingIsCutOffHoweverManyExercisesThereAre(int inExercises, int inNext)
    {
        using var session = new PlaySession();
        var game = session.Game;
        var exercises = Enumerable.Range(1, inExercises).Select(static id => PlaySession.Exercise(id, ExerciseApp.Question(1, (int)ContentLanguage.French, "textCheckBox|A|right", "textCheckBox|B"))).ToArray();
        foreach (var done in exercises.Take(inNext - 1)) done.score = new ScoreModel { exerciseId = done.id, isDone = true };
        session.Open(exercises);
        game.Pass(1);
        game.Picture($"list-{inExercises}-{inNext}");
        RectTransform window = game.Find("Exercises")!.Rect, frame = game.Find("Now")!.Rect;
        Assert.True(frame.ToWorld(frame.Max).Y <= window.ToWorld(window.Max).Y && frame.ToWorld(frame.Min).Y >= window.ToWorld(window.Min).Y, "The frame of the next exercise reaches out of the list");

        game.Tap("Exercise" + inExercises);
        game.WaitFor(() => game.Find("Exercise")?.Find("Number") != null, "the exercise");
        game.Pass(0.5f);
        game.Picture("badge-" + inExercises);
        var number = game.Find("Exercise")!.Find("Number")!.Get<Text>()!;
        Assert.Equal(inExercises.ToString(), number.Value);
        Assert.True(number.PreferredHeight < 2 * number.Size, "The number has two rows");
    }

    [Theory]
    [InlineData(2, 2)]
    [InlineData(4, 2)]
    [InlineData(5, 3)]
    [InlineData(12, 5)]
    public void TheListStandsInTheMiddleOfItsCard(int inExercises, int inInRow)
    {
        using var session = new PlaySession();
        session.Open([.. Enumerable.Range(1, inExercises).Select(static id => PlaySession.Exercise(id, ExerciseApp.Question(1, (int)ContentLanguage.French, "textCheckBox|A|right", "textCheckBox|B")))]);
        float Middle(string inName) => session.Game.Find(inName)!.Rect is var rect ? rect.ToWorld(rect.Center).X : 0;
        Assert.Equal(inInRow, Enumerable.Range(1, inExercises).Count(i => session.Game.Find("Exercise" + i)!.Rect.Position.Y == session.Game.Find("Exercise1")!.Rect.Position.Y));
        Assert.Equal(Middle("Card"), (Middle("Exercise1") + Middle("Exercise" + inInRow)) / 2, 1f);
    }
}
