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
        var isUsable = GameHost.Current.Assets.Has(scene.ToString()) && scene is not (PlayerSceneName.Intro or PlayerSceneName.Authentication or PlayerSceneName.NavigationScene or PlayerSceneName.SelectLevel or PlayerSceneName.Workbench)
            && (scene is not (PlayerSceneName.InGame or PlayerSceneName.GameLoading) || Application.GetPlayerModel()?.selectedChapter != null);
        if (!isUsable) return null;
        return scene == PlayerSceneName.InGame && Application.CurrentScene != PlayerSceneName.InGame ? PlayerSceneName.GameLoading : scene;
    }
}
