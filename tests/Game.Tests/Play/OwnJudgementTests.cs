using Norvel.App;
using Norvel.Data;
using Norvel.Editor.Chapter;
using Norvel.Editor.Trial;
using Norvel.Engine;
using Norvel.Exercises;
using Norvel.Play;
using Norvel.Play.Hud;
using Norvel.Play.OwnJudgement;
using Norvel.Ui;
using static Norvel.Tests.PlaySession;

namespace Norvel.Tests;

/// <summary>Exercises in which pupils judge their own answers.</summary>
public class OwnJudgementTests
{
    const string Explanation = "Parce qu’il fait froid dehors.";

    static QuestionModel Explain(params string[] inModels) =>
        ExerciseApp.Question(26, (int)ContentLanguage.French, ["imageStaticText|", "text|Pourquoi porte-t-on un manteau en hiver ?", .. inModels.Select(static model => "paragraphetext|" + model)]);

    static QuestionModel Solve() => ExerciseApp.Question(20, (int)ContentLanguage.French, @"text|\frac{36}{3} = 12", "text|Chaque enfant reçoit", "text|12", "textCheckBox|poires|right", "paragraphetext|Je partage 36 poires en 3 parts.");

    static void Write(GameSession inGame, string inField, string inText)
    {
        inGame.Tap(inField);
        inGame.Type(inText);
    }

    static void Judge(GameSession inGame, ManualEvaluationScore inFace)
    {
        inGame.Tap("TabCorrectAnswer");
        inGame.Tap("TabEvaluateAnswer");
        inGame.Tap(inFace.ToString());
        inGame.Tap("SubmitJudgement");
    }

    [Fact]
    public void PupilsCompareTheirAnswerAndWhatItLacksCostsStars()
    {
        using var play = new PlaySession();
        var game = play.Game;
        play.Open(Exercise(1, Solve(), Explain("Le manteau garde la chaleur du corps.", "Il protège du froid.")), Exercise(2, Solve()));
        game.Tap("Exercise1");
        game.WaitFor(() => game.Find("MyTurn") != null, "the tutorial");
        game.Pass(4);
        game.Picture("judge-tutorial-sum");
        // The second half of a double click must not submit the answer.
        game.Tap("MyTurn", inTimes: 3, inApart: 0.1f);
        game.Pass(1);
        Assert.Null(game.Find("Ok"));
        Write(game, "Approach", "Je partage.");
        Write(game, "TypedResult", "11");
        Write(game, "TypedUnit", "poires");
        game.Picture("judge-sum");
        game.Tap("Validate");
        game.Tap("TryAgain");
        game.Pass(1);
        Write(game, "Approach", "36 : 3 = 12\nC’est tout.");
        Write(game, "TypedResult", "12");
        Write(game, "TypedUnit", "poires");
        game.Tap("Validate", inTimes: 3, inApart: 0.1f);

        // The first time, a hand demonstrates how to judge, and its choices are discarded.
        game.WaitFor(() => game.Find("MyTurnToJudge") != null, "the hand");
        // The hand follows its target when the window changes its size.
        var (size, hand) = (game.Host.Display.PixelSize, Application.GetSystem<TemplatesTutorialSystem>()!.handIndicator.hand);
        game.Host.Resize(1024, 768);
        float Away(string inFrom) => game.Find(inFrom) is { } thing ? (hand.Position - thing.Rect.ToWorld(thing.Rect.Center)).Length() : float.MaxValue;
        game.WaitFor(() => Away("TabCorrectAnswer") < 60, "the hand at the second page");
        game.Host.Resize(size.Width, size.Height);
        game.Pass(9);
        game.Picture("judge-tutorial");
        game.Tap("MyTurnToJudge");
        game.Pass(1);
        game.Picture("judge-mine");
        Assert.False(game.Find("SubmitJudgement")!.Get<Button>()!.Interactable);
        Assert.True(game.Sees("C’est tout."));
        game.Tap("TabEvaluateAnswer");
        game.Tap("VeryGood");
        Assert.False(game.Find("SubmitJudgement")!.Get<Button>()!.Interactable);
        // The page that the pupil has not seen yet is highlighted.
        Assert.Equal(Look.Sun, game.Find("TabCorrectAnswer")!.Get<Button>()!.Dress().Colours.Face);
        game.Picture("judge-page-missing");
        Judge(game, ManualEvaluationScore.Pass);
        game.Tap("Continue");

        // Opening another question closes the judgement, and nothing is counted.
        game.WaitFor(() => game.Find("MyTurn") != null, "the tutorial");
        game.Tap("MyTurn");
        game.Pass(1);
        Assert.Equal(1, play.Play.ScoreNumberOfMistakes);
        Write(game, "Answer", Explanation);
        game.Picture("judge-explain");
        game.Tap("Validate");
        game.Tap("TabCorrectAnswer");
        game.Tap("Page2");
        game.Pass(1);
        game.Picture("judge-model");
        Assert.True(game.Sees("Il protège du froid."));
        game.Tap(game.Host.Scenes.Active.GetAll<BubbleItem>().First());
        game.WaitFor(() => game.Find("Judgement") == null, "the first question");
        game.Pass(1);
        game.Picture("judge-solution");
        game.Tap("Validate");
        game.Pass(1);
        Assert.Equal(QuestionState.InProgress, play.Play.CurrentQuestion!.state);
        Write(game, "Answer", Explanation);
        game.Tap("Validate");

        // Opening the list closes the judgement, too.
        game.WaitFor(() => game.Find("Judgement") != null, "the judgement");
        game.Tap("List");
        game.WaitFor(() => game.Find("ExerciseList") != null, "the list");
        game.Pass(1);
        Assert.Null(game.Find("Judgement"));
        Assert.False(play.Score(1).isDone);
        game.Tap("Exercise1");
        game.WaitFor(() => play.Play.CurrentPlayableTemplate is { IsReady: true } && game.Find("ExerciseList") == null, "the question");
        Write(game, "Answer", Explanation);
        game.Tap("Validate");
        Judge(game, ManualEvaluationScore.VeryGood);
        game.WaitFor(() => game.Find("Continue") != null, "the result");
        // The first of the two judgements costs a star, together with the mistake.
        Assert.Equal((true, 1, 1), (play.Score(1).isDone, play.Score(1).totalMistakes, play.Score(1).stars));
        game.Pass(3);
        game.Picture("judge-result");
    }

    [Fact]
    public void StoryAndQuestionAreSeenAgainWhileTheAnswerIsJudged()
    {
        using var play = new PlaySession();
        var game = play.Game;
        var question = Explain("Le manteau garde la chaleur du corps.");
        question.situation = new SituationModel { title = "En hiver", text = "Dehors, il neige." };
        question.situation.CountParts();
        game.Host.Settings.Set(play.Models.playerPrefKeys.templateTutorialKey, "[26,1001,1002]");
        play.Open(Exercise(1, question), Exercise(2, Solve()));
        game.Tap("Exercise1");
        game.WaitFor(() => play.Play.CurrentPlayableTemplate is { IsReady: true }, "the question");
        ReadSituation(game);
        Write(game, "Answer", Explanation);
        game.Tap("Validate");
        game.Tap("TabCorrectAnswer");

        game.Tap("Story");
        game.Pass(1);
        game.Picture("judge-story");
        game.Tap("CloseSituation");
        game.Tap("Zoom");
        game.Pass(1);
        game.Picture("judge-zoom");
        Assert.Null(game.Find("Judgement"));
        // The answer can't be changed while the pupil judges it.
        Assert.True(Application.GetPanel<PlayableExercisePanel>()!.card.exerciseLock.Object.Active);
        game.Tap("ZoomClose");

        game.Tap("TabEvaluateAnswer");
        game.Tap(nameof(ManualEvaluationScore.Bad));
        game.Tap("SubmitJudgement");
        game.WaitFor(() => game.Find("Continue") != null, "the result");
        // A pupil who judges the answer as bad gets fewer stars, but no mistake is counted.
        Assert.Equal((0, 1), (play.Score(1).totalMistakes, play.Score(1).stars));
        Assert.Contains("Exercice 1 terminé", game.Texts);
    }

    /// <summary>The judgement covers the question in every window. The zoom has a scale of its own.</summary>
    [Fact]
    public void QuestionAndJudgementGrowInATallWindow()
    {
        using var play = new PlaySession();
        var game = play.Game;
        game.Host.Settings.Set(play.Models.playerPrefKeys.templateTutorialKey, "[26,1002]");
        play.Open(Exercise(1, Explain("Le manteau garde la chaleur du corps.")));
        game.Tap("Exercise1");
        game.WaitFor(() => play.Play.CurrentPlayableTemplate is { IsReady: true }, "the question");
        var question = Application.GetPanel<PlayableExercisePanel>()!.card.Rect;
        game.Host.Resize(1024, 768);
        game.Tap("Zoom");
        game.WaitFor(() => game.Find("ZoomClose") != null, "the zoom");
        Assert.Equal(1.5f, question.WorldScale.X, 2);
        game.Host.Resize(1280, 800);
        Assert.Equal(1.5f, question.WorldScale.X, 2);
        game.Tap("ZoomClose");
        Write(game, "Answer", Explanation);
        game.Tap("Validate");
        game.WaitFor(() => game.Find("Judgement") != null, "the judgement");
        var judgement = game.Find("Judgement")!.Rect;
        foreach (var (width, height, scale) in new[] { (1280, 800, 1.108f), (1024, 768, 1.16f), (1280, 720, 1) })
        {
            game.Host.Resize(width, height);
            Assert.Equal((scale, scale), (MathF.Round(question.WorldScale.X, 3), MathF.Round(judgement.WorldScale.X, 3)));
            Assert.Equal(question.ToWorld(question.Min), judgement.ToWorld(judgement.Min));
        }
    }

    /// <summary>
    /// In kind 26 the pupil's text stays visible beside the model answer, in kind 20 the solution replaces it. The second round checks that the
    /// template can be used again.
    /// </summary>
    [Theory]
    [InlineData(26, (int)ContentLanguage.Arabic, "لأن الجو بارد")]
    [InlineData(26, (int)ContentLanguage.English, "It is cold.")]
    [InlineData(20, (int)ContentLanguage.English, "36 : 3\n= 12;12;pears")]
    [InlineData(20, (int)ContentLanguage.Arabic, "أَقْسِمُ;12;")]
    public void TheSolutionShowsTheModelAnswer(int inTemplate, int inLanguage, string inTyped)
    {
        using var app = new ExerciseApp();
        var question = app.Course.FirstOrDefault(question => question.templateId == inTemplate && question.languageId == inLanguage)
            ?? ExerciseApp.Question(inTemplate, inLanguage, @"text|\frac{36}{3} = 12", "text|نَصيبُ كُلِّ طِفْلٍ", "text|12", "textCheckBox|إِجّاصَةً", "paragraphetext|أَقْسِمُ.");
        ExerciseApp.Fixed(question);
        app.ShowPictures(question);
        for (var round = 0; round < 2; round++)
        {
            var template = app.Open(question)!;
            var name = $"free-{inTemplate}-{inLanguage}-";
            var fields = template.Object.GetAll<TypedAnswer>().ToList();
            Assert.False(template.IsFinished());
            foreach (var (field, text) in fields.Zip(inTyped.Split(';')))
            {
                app.Tap(field);
                app.Host.Keyboard.Focused!.OnText(text);
            }
            app.Pass(0.1f);
            app.Picture(name + "typed");
            Assert.True(template.IsFinished() && template.GetResult());
            Assert.Equal(inTyped.Split(';')[0], template.GetUserAnswer());
            template.ShowCorrectAnswer();
            app.Pass(0.4f);
            app.Picture(name + "answer");
            var isSeen = template.Object.GetAll<Text>().Select(static text => text.Value).ToList();
            Assert.Contains(inTemplate == 26 ? template.GetCorrectAnswers()[0] : question.Fields[0].textA, isSeen);
            Assert.Equal(inTemplate == 26, isSeen.Contains(inTyped.Split(';')[0]));
            template.RestartTemplate();
            Assert.False(template.IsFinished());
        }
        Assert.Empty(app.Problems);
    }

    [Fact]
    public void AuthorsJudgeTheirOwnAnswersTooAndNothingIsKept()
    {
        using var game = WritingTests.Open("Year 5", "اللغة العربية", "القواعد", "ورشة الجُمل");
        var questions = Application.GetEditorModel()!.selectedChapter!.Exercises.SelectMany(static exercise => exercise.Questions);
        var question = questions.First(static question => question.templateId == 26);
        game.Tap(game.Host.Scenes.Active.GetAll<GroupQuestionButton>().First(entry => entry.Model.Questions.Contains(question)));
        game.Tap("Try it");
        game.WaitFor(static () => Application.GetSystem<DesignModeSystem>()!.Stage?.Template is { IsReady: true }, "the question");
        game.Pass(0.5f);
        Write(game, "Answer", string.Concat(Enumerable.Repeat("لأن الشمس عالية في السماء والنهار طويل. ", 12)));
        game.Picture("judge-trial-typed");
        game.Tap("Validate");
        game.WaitFor(() => game.Find("Judgement") != null, "the judgement");
        game.Pass(1);
        game.Picture("judge-trial-mine");
        Assert.Null(game.Find("Try it"));
        Judge(game, ManualEvaluationScore.Bad);
        game.WaitFor(() => game.Find("Continue") != null, "the result");
        game.Pass(1);
        game.Picture("judge-trial-result");
        Assert.Equal((QuestionState.InProgress, null), (question.state, game.Find("Judgement")));
    }
}
