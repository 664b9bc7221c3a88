using Norvel.App;
using Norvel.Data;
using Norvel.Pet.Choice;
using Norvel.Pupil.Unsent;

namespace Norvel.Tests;

public class PatienceTests
{
    const int Never = 600_000;

    /// <summary>The requests without which the screens can't work. "*" stands for one part of a path.</summary>
    static readonly string[] needed =
    [
        "GET /connectivity",
        // Loaded behind the intro.
        "GET /v3/countries", "GET /v2/getConfig", "GET /v3/levels", "GET /v3/languages", "GET /v3/auth/parent",
        // For the parent's home.
        "GET /v3/students", "GET /v2/icons/avatars",
        // For the hub, and for the way back to the chapters.
        "GET /v3/students/*", "GET /v3/students/*/subjects", "GET /v3/students/*/tumbo", "GET /v3/students/*/achievements", "GET /v2/icons/level/*",
        // For play.
        "GET /v3/students/*/chapters/*", "GET /v2/icons/chapter/*", "GET /v2/chapters/*/vocals"
    ];

    static bool IsNeeded(string inRequest) => inRequest.StartsWith("GET /resources/", StringComparison.Ordinal) && !inRequest.EndsWith(".hash", StringComparison.Ordinal)
        || needed.Any(known => known.Split('/') is var parts && inRequest.Split('/') is var asked && parts.Length == asked.Length && parts.Zip(asked).All(static pair => pair.First == "*" || pair.First == pair.Second));

    /// <summary>
    /// Requests that aren't in the list above get no response. A developer who adds a request to a loading screen has to decide whether a child must
    /// wait for it.
    /// </summary>
    [Fact]
    public void NoScreenWaitsForAnswersThatItCanDoWithout()
    {
        using var play = new PlaySession();
        var game = play.Game;
        GameSession.NeverGiveUp();
        Walk();
        var others = game.Server.Requests().Select(static request => string.Join(' ', request.Split(' ', '?')[..2])).Where(static request => !IsNeeded(request)).ToHashSet();
        foreach (var request in others) game.Server.Fault(request.Split(' ')[1], "pass", inTimes: -1, inDelayMs: Never, inMethod: request.Split(' ')[0]);
        Walk();
        // This time the device has stored results that have to be sent.
        Walk();
        game.Restart();
        GameSession.NeverGiveUp();
        game.LeaveIntro();
        game.WaitForScene(PlayerSceneName.ParentHome);
        game.Server.EndFaults();

        void Walk()
        {
            Application.LoadPlayerScene(PlayerSceneName.ParentHomeLoading);
            game.WaitForScene(PlayerSceneName.ParentHome);
            play.Models.Play(play.Models.parentChildren!.First(static pupil => pupil.levelId == 3));
            game.WaitForScene(PlayerSceneName.MainApp);
            play.Open(321);
            // A result that is sent on the way out of the chapter or on the next way in.
            PendingScores.Write(play.Models.PupilId, [new ScoreModel { exerciseId = 32101, time = 1 }]);
            game.Tap("Back");
            game.Tap("Yes");
            game.WaitForScene(PlayerSceneName.SubjectChapterSelection);
        }
    }
}
