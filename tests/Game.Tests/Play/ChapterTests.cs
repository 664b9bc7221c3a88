using Norvel.App;
using Norvel.Data;
using Norvel.Engine;
using Norvel.Exercises;
using Norvel.Play;
using Norvel.Presentation;
using Norvel.Pupil.Unsent;
using Norvel.Templates;

namespace Norvel.Tests;

/// <summary>How a pupil plays a chapter, from its list to its end.</summary>
public class ChapterTests
{
    [Theory]
    [InlineData("fr", 321, RewardTypes.Cakes)]
    [InlineData("ar", 303, RewardTypes.Coins)]
    public void AnExercisePaysStarsAndARewardThatAreThereTheNextTime(string inLanguage, int inChapter, RewardTypes inReward)
    {
        using var play = new PlaySession(inLanguage);
        var game = play.Game;
        play.WalkTo(inChapter);
        Assert.Equal(0.4f, MusicPart);
        play.Models.selectedSubject!.rewardType = (int)inReward;
        var (reward, stars) = (Owned(), play.Models.achievements!.stars);
        game.Tap("Exercise1");
        play.Answer(false);
        game.Tap("TryAgain");
        play.Answer(true);
        game.Tap("Continue");
        play.Answer(true);
        game.Tap("Continue");
        play.Answer(true);
        if (inLanguage == "fr") game.Tap("Continue");
        game.Tap("Collect");
        game.Pass(1.5f);
        Assert.Equal((reward + 2, stars + 2), (Owned(), play.Models.achievements.stars));
        game.Tap("Continue");
        game.WaitFor(() => Application.GetSystem<GameplaySystem>()!.CurrentExercise!.displayIndex == 2, "the next exercise");
        game.Tap("List");
        game.Tap("Back");
        game.Tap("Yes");
        game.WaitForScene(PlayerSceneName.SubjectChapterSelection);
        Assert.Equal(1, MusicPart);
        Assert.Empty(PendingScores.Read(play.Models.PupilId));
        play.Start(play.Models.selectedChapter!);
        Assert.True(game.Sees($"2/{play.Models.selectedChapter!.totalStars}"));
        var subject = play.Models.selectedSubject!;

        play.KillAndReturn();
        // The game and the back-end each calculate the progress.
        Assert.Equal(game.WaitForSubjects().First(other => other.id == subject.id).progress, subject.progress, 0.1f);
        Assert.Equal((reward + 2, stars + 2), (Owned(), play.Models.achievements!.stars));
        play.Open(inChapter);
        Assert.Equal((true, 2, 1, false), (play.Score(1).isDone, play.Score(1).stars, play.Score(1).totalMistakes, play.Score(1).canUpdate));
        Assert.True(game.Sees($"2/{play.Models.selectedChapter!.totalStars}"));
        Assert.True(game.Sees($"1/{play.Models.selectedChapter.exercises.Count}"));

        int Owned() => inReward == RewardTypes.Coins ? play.Models.achievements!.coins : play.Models.achievements!.cakes;
    }

    /// <summary>
    /// Typed answers that were not checked, and solved questions of an unfinished exercise, are lost when the pupil leaves the chapter.
    /// </summary>
    [Theory]
    [InlineData("written", "fr")]
    [InlineData("solved", "ar")]
    public void LeavingAnOpenExerciseAsksFirst(string inWork, string inLanguage)
    {
        using var play = new PlaySession(inLanguage);
        var game = play.Game;
        game.Host.Settings.Set(play.Models.playerPrefKeys.templateTutorialKey, """{"Items":[1,4,26,31,58,1001]}""");
        if (inWork == "solved") play.Open(321);
        else play.Open(PlaySession.Exercise(1, ExerciseApp.Question(26, (int)ContentLanguage.French, "imageStaticText|", "text|Pourquoi porte-t-on un manteau ?", "paragraphetext|Il fait froid.")));
        game.Tap("Exercise1");
        game.WaitFor(() => play.Play.CurrentPlayableTemplate is { IsReady: true }, "the question");
        game.Pass(1);
        Assert.True(game.Host.MayClose!());
        if (inWork == "solved")
        {
            play.Answer(true);
            game.Tap("Continue");
            game.Pass(1.5f);
            PlaySession.ReadSituation(game);
        }
        else
        {
            game.Tap(game.Host.Scenes.Additive.Append(game.Host.Scenes.Active).SelectMany(static scene => scene.GetAll<TypedAnswer>()).Single());
            game.Type("Il fait froid.");
        }

        game.Host.Post(new InputEvent(InputKind.CloseRequested));
        IsAsked("leave-chapter-by-closing");
        game.Tap("No");
        game.Pass(1);
        MessageTests.Accept(game, game.Models.parentChildren![0].id, "5");
        IsAsked("leave-chapter-by-message");
        game.Tap("No");
        game.Pass(1);
        Assert.Equal((nameof(PlayerSceneName.InGame), false), (game.Scene, game.Host.CloseRequested));
        game.Tap("Leave");
        IsAsked("leave-chapter");
        game.Tap("Yes");
        // A pupil who has agreed to leave isn't asked again while the results are uploaded.
        game.Pass(0.5f);
        Assert.True(game.Host.MayClose!());
        game.WaitFor(() => game.Scene != nameof(PlayerSceneName.InGame), "the way out");

        void IsAsked(string inPicture)
        {
            game.WaitFor(() => game.Sees("Les exercices non terminés recommenceront au début."), "the question");
            game.Pass(0.5f);
            game.Picture(inPicture);
        }
    }

    static float? MusicPart => Application.GetSystem<AudioSystem>()?.music.Part;

    [Theory]
    [InlineData("refused")]
    [InlineData("lost")]
    [InlineData("page")]
    [InlineData("killed")]
    public void NoAnswerIsLost(string inHow)
    {
        using var play = new PlaySession();
        var game = play.Game;
        play.Open(321);
        var cakes = play.Models.achievements!.cakes;
        if (inHow == "refused") game.Server.Fault("/v3/students/*/scores", inStatus: 500, inTimes: -1);
        if (inHow == "lost") game.Server.Fault("/v3/students/*/scores", "lose", inTimes: -1);
        if (inHow == "page") game.Server.Fault("/*/students/**", "page", inTimes: -1);
        game.Tap("Exercise1");
        for (var i = 0; i < 3; i++)
        {
            play.Answer(true);
            if (i < 2 || inHow != "killed") game.Tap("Continue");
        }
        if (inHow != "killed")
        {
            // Goes on to the next exercise, while the upload fails.
            game.Tap("Collect");
            game.Pass(1);
            game.Tap("Continue");
            game.Pass(2);
            Assert.Single(PendingScores.Read(play.Models.PupilId));
        }
        game.Server.EndFaults();

        play.KillAndReturn();
        game.WaitFor(() => PendingScores.Read(play.Models.PupilId).Count == 0, "the upload of what was left");
        play.Open(321);
        Assert.Equal((true, 3, 0), (play.Score(1).isDone, play.Score(1).stars, play.Score(1).totalMistakes));
        Assert.Equal(1, play.Models.selectedChapter!.exercises.Count(static e => e.IsDone));
        game.WaitFor(() => play.Models.achievements!.cakes == cakes + 3, "the reward");
    }

    /// <summary>
    /// On a slow connection the results reach the back-end while the chapter is being downloaded, so the chapter arrives without them.
    /// </summary>
    [Fact]
    public void ResultsUploadedWhileTheChapterLoadsAreShown()
    {
        using var play = new PlaySession();
        var game = play.Game;
        play.Open(329);
        game.Server.Fault("/v3/students/*/scores", "cut", inTimes: -1);
        play.Solve(2, 1);
        play.KillAndReturn();
        game.Server.Fault("/v3/students/*/scores", "pass", inDelayMs: 1500, inIsOnly: true);
        // The chapter doesn't open before its voices are loaded.
        game.Server.Fault("/v2/chapters/*/vocals", "pass", inDelayMs: 60_000, inTimes: -1);
        Outbox.Send(play.Models.currentStudent!.id, _ => game.Server.EndFaults());
        play.Open(329);
        Assert.Empty(PendingScores.Read(play.Models.PupilId));
        Assert.Equal((true, 3), (play.Score(2).isDone, play.Score(2).stars));
    }

    /// <summary>A message can lead out of the chapter without a press of the chapter's own buttons.</summary>
    [Fact]
    public void NoVoiceGoesOnOutsidePlay()
    {
        using var play = new PlaySession();
        play.Open(321);
        AudioSystem.PlayAudio(play.Models.audioModelHolder.AudioClips[0].audioClip, null, inLoop: true);
        Assert.True(AudioSystem.IsSpeaking);
        play.Game.Open(PlayerSceneName.MainApp);
        Assert.False(AudioSystem.IsSpeaking);
    }

    [Fact]
    public void ResultsAreUploadedForThePupilWhoAchievedThem()
    {
        using var play = new PlaySession();
        var game = play.Game;
        play.WalkTo(321);
        var pupil = play.Models.PupilId;
        play.Solve();
        game.WaitFor(() => game.Find("Collect") != null, "the result");
        game.Server.Fault("/v3/students/*/scores", inStatus: 500, inTimes: -1);
        game.Tap("Continue");
        game.Pass(1);
        game.Server.Fault("/v3/students/*/scores", inIsOnly: true);
        game.Tap("Leave");
        game.Tap("Yes");
        game.WaitForScene(PlayerSceneName.SubjectChapterSelection);
        game.Pass(1);
        game.Picture("left");
        game.Open(PlayerSceneName.ParentHome);
        game.Tap("Sign out");
        game.Tap("Yes");
        game.WaitForScene(PlayerSceneName.Authentication);
        game.Server.EndFaults();

        game.Host.Settings.SetSecret(play.Models.playerPrefKeys.accessToken, game.Server.SignIn());
        game.Host.Settings.Flush();
        // The results are uploaded for the pupil who achieved them, even if another pupil plays now.
        play.KillAndReturn(inLevel: 5);
        game.WaitFor(() => PendingScores.Read(pupil).Count == 0, "the upload of what was left");
        play.KillAndReturn();
        play.Open(321);
        Assert.Equal([3, 0, 0, 0, 0, 0], play.Models.selectedChapter!.exercises.Select(static e => e.score!.stars));
    }

    [Fact]
    public void OnePressActsOnceHoweverSlowTheAnswersAre()
    {
        using var play = new PlaySession();
        var game = play.Game;
        play.Open(321);
        var cakes = play.Models.achievements!.cakes;
        game.Server.Fault("/**", "pass", inTimes: -1, inDelayMs: 700);
        game.Tap("Exercise1", 3);
        play.Give(false);
        game.Tap("Validate", 3);
        game.Tap("TryAgain", 3);
        play.Give(true);
        game.Tap("Validate", 3);
        game.Tap("Continue", 3);
        play.Give(true);
        Assert.Equal(1, play.Play.ScoreNumberOfMistakes);
        Assert.Equal(2, play.Play.CurrentQuestion!.index + 1);
        game.Tap("Validate", 3);
        game.Tap("Continue", 3);
        play.Give(true);
        game.Tap("Validate", 3);
        game.Tap("Continue", 3);
        game.WaitFor(() => game.Find("Collect") != null, "the result");
        game.Tap("Continue", 3);
        game.Pass(2);
        Assert.Equal(2, Application.GetSystem<GameplaySystem>()!.CurrentExercise!.displayIndex);
        Assert.Equal(cakes + 2, play.Models.achievements!.cakes);
        game.Tap("Leave", 3);
        game.Tap("Yes", 3);
        game.WaitForScene(PlayerSceneName.SubjectChapterSelection);
    }

    /// <summary>
    /// Reading the story counts as much as listening to it. Then nothing is left to play, and the pupil can leave without being asked.
    /// </summary>
    [Fact]
    public void AStoryThatWasReadEndsItsChapter()
    {
        using var play = new PlaySession("en");
        var game = play.Game;
        Application.GetDataModel()!.audioModelHolder.AudioClips = [new() { id = 210, audioClip = AudioTests.Clip("narration", 60) }];
        var story = ExerciseApp.Question(70, (int)ContentLanguage.French, "text|Le petit chat", "paragraphetext|" + string.Concat(Enumerable.Repeat("Il aimait la rivière, et le poisson encore plus. ", 60)));
        story.Fields[0].textAVocal = 210;
        play.Open(PlaySession.Exercise(1, story));
        game.Tap("Read");
        game.Tap("Validate");
        game.WaitFor(() => game.Sees("Écoute ou lis d’abord l’histoire."), "what is still missing");
        game.Picture("story-first");
        game.Tap("Ok");
        var page = ((StoryTemplate)play.Play.CurrentPlayableTemplate!).page.scrollView;
        page.VerticalPosition = 0;
        game.Pass(0.1f);
        page.VerticalPosition = 1;
        game.Tap("Close");
        // A trophy for this chapter would cover its list.
        game.Models.lockedRewards.Clear();
        game.Tap("Validate");
        game.WaitFor(() => game.Sees("100%"), "the list");
        game.Pass(1);
        game.Picture("story-over");
        Assert.Null(game.Find("Now"));
        game.Tap("More chapters");
        game.WaitForScene(PlayerSceneName.SubjectChapterSelection);
    }
}
