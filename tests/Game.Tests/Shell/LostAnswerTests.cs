using System.Text.RegularExpressions;
using Norvel.App;
using Norvel.App.Loading;
using Norvel.Data;
using Norvel.Engine;
using Norvel.Pupil;

namespace Norvel.Tests;

/// <summary>
/// Goes from the start through every loading screen, into a chapter and back. A first run records the requests on that way; then each of their
/// responses gets lost once.
/// </summary>
public partial class LostAnswerTests
{
    const int Chapter = 321;

    // Requests that don't belong to the run: sockets, the check of the connection and the controls for tests.
    [GeneratedRegex("^(/push|/socket.io|/connectivity|/dev)")]
    private static partial Regex Elsewhere();

    /// <summary>The requests of a run without faults, and what was loaded at its end.</summary>
    static readonly Lazy<(List<(string method, string path)> requests, List<string> found)> Undisturbed = new(static () =>
    {
        using var game = new GameSession(inParent: "20000001");
        var found = Walk(game);
        var requests = game.Server.Requests().ConvertAll(static line => line.Split(' ', '?')).ConvertAll(static parts => (parts[0], parts[1]));
        return ([.. requests.Where(static request => !Elsewhere().IsMatch(request.Item2)).Distinct()], found);
    });

    [Theory]
    [InlineData("cut")]
    [InlineData("lose")]
    [InlineData("page")]
    public void EveryAnswerMayGetLostOnce(string inHow)
    {
        var (requests, found) = Undisturbed.Value;
        using var game = new GameSession(inParent: "20000001");
        foreach (var (method, path) in requests) game.Server.Fault(path, inHow, inMethod: method);
        game.Restart();
        Assert.Equal(found, Walk(game));
    }

    static List<string> Walk(GameSession inGame)
    {
        var found = new List<string>();
        var models = inGame.Models;
        void Note(string inWhat, object inValue) => found.Add($"{inWhat}: {inValue}");
        void Pictures(string inWhat, IconModelHolder inIcons) => Note(inWhat, $"{inIcons.Icons.Count(static icon => icon.sprite.IsAlive())} of {inIcons.Icons.Count}");

        Reach(inGame, () => inGame.Scene == nameof(PlayerSceneName.ParentHome) && models.parentChildren != null && models.country.states?.Count > 0 && Shell.Loading.LoadParentHome.HasFaces,
            "the children with their pictures, and the regions");
        Note("countries, years, languages, children", (models.availableCountries.Count, models.levels.Count, models.availableLanguages.Count, models.parentChildren!.Count));
        Pictures("faces", models.avatarIconHolder);

        models.Enter(models.parentChildren!.First(static child => child.levelId == 3));
        Application.LoadPlayerScene(PlayerSceneName.MainLoading);
        Reach(inGame, PlayerSceneName.MainApp);
        Reach(inGame, static () => !Application.GetSystem<AsyncBackgroundLoader>()!.IsBusy(), "what comes behind the hub");
        Note("messages", models.notifications.Count);
        Note("avatars", models.avatarIconHolder.Icons.Count(static icon => icon.isUnlocked));
        Pictures("trophies", models.rewardIconsHolder);
        Pictures("prizes", models.giftsIconsHolder);

        models.selectedSubject = inGame.WaitForSubjects().First(static subject => subject.id == 15);
        models.selectedChapter = new ChapterModel(Chapter) { language = (int)ContentLanguage.French };
        Application.LoadPlayerScene(PlayerSceneName.GameLoading);
        Reach(inGame, PlayerSceneName.InGame);
        Pictures("chapter", models.chapterIconsHolder);
        Note("voices", models.audioModelHolder.AudioClips.Count(static clip => clip.audioClip.IsAlive()));
        // The back-end stores this text in another form than the one that is played.
        Note("gaps", string.Join("|", models.selectedChapter.exercises[1].questions[0].fields.Select(static field => field.textA)));

        Application.LoadPlayerScene(PlayerSceneName.GameLoading);
        Reach(inGame, PlayerSceneName.SubjectChapterSelection);
        Note("subjects", models.selectedLevel!.Subjects.Count(subject => models.levelIconsHolder.HasIcon(subject.iconId)));

        foreach (var key in (string[])[models.playerPrefKeys.tumboTutorialKey, models.playerPrefKeys.tumboShopTutorialKey]) inGame.Host.Settings.Set(key, "true");
        inGame.Open(PlayerSceneName.Tumbo);
        Reach(inGame, static () => Application.GetPlayerModel()!.loadedModules.isTumboShopLoaded, "the shop", "Shop");
        Pictures("shop", models.tumboItemsIconsHolder);

        inGame.Open(PlayerSceneName.Achievements);
        Reach(inGame, () => models.rewardCategories.Count > 0, "the trophies");
        return found;
    }

    static void Reach(GameSession inGame, PlayerSceneName inScene) => Reach(inGame, () => inGame.Scene == inScene.ToString(), inScene.ToString());

    /// <summary>Waits for a state, and presses the button of every message that offers a retry.</summary>
    static void Reach(GameSession inGame, Func<bool> inGoal, string inWhat, params IEnumerable<string> inButtons) => inGame.WaitFor(() =>
    {
        if (inGoal()) return true;
        foreach (var button in inButtons.Concat(["Retry", "On", "Try again"]))
            if (inGame.Find(button) is { } found && inGame.Host.Display.Hit(found.Rect.ToWorld(found.Rect.Center))?.Object.IsWithin(found) == true) inGame.Tap(button);
        return false;
    }, inWhat);
}
