using Norvel.App;
using Norvel.Presentation.Extensions;

namespace Norvel.Messages;

/// <summary>The screens that a message may lead to.</summary>
static class PupilScenes
{
    /// <summary>
    /// The scene with this number, or null if a message can't open it, for example an unknown scene, the sign-in, or play without a chapter.
    /// If the pupil has left the chapter, play begins with the loading scene, because the chapter's pictures and voices are no longer loaded.
    /// </summary>
    public static PlayerSceneName? Find(string? inNumber)
    {
        var scene = (PlayerSceneName)inNumber.ToInt(-1);
        if (!GameHost.Current.Assets.Has(scene.ToString()) || !IsForMessages(scene) || IsPlay(scene) && Application.GetPlayerModel()?.selectedChapter == null) return null;
        return scene == PlayerSceneName.InGame && Application.CurrentScene != PlayerSceneName.InGame ? PlayerSceneName.GameLoading : scene;
    }

    /// <summary>True if a message with this number always leads somewhere, whatever the pupil has done before.</summary>
    /// <param name="inScenes">The names of all scenes.</param>
    public static bool IsAlwaysOpen(string inNumber, IEnumerable<string> inScenes) =>
        (PlayerSceneName)inNumber.ToInt(-1) is var scene && inScenes.Contains(scene.ToString()) && IsForMessages(scene) && !IsPlay(scene);

    static bool IsForMessages(PlayerSceneName inScene) =>
        inScene is not (PlayerSceneName.Intro or PlayerSceneName.Authentication or PlayerSceneName.NavigationScene or PlayerSceneName.SelectLevel or PlayerSceneName.Workbench);

    static bool IsPlay(PlayerSceneName inScene) => inScene is PlayerSceneName.InGame or PlayerSceneName.GameLoading;
}
