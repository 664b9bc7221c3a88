using Norvel.App;
using Norvel.Data;
using Norvel.Engine;
using Norvel.Exercises;
using Norvel.Exercises.Pieces;
using Norvel.Play;

namespace Norvel.Tests;

/// <summary>A pupil who has opened a chapter of the real course.</summary>
sealed class PlaySession : IDisposable
{
    const string Parent = "20000001";

    /// <param name="inChapter">Arabic chapters begin with 301, French ones with 321.</param>
    public PlaySession(int inChapter, string inLanguage = "fr")
    {
        Game = new GameSession(inParent: Parent, inLanguage: inLanguage);
        StartTests.Stub(Game, PlayerSceneName.ParentHome, PlayerSceneName.MainApp, PlayerSceneName.SubjectChapterSelection);
        Enter();
        Open(inChapter);
    }

    public GameSession Game { get; }
    public PlayerModels Models => Game.Models;

    /// <summary>From the intro to the pupil's hub.</summary>
    public void Enter()
    {
        Game.LeaveIntro();
        Game.WaitForScene(PlayerSceneName.ParentHome);
        Models.currentStudent = Models.parentChildren!.First(static pupil => pupil.levelId == 3);
        Models.playerPrefKeys.SetKeys(Models.currentStudent.id);
        Application.LoadPlayerScene(PlayerSceneName.MainLoading);
        Game.WaitForScene(PlayerSceneName.MainApp);
    }

    public void Open(int inChapter)
    {
        var subject = Models.selectedLevel!.subjects.First(s => s.id == inChapter switch { < 320 => 1, < 340 => 15, < 360 => 20, _ => 10 });
        Models.selectedSubject = subject;
        Models.selectedChapter = new ChapterModel(inChapter) { language = subject.language };
        Application.LoadPlayerScene(PlayerSceneName.GameLoading);
        Game.WaitForScene(PlayerSceneName.InGame);
        Game.WaitFor(() => Game.Find("Exercise1") != null, "the exercise list");
    }

    public TemplateBase Template => Application.GetSystem<PlayableExerciseSystem>()!.CurrentPlayableTemplate!;

    /// <summary>Chooses phrases with the pointer until the answer is right, or whole but wrong.</summary>
    public void Answer(bool inRight)
    {
        Game.WaitFor(() => Application.GetSystem<PlayableExerciseSystem>()?.CurrentPlayableTemplate is { IsReady: true }, "a question to answer");
        foreach (var phrase in Template.Object.GetAll<SelectablePhraseBlock>().ToList())
        {
            if (phrase.IsSelected == (phrase.IsToggle == inRight)) continue;
            Game.Tap(phrase);
            if (!inRight) break;
        }
    }

    public void Dispose() => Game.Dispose();
}
