using Norvel.App;
using Norvel.Presentation.Extensions;

namespace Norvel.Messages;

/// <summary>The screens that a message may lead to.</summary>
static class PupilScenes
{
    /// <summary>
    /// The scene for a message's number. None for what can't be opened, for scenes on the way to a family or a pupil, and for play without a chapter. Whoever has left the
    /// chapter has given back its pictures and voices: they are loaded again first.
    /// </summary>
    public static PlayerSceneName? Find(string? inNumber)
    {
        var scene = (PlayerSceneName)inNumber.ToInt(-1);
        if (!GameHost.Current.Assets.Has(scene.ToString()) || !IsForMessages(scene) || IsPlay(scene) && Application.GetPlayerModel()?.selectedChapter == null) return null;
        return scene == PlayerSceneName.InGame && Application.CurrentScene != PlayerSceneName.InGame ? PlayerSceneName.GameLoading : scene;
    }

    /// <summary>Whether a message with this number leads somewhere, whatever its pupil has done before.</summary>
    /// <param name="inScenes">The names of all scenes.</param>
    public static bool IsAlwaysOpen(string inNumber, IEnumerable<string> inScenes) =>
        (PlayerSceneName)inNumber.ToInt(-1) is var scene && inScenes.Contains(scene.ToString()) && IsForMessages(scene) && !IsPlay(scene);

    static bool IsForMessages(PlayerSceneName inScene) =>
        inScene is not (PlayerSceneName.Intro or PlayerSceneName.Authentication or PlayerSceneName.NavigationScene or PlayerSceneName.SelectLevel or PlayerSceneName.Workbench);

    static bool IsPlay(PlayerSceneName inScene) => inScene is PlayerSceneName.InGame or PlayerSceneName.GameLoading;
}
