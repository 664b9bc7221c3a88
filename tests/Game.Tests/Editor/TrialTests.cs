using Norvel.App;
using Norvel.Data;
using Norvel.Editor.Chapter;
using Norvel.Editor.Trial;
using Norvel.Engine;
using Norvel.Exercises.Pieces;
using Norvel.Presentation;

namespace Norvel.Tests;

/// <summary>Authors play what they write.</summary>
public class TrialTests
{
    static DesignModeSystem Trial => Application.GetSystem<DesignModeSystem>()!;
    static MenuSystem Menu => Application.GetSystem<MenuSystem>()!;
    static ChapterModel Chapter => Application.GetEditorModel()!.selectedChapter!;
    static QuestionModel? Chosen => Menu.QuestionHolder?.Model;

    static void Try(GameSession inGame)
    {
        inGame.Tap("Try it");
        WaitForQuestion(inGame);
    }

    static void WaitForQuestion(GameSession inGame)
    {
        inGame.WaitFor(() => Trial.Stage?.Template is { IsReady: true } && inGame.Find("AnswersTransition") == null, "a question to answer");
        inGame.Pass(0.3f);
    }

    static void Answer(GameSession inGame, bool inRight)
    {
        WaitForQuestion(inGame);
        PlaySession.Give(inGame, Trial.Stage.Template!.Object, inRight);
        inGame.Tap("Validate");
    }

    /// <summary>All that saving would send, and what only the program keeps.</summary>
    static List<string> Content() =>
    [
        .. from exercise in Chapter.Exercises
           from question in exercise.Questions
           from record in (AppModel[])[exercise, question, .. question.Fields]
           select $"{record.GetType().Name} {record.GetId()} {exercise.index} {exercise.score?.stars} {question.state} {string.Join("|", record.ToForm().Select(static pair => pair.Key + "=" + pair.Value))} {record.ToJson()}"
    ];

    [Fact]
    public void AnExerciseIsPlayedLikeAPupilWouldAndNothingOfItStays()
    {
        using var game = WritingTests.Open("Year 3", "Français", "Lecture", "Au bord de la rivière");
        var (before, requests) = (Content(), game.Server.Requests().Count);
        Try(game);
        game.Picture("trial-phrases");
        foreach (var screen in (string[])["TryAgain", "TryAgain", "ShowAnswer"])
        {
            Answer(game, false);
            game.Pass(1.5f);
            game.Picture("trial-" + screen);
            Assert.Null(game.Find("Try it"));
            game.Tap(screen);
        }
        game.Pass(1);
        game.Picture("trial-answer");
        game.Tap("Validate");
        Answer(game, false);
        game.Tap("TryAgain");
        Answer(game, true);
        game.Tap("Continue");
        Answer(game, true);
        game.Pass(3);
        game.Picture("trial-message");
        game.Tap("Continue");

        // The next exercise begins with gaps.
        WaitForQuestion(game);
        Assert.Equal((Chapter.Exercises[1], 31), (Chapter.Exercises.Find(e => e.Questions.Contains(Trial.Stage.Question!)), Trial.Stage.Question!.templateId));
        game.Tap(game.Host.Scenes.Active.GetAll<Play.Hud.BubbleItem>().Last());
        Answer(game, true);
        game.Pass(3);
        game.Picture("trial-result");
        game.Tap("Replay");
        WaitForQuestion(game);
        game.Picture("trial-gaps");
        game.Tap("Edit");
        game.WaitFor(() => game.Find("Frame") == null, "the form");
        game.Pass(0.5f);
        game.Picture("trial-over");
        Assert.Equal(Chapter.Exercises[1].Questions[0], Chosen);
        Assert.Equal(before, Content());
        Assert.Equal(requests, game.Server.Requests().Count);
    }
}
