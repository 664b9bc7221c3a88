using Norvel.App;
using Norvel.Data;
using Norvel.Engine;
using Norvel.Exercises.Pieces;
using Norvel.Play;
using Norvel.Play.Hud;
using Norvel.Play.Situation;
using Norvel.Presentation;
using static Norvel.Tests.PlaySession;

namespace Norvel.Tests;

/// <summary>Situations, which belong to a question and are read before it, and the zoom of both.</summary>
public class SituationTests
{
    static int Seconds => int.Parse(Application.GetPanel<InGameHUDPanel>()!.validate.timerText.Value.Split(':')[1], System.Globalization.CultureInfo.InvariantCulture);

    static float SizeOfText => Application.GetPanel<InGameSituationPanel>()!.simpleSituationViewer.description.FontSize;

    static QuestionModel Ask(SituationModel? inSituation, int inSeconds = 0)
    {
        var question = ExerciseApp.Question(1, (int)ContentLanguage.French, "textCheckBox|un chapeau|right", "textCheckBox|un parapluie");
        question.mainQuestion = "Que cherche Lina ?";
        question.situation = inSituation;
        inSituation?.CountParts();
        if (inSeconds > 0) (question.time, question.timerType) = (inSeconds, (int)QuestionTimerType.TimedAnswer);
        return question;
    }

    static void WaitForQuestion(PlaySession inPlay) =>
        inPlay.Game.WaitFor(() => inPlay.Play.CurrentPlayableTemplate is { IsReady: true } && inPlay.Game.Find("ExerciseList") == null, "the question");

    [Fact]
    public void ASituationIsReadFirstAndAgainWhileTheTimeRuns()
    {
        using var play = new PlaySession();
        var game = play.Game;
        var story = new SituationModel { title = "Au bord de la rivière", text = "Lina marche au bord de la rivière. Elle cherche son chapeau." };
        play.Open(Exercise(1, Ask(story, 30), Ask(null)));
        game.Tap("Exercise1");
        WaitForQuestion(play);
        game.WaitFor(() => game.Find("CloseSituation") != null, "the situation");
        game.Pass(5);
        game.Picture("situation-text");
        Assert.Equal(30, Seconds);

        // The fourth press reaches the largest size, so the fifth changes nothing.
        for (var i = 0; i < 5; i++) game.Tap("LargerText");
        Assert.Equal(78, SizeOfText);
        game.Picture("situation-larger");
        game.Press(Key.Escape);
        game.Pass(3);
        Assert.InRange(Seconds, 26, 28);

        // A double tap leaves the situation open. The time goes on, and the text keeps its size.
        game.Tap("Story", inTimes: 2, inApart: 0.1f);
        game.Pass(3);
        Assert.NotNull(game.Find("CloseSituation"));
        Assert.Equal(78, SizeOfText);
        Assert.InRange(Seconds, 22, 25);
        game.Tap("CloseSituation", inTimes: 2, inApart: 0.1f);
        game.WaitFor(() => game.Find("SituationScreen") == null, "the question");

        // At the end of the time the situation closes by itself, and the missing answer counts as a mistake.
        game.Tap("Story");
        game.WaitFor(() => game.Find("TryAgain") != null, "the answer to no answer");
        Assert.Null(game.Find("SituationScreen"));
        Assert.Equal(1, play.Play.ScoreNumberOfMistakes);
    }

    [Fact]
    public void AStoryOpensByItselfOnlyBeforeTheFirstOfItsQuestions()
    {
        using var play = new PlaySession();
        var game = play.Game;
        QuestionModel About(string inText) => Ask(new SituationModel { text = inText });
        play.Open(Exercise(1, About("Lina cherche son chapeau."), About("Lina cherche son chapeau."), About("Le chapeau est dans l’arbre.")));
        game.Tap("Exercise1");
        foreach (var opens in new[] { true, false, true })
        {
            WaitForQuestion(play);
            game.Pass(2);
            Assert.Equal(opens, Application.GetPanel<InGameSituationPanel>()!.IsCardOpen);
            if (opens)
            {
                // The letters that the pupil has enlarged in the first story are as large in the next one.
                if (Application.GetSystem<GameplaySystem>()!.IsFirstQuestion) game.Tap("LargerText");
                Assert.Equal(60, SizeOfText);
                game.Tap("CloseSituation");
            }
            game.Pass(1);
            play.Answer(true);
            game.Tap("Continue");
            game.Pass(2);
        }
    }

    [Fact]
    public void LongTextsBeginSmallerUntilThePupilHasChosenASize()
    {
        using var play = new PlaySession();
        var game = play.Game;
        game.Host.Settings.Set(play.Models.playerPrefKeys.templateTutorialKey, """{"Items":[1]}""");
        QuestionModel About(int inSentences) => Ask(new SituationModel { text = string.Concat(Enumerable.Repeat("Lina cherche son chapeau. ", inSentences)) });
        play.Open(Exercise(1, About(90), About(1), About(17), About(2), About(91)));
        game.Tap("Exercise1");
        WaitForQuestion(play);
        // The first text comes with the tutorial, where the pupil has to try the buttons. That isn't a choice.
        game.Tap("Story");
        game.Pass(1);
        game.Tap("LargerText");
        game.Tap("SmallerText");
        AssertBeginsWith(42);
        AssertBeginsWith(54);
        AssertBeginsWith(48, "LargerText", "LargerText");
        AssertBeginsWith(60);
        AssertBeginsWith(60);

        void AssertBeginsWith(float inSize, params string[] inTaps)
        {
            game.WaitFor(static () => Application.GetPanel<InGameSituationPanel>() is { IsCardOpen: true }, "the situation");
            game.Pass(1);
            game.Picture($"situation-{play.Play.CurrentQuestion!.situation!.text.Length}");
            Assert.Equal(inSize, SizeOfText);
            foreach (var button in inTaps) game.Tap(button);
            game.Tap("CloseSituation");
            game.Pass(1);
            play.Answer(true);
            game.Tap("Continue");
        }
    }

    [Fact]
    public void ATextThatWasClosedOpensByItselfOnlyAfterTheChapterWasLeft()
    {
        using var play = new PlaySession();
        var game = play.Game;
        QuestionModel About(string inText) => Ask(new SituationModel { text = inText });
        ExerciseModel[] chapter = [Exercise(1, About("Lina cherche son chapeau."), About("Le chapeau est dans l’arbre.")), Exercise(2, About("Lina cherche son chapeau."))];
        play.Open(chapter);
        game.Tap("Exercise1");
        AssertIsOpen(true);
        play.Answer(true);
        game.Tap("Continue");
        AssertIsOpen(true);
        game.Tap(game.Host.Scenes.Active.GetAll<BubbleItem>().First(static lantern => lantern.Place == 0));
        AssertIsOpen(false);
        game.Tap("List");
        game.Tap("Exercise2");
        AssertIsOpen(false);
        game.Tap("Story");
        AssertIsOpen(true);

        game.Tap("List");
        game.Tap("Back");
        game.Tap("Yes");
        game.WaitForScene(PlayerSceneName.SubjectChapterSelection);
        play.Open(chapter);
        game.Tap("Exercise2");
        AssertIsOpen(true);

        void AssertIsOpen(bool inExpected)
        {
            WaitForQuestion(play);
            game.Pass(2);
            Assert.Equal(inExpected, Application.GetPanel<InGameSituationPanel>()!.IsCardOpen);
            if (inExpected) game.Tap("CloseSituation");
            game.Pass(1);
        }
    }

    /// <summary>
    /// For pupils who can't read yet, a voice reads the lines of the question and then its answers, whatever was spoken in the situation. Also the second
    /// question about the same situation, which doesn't open again, is read.
    /// </summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void AQuestionReadsItselfAloud(bool inHasSituation)
    {
        using var play = new PlaySession();
        var game = play.Game;
        QuestionModel Spoken()
        {
            var question = Ask(inHasSituation ? new SituationModel { text = "Lina cherche son chapeau.", vocalNameId = 4 } : null);
            (question.isAutoPlay, question.mainQuestionVocalId, question.subQuestionVocalId, question.Fields[1].textAVocal) = (true, 1, 2, 3);
            return question;
        }
        Application.GetDataModel()!.audioModelHolder.AudioClips = [.. "first line,second line,answer,situation".Split(',').Select(static (name, place) => new AudioModel { id = place + 1, audioClip = AudioTests.Clip(name, 0.5f) })];
        play.Open(Exercise(1, Spoken(), Spoken()));
        game.Tap("Exercise1");
        if (inHasSituation)
        {
            game.WaitFor(static () => Application.GetPanel<InGameSituationPanel>() is { IsCardOpen: true }, "the situation");
            game.Tap("TitleVoice");
            game.Tap("CloseSituation");
        }
        AssertIsRead();
        play.Answer(true);
        game.Tap("Continue");
        AssertIsRead();

        void AssertIsRead()
        {
            var heard = new List<string>();
            for (var i = 0; i < 200; i++)
            {
                game.Step();
                if (AudioSystem.IsSpeaking && Application.GetSystem<AudioSystem>()!.voice.Clip!.Name is var clip && clip != heard.LastOrDefault()) heard.Add(clip);
            }
            Assert.Equal(["first line", "second line", "answer"], heard.Where(static clip => clip != "situation"));
        }
    }

    /// <summary>Plays the situations of the sample course as they are, with the pointer and the keyboard.</summary>
    [Theory]
    [InlineData(301)]
    [InlineData(321)]
    public void TheFirstTimeAHandLeadsThroughTheSituation(int inChapter)
    {
        using var play = new PlaySession();
        var game = play.Game;
        game.Host.Settings.Set(play.Models.playerPrefKeys.templateTutorialKey, """{"Items":[1,4,31,58]}""");
        play.Open(inChapter);
        game.Server.Fault("/**", "pass", inDelayMs: 3000, inTimes: -1);
        game.Tap("Exercise1");
        WaitForQuestion(play);
        game.WaitFor(() => game.Find("SituationScreen") != null, "the hand");
        game.Pass(1.5f);
        game.Picture($"tour-{inChapter}-begins");
        // Only the button of the situation can be pressed, and the dark cover around that button doesn't get the focus.
        for (var i = 0; i < 2; i++)
        {
            game.Press(Key.Tab);
            Assert.Equal("Story", (game.Host.Keyboard.Focused as Component)?.Name);
        }
        var before = Application.GetSystem<ScoreSubmitSystem>()!.TotalChapterTime;
        game.Press(Key.Escape);
        Assert.Null(game.Find("CloseSituation"));
        // The hand follows its target when the window changes its size.
        var size = game.Host.Display.PixelSize;
        game.Host.Resize(1024, 768);
        game.Pass(2);
        var (hand, story) = (Application.GetSystem<TemplatesTutorialSystem>()!.handIndicator.hand.Position, game.Find("Story")!.Rect);
        Assert.InRange((hand - story.ToWorld(story.Center)).Length(), 0, 60);
        game.Host.Resize(size.Width, size.Height);
        game.Tap("Story", inTimes: 2, inApart: 0.1f);
        game.Pass(3);
        game.Picture($"tour-{inChapter}-larger");
        // Only the button that the hand points at reacts.
        Assert.Null(game.Find("MyTurn"));
        var letters = SizeOfText;
        game.Tap("SmallerText");
        game.Tap("CloseSituation");
        Assert.Equal(letters, SizeOfText);
        game.Tap("LargerText");
        game.Tap("SmallerText");
        Assert.Equal(letters, SizeOfText);
        game.Pass(2);
        game.Tap("TitleVoice");
        game.Pass(2);
        game.Picture($"tour-{inChapter}-close");
        game.Press(Key.Escape);
        game.Pass(1);
        Assert.Null(game.Find("SituationScreen"));
        Assert.InRange(Application.GetSystem<ScoreSubmitSystem>()!.TotalChapterTime, before, before + 2);
        game.Tap("Story");
        game.Tap("ZoomPicture", inTimes: 2, inApart: 0.1f);
        game.Pass(1);
        game.Picture($"situation-{inChapter}-picture");
        game.Press(Key.Escape);
        game.Pass(1);
        game.Picture($"situation-{inChapter}");
        game.Press(Key.Enter);
        game.Pass(1);
        game.Tap("Story");
        game.Tap("MyTurn", inTimes: 2, inApart: 0.1f);
        game.Pass(1);
        Assert.Null(game.Find("SituationScreen"));
        play.Answer(true);
        game.Tap("Continue");
        ReadSituation(game);
        Assert.Contains("1001", game.Host.Settings.Get(play.Models.playerPrefKeys.templateTutorialKey), StringComparison.Ordinal);
    }

    [Fact]
    public void AQuestionCanBeAnsweredWhileItIsEnlarged()
    {
        using var play = new PlaySession();
        var game = play.Game;
        play.Open(Exercise(1, Ask(null, 60), Ask(null, 20), Ask(null)));
        game.Tap("Exercise1");
        WaitForQuestion(play);
        game.Pass(1);
        game.Tap("Zoom", inTimes: 2, inApart: 0.1f);
        game.Pass(1);
        game.Picture("zoom-1");
        Assert.Null(game.Find("Validate"));
        Assert.False(game.Find("ZoomOut")!.Get<Button>()!.Interactable);
        game.Tap("ZoomIn", inTimes: 2, inApart: 0.1f);
        game.Pass(1);
        game.Picture("zoom-2");
        var card = Application.GetPanel<PlayableExercisePanel>()!.card;
        Assert.Equal(1.5f, card.Rect.WorldScale.X, 2);
        // The enlarged card follows the finger, and the arrow keys move it back.
        var before = card.Rect.Position;
        game.Drag("Question", "ZoomClose");
        game.Pass(1);
        Assert.True(card.Rect.Position.X < before.X - 100 && card.Rect.Position.Y > before.Y + 50, $"{before} -> {card.Rect.Position}");
        // The Tab key may move the card once more, to an answer that isn't fully visible.
        for (var i = 0; i < 12 && card.Rect.Position != before; i++)
        {
            game.Press(Key.Tab);
            for (var step = 0; step < 5; step++)
            {
                game.Press(Key.Left);
                game.Press(Key.Up);
            }
        }
        Assert.Equal(before, card.Rect.Position);
        game.Tap(card.Object.GetAll<SelectablePhraseBlock>().First());
        Assert.True(game.Sees("0:5"));
        game.Tap("ZoomClose", inTimes: 2, inApart: 0.1f);
        game.Pass(1);
        game.Picture("zoom-closed");
        game.Tap("Validate");
        game.Tap("Continue");

        // The end of the time closes the zoom, and the chosen answer counts.
        game.WaitFor(() => play.Play.CurrentQuestion!.time == 20 && play.Play.CurrentPlayableTemplate is { IsReady: true } && game.Find("AnswersTransition") == null, "the second question");
        game.Tap("Zoom");
        game.Tap(play.Play.CurrentPlayableTemplate!.Object.GetAll<SelectablePhraseBlock>().First());
        game.Pass(15);
        Assert.NotNull(game.Find("ZoomClose"));
        game.WaitFor(() => game.Find("Continue") != null, "the answer");
        game.Pass(0.5f);
        Assert.Null(game.Find("ZoomClose"));
        Assert.Equal(0, play.Play.ScoreNumberOfMistakes);
    }

    [Fact]
    public void ALongStoryUsesTheHeightOfTheWindow()
    {
        using var play = new PlaySession();
        var game = play.Game;
        game.Host.Resize(1024, 768);
        play.Open(Exercise(1, Ask(new SituationModel { title = "Lina", text = string.Concat(Enumerable.Repeat("Lina marche au bord de la rivière. Elle cherche son chapeau. ", 10)) })));
        game.Tap("Exercise1");
        game.WaitFor(() => game.Find("CloseSituation") != null, "the situation");
        game.Pass(1);
        game.Picture("situation-long");
        var text = Application.GetPanel<InGameSituationPanel>()!.simpleSituationViewer.description;
        Assert.True(text.Needs <= text.Rect.Height + 1, $"{text.Needs} in {text.Rect.Height}");
        // The letters are as large as those of a short text.
        Assert.Equal(54, SizeOfText);
        game.Host.Resize(1280, 720);
        game.Pass(0.1f);
        game.Picture("situation-long-low");
        Assert.True(text.Needs > text.Rect.Height);
        game.Tap("CloseSituation");
        game.WaitFor(() => game.Find("SituationScreen") == null, "the question");
    }

    [Theory]
    [InlineData("Story")]
    [InlineData("Zoom")]
    [InlineData("Story", "ZoomPicture")]
    public void TheEndOfAnExamClosesEveryOpenView(params string[] inWay)
    {
        using var play = new PlaySession();
        var game = play.Game;
        play.Open(329);
        play.Models.selectedChapter!.totalTime = 580;
        Application.GetSystem<ScoreSubmitSystem>()!.Assign();
        game.Tap("Exercise1");
        WaitForQuestion(play);
        game.Pass(0.5f);
        ReadSituation(game);
        foreach (var step in inWay) game.Tap(step);
        game.WaitFor(() => game.Find("ExamResult") != null, "the result", 25);
        game.Pass(1.5f);
        game.Picture("exam-over-" + inWay[^1]);
        Assert.Equal([null, null, null], ((string[])["ZoomClose", "SituationScreen", "ImageZoom"]).Select(game.Find));
        Assert.NotNull(game.Find("ExerciseList"));
    }

    [Fact]
    public void AuthorsCanUseTheZoomAndGoOnFromThere()
    {
        using var game = WritingTests.Open("Year 3", "Français", "Lecture", "Au bord de la rivière");
        game.Tap("Try it");
        game.Tap("ZoomPicture");
        game.Pass(1);
        game.Picture("author-picture");
        game.Press(Key.Escape);
        game.Pass(0.5f);
        ReadSituation(game);
        game.Tap("Zoom");
        game.Tap("ZoomIn");
        game.Pass(1);
        game.Picture("author-zoom");
        game.Tap("Exercise after");
        game.WaitFor(() => game.Find("ZoomClose") == null && game.Find("Validate") != null, "the next question");
        game.Tap("Zoom");
        game.Tap("Edit");
        game.WaitFor(() => game.Find("Trial") == null, "the page");
        game.Tap("Try it");
        game.WaitFor(() => game.Find("Validate") != null, "the question again");
    }

    /// <summary>A situation has buttons only for the parts that it contains.</summary>
    [Theory]
    [InlineData(301, "picture, voice", "MyTurn TitleVoice ZoomPicture")]
    [InlineData(321, "voice", "OnlyVoice")]
    [InlineData(301, "text", "LargerText SmallerText")]
    [InlineData(321, "text, much, picture, voice", "LargerText MyTurn SmallerText TitleVoice ZoomPicture")]
    public void ASituationShowsWhatItHas(int inChapter, string inParts, string inButtons)
    {
        using var play = new PlaySession();
        var game = play.Game;
        game.Host.Resize(1024, 768);
        play.Open(inChapter);
        var question = play.Models.selectedChapter!.PlayableExercises[0].questions[0];
        var situation = question.situation!;
        if (!inParts.Contains("text", StringComparison.Ordinal)) situation.text = "";
        if (inParts.Contains("much", StringComparison.Ordinal)) situation.text = string.Concat(Enumerable.Repeat(situation.text + " ", 5));
        if (!inParts.Contains("picture", StringComparison.Ordinal)) situation.iconId = 0;
        if (!inParts.Contains("voice", StringComparison.Ordinal)) situation.vocalNameId = 0;
        situation.CountParts();
        game.Tap("Exercise1");
        game.WaitFor(() => game.Find("CloseSituation") != null, "the situation");
        game.Pass(1);
        game.Picture($"situation-{inChapter}-{inParts}");
        var buttons = game.Find("SituationScreen")!.GetAll<Button>().Where(static button => button.Name is not ("CloseSituation" or "Beside")).Select(static button => button.Name);
        Assert.Equal(inButtons, string.Join(' ', buttons.Order()));
        if (!inButtons.Contains("Voice", StringComparison.Ordinal)) return;
        game.Tap(inButtons.Split(' ').First(static name => name.Contains("Voice", StringComparison.Ordinal)));
        Assert.True(Norvel.Presentation.AudioSystem.IsSpeaking);
        // A tap beside the situation closes it and stops its voice. Further taps must not submit the unanswered question.
        for (var i = 0; i < 3; i++)
        {
            game.Host.Post(new InputEvent(InputKind.PointerDown) { X = 512, Y = 712 });
            game.Host.Post(new InputEvent(InputKind.PointerUp) { X = 512, Y = 712 });
            game.Pass(0.15f);
        }
        game.Pass(0.5f);
        Assert.Equal([null, null], ((string[])["SituationScreen", "Ok"]).Select(game.Find));
        Assert.False(question.isAutoPlay == false && Norvel.Presentation.AudioSystem.IsSpeaking);
    }
}
