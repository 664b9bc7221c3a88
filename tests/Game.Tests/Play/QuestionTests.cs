using Norvel.App;
using Norvel.Data;
using Norvel.Engine;
using Norvel.Exercises;
using Norvel.Exercises.Pieces;
using Norvel.Play;
using Norvel.Play.Feedback;
using Norvel.Play.Hud;
using Norvel.PopUps;
using Norvel.Shell.Settings;
using Norvel.Ui;
using Norvel.Ui.Scenery;
using static Norvel.Tests.PlaySession;

namespace Norvel.Tests;

/// <summary>Questions as authors may write them, also with mistakes.</summary>
public class QuestionTests
{
    internal static QuestionModel Phrases(params string[] inPhrases) => ExerciseApp.Question(1, (int)ContentLanguage.French, [.. inPhrases.Select(static p => "textCheckBox|" + p)]);

    /// <summary>The keypad appears where it covers neither the question nor the field.</summary>
    [Fact]
    public void TheKeysForTheSecondSumLeaveTheQuestionReadable()
    {
        using var play = new PlaySession();
        var game = play.Game;
        var question = ExerciseApp.Question(119, 10, [.. "Price 35 + 48 83 € Change 100 - 83 17 €".Split(' ').Select(static part => part.Length > 3 ? "parentText|" + part : $"childTextCheckBox|{part}|right")]);
        foreach (var field in question.Fields) (field.isParent, field.isChild, field.parentId) = (field.id is 1 or 7, field.id is not (1 or 7), field.id < 7 ? 1 : 7);
        question.mainQuestion = "How much money does Omar get back when he has paid for all that he needs?";
        game.Host.Settings.Set(play.Models.playerPrefKeys.templateTutorialKey, """{"Items":[119]}""");
        play.Open(Exercise(1, question), Exercise(2, Phrases("A|right", "B")));
        game.Tap("Exercise1");
        game.WaitFor(() => play.Play.Stage.IsShown, "the question");
        game.Pass(1);
        game.Tap(play.Play.Stage.Template!.Object.GetAll<TypedAnswer>().ElementAt(6));
        game.Pass(1);
        game.Picture("keys");
        var keys = play.Play.Stage.Template!.Object.GetAll<Ui.Keyboard.VirtualKeyboardDialog>().Single(static keys => keys.IsOpen).keyboard;
        var title = Application.GetPanel<PlayableExercisePanel>()!.card.questionHeader.Object.GetAll<Text>().First(text => text.Value == question.mainQuestion);
        Assert.True(keys.ToWorld(keys.Min).Y > title.Rect.ToWorld(title.Rect.Center).Y + title.Layout.Size / 2);
        Assert.All(keys.Object.GetAll<Button>(), key => Assert.True(key.Rect.ToWorld(key.Rect.Max).Y < game.Host.Display.ScreenSize.Y));
    }

    /// <summary>The marks stay for a moment; a tap or Enter ends it early.</summary>
    [Theory]
    [InlineData("waits")]
    [InlineData("taps")]
    [InlineData("presses Enter")]
    public void TheMarksOfAWrongAnswerAreSeenBeforeAnythingCoversThem(string inPupil)
    {
        using var play = new PlaySession();
        var game = play.Game;
        play.Open(Exercise(1, Phrases("A|right", "B"), Phrases("A|right", "B")));
        game.Tap("Exercise1");
        play.Answer(false);
        game.Pass(inPupil == "waits" ? 1.8f : 0.5f);
        game.Picture("marks");
        Assert.Null(game.Find("TryAgain"));
        Assert.Contains(play.Play.CurrentPlayableTemplate!.Object.GetAll<PieceDress>(), static piece => piece.State == PieceState.Wrong);
        if (inPupil == "taps") game.Tap("Seen");
        if (inPupil == "presses Enter") game.Press(Key.Enter);
        game.Pass(0.5f);
        Assert.NotNull(game.Find("TryAgain"));
        game.Tap("TryAgain");
        play.Answer(true);
        game.Tap("Continue");
        // The answer is offered after two mistakes in the same question.
        play.Answer(false);
        game.WaitFor(() => game.Find("TryAgain") != null, "the offer to try again");
        Assert.Null(game.Find("ShowAnswer"));
    }

    [Fact]
    public void TheMarksOfARightAnswerAreSeenBeforeAllLampsLightUp()
    {
        using var play = new PlaySession();
        var game = play.Game;
        play.Open(Exercise(1, Phrases("A|right", "B"), Phrases("A|right", "B")));
        game.Tap("Exercise1");
        play.Answer(true);
        game.Pass(0.5f);
        Assert.Null(game.Find("Celebration"));
        Assert.Contains(play.Play.CurrentPlayableTemplate!.Object.GetAll<PieceDress>(), static piece => piece.State == PieceState.Right);
        game.Pass(1.5f);
        Assert.All(game.Find("garland")!.GetAll<Lamp>(), static lamp => Assert.Equal(1, lamp.Light));
    }

    /// <summary>The loudspeaker of the second line is small, but takes presses around it. Vowel marks move it down, towards the answers.</summary>
    [Theory]
    [InlineData("Où est le chat ?")]
    [InlineData("أَيْنَ القِطُّ؟")]
    public void TheSecondVoiceIsEasyToPressAndCoversNoAnswer(string inQuestion)
    {
        using var play = new PlaySession();
        var (game, question) = (play.Game, Phrases("A|right", "B"));
        (question.mainQuestion, question.subQuestion, question.mainQuestionVocalId, question.subQuestionVocalId) = (inQuestion, "Écoute.", 5, 5);
        play.Open(Exercise(1, question));
        game.Tap("Exercise1");
        game.WaitFor(() => play.Play.CurrentPlayableTemplate is { IsReady: true } && game.Find("ExerciseList") == null, "the question");
        game.Pass(1);
        game.Picture("second-voice-" + inQuestion.Length);
        var voice = Application.GetPanel<PlayableExercisePanel>()!.card.questionHeader.subQuestionAudioBtn;
        foreach (var corner in (System.Numerics.Vector2[])[new(-43, -41), new(43, -41), new(-43, 45), new(43, 45)])
            Assert.Equal(voice, game.Host.Display.Hit(voice.Rect.ToWorld(voice.Rect.Min + voice.Rect.Size / 2 + corner))!.Object.GetUpwards<Button>());
        var area = play.Play.CurrentPlayableTemplate!.Area.Rect;
        Assert.All(voice.Object.GetAll<Box>(), box => Assert.True(box.Rect.ToWorld(box.Rect.Min).Y >= area.ToWorld(area.Max).Y));
    }

    [Fact]
    public void AQuestionIsAnsweredWithTheKeysAlone()
    {
        using var play = new PlaySession();
        var game = play.Game;
        var question = ExerciseApp.Question(31, (int)ContentLanguage.French, "fieldMaker|Le chat&dort@sur le&tapis@.&", "WrongfieldMaker|vole&");
        question.mainQuestionVocalId = question.subQuestionVocalId = 5;
        play.Open(Exercise(1, question), Exercise(2, Phrases("A|right")));
        game.Tap("Exercise1");
        game.WaitFor(() => play.Play.CurrentPlayableTemplate is { IsReady: true } && game.Find("ExerciseList") == null, "the question");
        game.Pass(1);
        Component Next()
        {
            game.Press(Key.Tab);
            var stop = (Component)game.Host.Keyboard.Focused!;
            Assert.True(stop.Object.GetAll<Box>().Any(static box => box.Name == "Focus"), stop.Name + " doesn't show that it has the keyboard");
            return stop;
        }
        string[] InGaps() => [.. play.Play.CurrentPlayableTemplate!.Object.GetAll<SlotParagraphBlock>().Select(static gap => gap.Word?.Content ?? "")];
        Assert.Equal(["Voice", "SecondVoice", "Word"], [Next().Name, Next().Name, Next().Name]);
        foreach (var word in (string[])["dort", "tapis"])
        {
            while (game.Host.Keyboard.Focused is not DragBlock { Object: var piece } || piece.Get<DraggableParagraphBlock>()!.Content != word) Next();
            game.Press(Key.Enter);
            game.Pass(1);
            game.Picture("keys-" + word);
        }
        Assert.Equal(["dort", "tapis"], InGaps());
        game.Press(Key.Enter);
        game.Pass(1);
        Assert.Equal(["dort", ""], InGaps());
        game.Press(Key.Enter);
        game.Pass(1);
        Assert.Equal(["dort", "tapis"], InGaps());
        Assert.Equal(["Word", "Validate", "NextExercise"], [Next().Name, Next().Name, Next().Name]);
        while (Next().Name != "Validate") { }
        game.Press(Key.Enter);
        game.WaitFor(() => game.Find("Continue") != null, "the praise");
    }

    [Theory]
    [InlineData("x = (3 + 2)", "x = (3 + 2)")]
    [InlineData("3 + 2) = (x", "3 + 2( = )x")]
    [InlineData("1) Lis (deux fois)", "1) Lis (deux fois)")]
    public void ParenthesesStandTheRightWayRound(string inStored, string inShown) => Assert.Equal(inShown, QuestionHeader.TurnParentheses(inStored));

    [Fact]
    public void TheKeyboardOnTheScreenLeavesTheQuestionInSightAndClosesFirst()
    {
        using var play = new PlaySession();
        var game = play.Game;
        game.Host.Settings.Set(play.Models.playerPrefKeys.templateTutorialKey, """{"Items":[119]}""");
        var question = ExerciseApp.Question(119, (int)ContentLanguage.English, "parentText|Length", "childTextCheckBox|12", "childTextCheckBox|x|right", "childTextCheckBox|3", "childTextCheckBox|36|right", "childTextCheckBox|cm");
        foreach (var field in question.Fields) (field.isParent, field.isChild, field.parentId) = (field.id == 1, field.id > 1, field.id > 1 ? 1 : -1);
        play.Open(Exercise(1, question));
        game.Tap("Exercise1");
        game.WaitFor(() => play.Play.CurrentPlayableTemplate is { IsReady: true } && game.Find("ExerciseList") == null, "the question");
        game.Pass(1);
        var answer = play.Play.CurrentPlayableTemplate!.Object.GetAll<TypedAnswer>().First(static field => !field.IsGiven);
        game.Tap(answer);
        game.Pass(1);
        game.Picture("keyboard-in-play");
        var (low, high) = Ends(game.Find("Keyboard")!.Rect);
        Assert.True(high <= Ends(answer.Rect).low, "the heading of the sum is covered");
        foreach (var rect in (RectTransform[])[answer.Rect, game.Find("Header")!.Rect, game.Find("Validate")!.Rect])
            Assert.True(Ends(rect).low >= high || Ends(rect).high <= low, rect.Object.Name + " is covered");
        game.Press(Key.Escape);
        game.Pass(0.5f);
        Assert.Equal((false, true), (game.Find("Keyboard") != null, answer.Field.HasFocus));
        // A short message doesn't cover the large button.
        Application.GetSystem<PlayerPopUpsSystem>()!.Toast("Cela fait trop de lettres.");
        game.WaitFor(() => game.Sees("trop de lettres"), "the message");
        game.Pass(0.5f);
        game.Picture("message-in-play");
        Assert.True(Ends(game.Find("Toast")!.Rect).low >= Ends(game.Find("Validate")!.Rect).high);
        // The first Enter ends the typing, the second one checks the answer.
        foreach (var (field, text) in play.Play.CurrentPlayableTemplate!.Object.GetAll<TypedAnswer>().Where(static field => field.Object.ActiveInTree).Zip((string[])["*", "36"])) field.Value = text;
        game.Press(Key.Enter);
        game.Pass(0.5f);
        Assert.Null(game.Find("AnswersTransition"));
        game.Press(Key.Enter);
        game.WaitFor(() => game.Find("Continue") != null, "the praise");
        // Enter also works when a tap elsewhere has removed the focus.
        game.Pass(1);
        game.Host.Keyboard.Focus(null);
        game.Press(Key.Enter);
        game.WaitFor(() => game.Find("AnswersTransition") == null, "what follows");

        static (float low, float high) Ends(RectTransform inRect) => (inRect.ToWorld(inRect.Min).Y, inRect.ToWorld(inRect.Max).Y);
    }

    [Fact]
    public void CarelessContentNeverStopsPlay()
    {
        using var play = new PlaySession();
        var game = play.Game;
        static QuestionModel Unknown() => ExerciseApp.Question(4711, (int)ContentLanguage.French, "textCheckBox|A|right");
        var strange = Phrases("A|right", "B");
        (strange.time, strange.timerType, strange.additionalData, strange.mainQuestionVocalId) = (-5, 7, "{\"height\":", 999_999);
        (strange.mainQuestion, strange.subQuestion, strange.successMessage, strange.successIconId, strange.fontFamily) = (null!, null!, null!, 999_999, "No such font");
        play.Open(Exercise(1), Exercise(2, Unknown()), Exercise(3, Unknown(), Phrases(), strange, Unknown()));
        // An exercise without questions isn't listed.
        Assert.Null(game.Find("Exercise3"));
        game.Tap("Exercise1");
        game.WaitFor(() => game.Sees("en réparation"), "the kind word");
        game.Tap("Validate");
        game.WaitFor(() => Application.GetSystem<GameplaySystem>()!.CurrentExercise!.id == 3 && game.Sees("en réparation"), "the next exercise");
        game.Tap("Validate");
        game.WaitFor(() => play.Play.CurrentQuestion!.index == 1 && game.Sees("en réparation"), "a question without phrases");
        game.Tap("Validate");
        play.Answer(true);
        game.Tap("Continue");
        game.WaitFor(() => game.Sees("en réparation"), "the last question");
        game.Tap("Validate");
        // The last question can't be shown either, so the one that was solved completes the exercise.
        game.WaitFor(() => game.Find("Window") is { Rect.Scale.X: > 0 }, "the result");
        game.Tap("AnswersTransition");
        game.Pass(0.4f);
        game.Picture("finished early");
        Assert.Equal([1f, 1, 1], game.Find("AnswersTransition")!.GetAll<ResultStar>().Select(static star => star.Object.Find("Lit")!.Get<CanvasGroup>()!.Alpha));
        game.Tap("Collect");
        Assert.Equal((true, 3), (play.Score(2).isDone, play.Score(2).stars));
    }

    [Fact]
    public void OnlyTheGivenAnswerIsMarkedUntilTheNextAttempt()
    {
        using var play = new PlaySession();
        var game = play.Game;
        play.Open(Exercise(1, Phrases("A|right", "B", "C")));
        game.Tap("Exercise1");
        game.WaitFor(() => play.Play.CurrentPlayableTemplate is { IsReady: true }, "the question");
        string Marks() => string.Join(' ', play.Play.CurrentPlayableTemplate!.Object.GetAll<SelectablePhraseBlock>().Select(static p => p.Dress.State));
        game.Tap(play.Play.CurrentPlayableTemplate!.Object.GetAll<SelectablePhraseBlock>().ElementAt(1));
        game.Tap("Validate");
        Assert.Equal("ToUse Wrong ToUse", Marks());
        game.Tap("TryAgain");
        game.WaitFor(() => Marks() == "ToUse ToUse ToUse", "a clean question");
    }

    [Fact]
    public void APupilWhoFindsOneOfTwoRightAnswersLearnsThatOneIsMissing()
    {
        using var play = new PlaySession();
        var game = play.Game;
        play.Open(Exercise(1, Phrases("A|right", "B|right", "C")));
        game.Tap("Exercise1");
        foreach (var button in (string[])["TryAgain", "ShowAnswer"])
        {
            game.WaitFor(() => play.Play.CurrentPlayableTemplate is { IsReady: true } && game.Find("AnswersTransition") == null, "the question");
            game.Tap(play.Play.CurrentPlayableTemplate!.Object.GetAll<SelectablePhraseBlock>().First(static phrase => phrase.IsToggle));
            game.Tap("Validate");
            game.WaitFor(() => game.Find(button) != null, button);
            Assert.True(game.Sees("Il manquait quelque chose"));
            game.Tap(button);
        }
    }

    /// <summary>The typing is interrupted by the question whether to leave, and later by the end of the time.</summary>
    [Fact]
    public void EnterContinuesTheTypingAfterAnInterruption()
    {
        using var play = new PlaySession();
        var game = play.Game;
        var question = ExerciseApp.Question(122, (int)ContentLanguage.French, "text|chat", "text|x");
        (question.time, question.TimerType) = (10, QuestionTimerType.TimedAnswer);
        game.Host.Settings.Set(play.Models.playerPrefKeys.templateTutorialKey, "{\"Items\":[122]}");
        play.Open(Exercise(1, question));
        game.Tap("Exercise1");
        game.WaitFor(() => play.Play.CurrentPlayableTemplate is { IsReady: true } && game.Find("ExerciseList") == null, "the question");
        game.Pass(1);
        game.Type("ch");
        game.Press(Key.Escape);
        game.WaitFor(() => game.Sees("Quitter ce chapitre"), "the question whether to leave");
        game.Pass(0.5f);
        game.Press(Key.Enter);
        game.WaitFor(() => !game.Sees("Quitter ce chapitre"), "the exercise again");
        game.Type("a");
        game.WaitFor(() => game.Find("TryAgain") != null, "the end of the time", 12);
        game.Type("t");
        game.Pass(1);
        game.Press(Key.Enter);
        game.WaitFor(() => game.Find("TryAgain") == null, "another try");
    }

    [Fact]
    public void TheEndOfTheTimeChecksTheAnswerOrUnlocksTheButton()
    {
        using var play = new PlaySession();
        var game = play.Game;
        var timed = Phrases("A|right", "B");
        (timed.time, timed.TimerType) = (13, QuestionTimerType.TimedAnswer);
        var waits = Phrases("A|right", "B");
        (waits.time, waits.TimerType) = (-3, QuestionTimerType.WaitForCountdown);
        play.Open(Exercise(1, waits, timed, Phrases("A|right", "B")));
        game.Tap("Exercise1");
        play.Answer(true);
        game.Pass(1);
        Assert.Equal(QuestionState.InProgress, play.Play.CurrentQuestion!.state);
        game.Pass(2.5f);
        game.Tap("Validate");
        game.Tap("Continue");
        game.Pass(2);
        game.Picture("timed");
        // No answer is chosen. Pressing the button only shows a reminder, and the time goes on once that is closed.
        game.Tap("Validate");
        game.Pass(14);
        game.Tap("Ok");
        Assert.Equal(0, play.Play.ScoreNumberOfMistakes);
        // The time also ends while input is disabled, as it is for a moment after a situation was closed.
        Application.GetPanel<InGameHUDPanel>()!.DisableInput();
        game.Pass(12);
        Application.GetPanel<InGameHUDPanel>()!.EnableInput();
        Assert.Equal(1, play.Play.ScoreNumberOfMistakes);
        game.WaitFor(() => game.Sees("Le temps est écoulé"), "the word for it");
        game.Tap("TryAgain");
        // The time stands still while the settings or the message about the missing server cover the question.
        game.Tap("Settings");
        game.WaitFor(static () => Application.GetPanel<SettingsControlsPanel>() is { IsOpen: true }, "the settings");
        game.Pass(14);
        game.Tap("Close");
        game.Server.Stop();
        game.WaitFor(static () => Application.GetSystem<ServerMessages>() is { IsOpen: true }, "the message", 11);
        var spent = Application.GetSystem<ScoreSubmitSystem>()!.TotalChapterTime;
        game.Pass(14);
        Assert.Equal((1, spent), (play.Play.ScoreNumberOfMistakes, Application.GetSystem<ScoreSubmitSystem>()!.TotalChapterTime));
        game.Server.Start();
        play.Answer(true);
        game.Pass(14);
        Assert.Equal(1, play.Play.ScoreNumberOfMistakes);
    }

    [Fact]
    public void ASolvedQuestionShowsItsAnswerAndLeadsOn()
    {
        using var play = new PlaySession();
        var game = play.Game;
        play.Open(Exercise(1, Phrases("A|right", "B"), Phrases("A", "B|right"), Phrases("A|right", "B")));
        game.Tap("Exercise1");
        play.Answer(true);
        game.Tap("Continue");
        game.WaitFor(() => play.Play.CurrentQuestion!.index == 1 && game.Find("AnswersTransition") == null, "the second question");
        BubbleItem Lantern(int inPlace) => game.Host.Scenes.Active.GetAll<BubbleItem>().First(b => b.Place == inPlace);
        game.Tap(Lantern(2));
        Assert.Equal(1, play.Play.CurrentQuestion!.index);
        game.Tap(Lantern(0));
        game.Pass(0.5f);
        Assert.Equal(0, play.Play.CurrentQuestion!.index);
        Assert.Equal(PieceState.Right, play.Play.CurrentPlayableTemplate!.Object.GetAll<SelectablePhraseBlock>().First(static p => p.IsToggle).Dress.State);
        Assert.Equal("Lock", game.Host.Display.Hit(game.Find("Phrase")!.Rect.Position)!.Name);
        game.Tap("Validate");
        play.Answer(true);
        Assert.Equal((1, 0), (play.Play.CurrentQuestion!.index, play.Play.ScoreNumberOfMistakes));
    }

    [Fact]
    public void AnExerciseKindIsExplainedOnceToAPupil()
    {
        using var play = new PlaySession(inKnowsAll: false);
        var game = play.Game;
        play.Open(321);
        game.Tap("Exercise1");
        game.WaitFor(() => game.Find("Hand") != null, "the hand");
        game.Pass(1);
        Assert.Null(game.Find("MyTurn"));
        // The hand's explanation is closed with the keyboard alone.
        game.WaitFor(() => game.Find("MyTurn") != null, "the button");
        game.Pass(0.5f);
        game.Press(Key.Enter);
        Assert.Null(game.Find("Hand"));
        Assert.False(play.Play.CurrentPlayableTemplate!.IsFinished());
        play.Answer(true);
        game.Tap("Continue");
        game.Pass(1);
        Assert.Null(game.Find("Hand"));
        Assert.Equal("""{"Items":[1,1001]}""", game.Host.Settings.Get(play.Models.playerPrefKeys.templateTutorialKey));
    }

    [Fact]
    public void TwoHundredQuestionsLeaveNothingBehind()
    {
        using var play = new PlaySession();
        var game = play.Game;
        var gaps = ExerciseApp.Question(31, (int)ContentLanguage.French, "fieldMaker|The cat&sits@on the&mat@");
        play.Open([.. Enumerable.Range(1, 10).Select(i => Exercise(i, [.. Enumerable.Range(0, 20).Select(q => q % 3 == 0 ? Json.Read<QuestionModel>(gaps.ToJson()) : Phrases("A|right", "B", "C"))]))]);
        var gameplay = Application.GetSystem<GameplaySystem>()!;
        int Things() => game.Host.Scenes.Active.GetAll<Component>(inInactive: true).Count() + game.Host.Scenes.Additive.Sum(static s => s.GetAll<Component>(inInactive: true).Count());
        void PlayAll(ExerciseModel inExercise)
        {
            gameplay.ExerciseSelected(inExercise, 0);
            game.Pass(0.3f);
            for (var i = 0; i < 20; i++)
            {
                game.WaitFor(() => play.Play.CurrentPlayableTemplate is { IsReady: true }, "the question");
                gameplay.NextQuestion();
            }
        }
        PlayAll(play.Models.selectedChapter!.exercises[0]);
        var before = Things();
        foreach (var exercise in play.Models.selectedChapter.exercises) PlayAll(exercise);
        Assert.Equal(before, Things());
    }
}
