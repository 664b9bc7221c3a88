using Norvel.App;
using Norvel.Pupil.Counters;

namespace Norvel.Shell.Hub;

/// <summary>Opens the hub with an animation: first the button to the lessons appears, then the other buttons and the counters.</summary>
public sealed class LobbyAnimationSystem : AppSystem
{
    const int LastSubButton = 3;

    public void StartAnimation()
    {
        var home = Need<HomePanel>();
        home.OpenPanelImmediately();
        home.AnimateMainButton(ContinueAnimation);
        Need<MyProfilePanel>().OpenPanelImmediately();
        Need<LevelUpdatePanel>().OpenPanelImmediately();
    }

    void ContinueAnimation()
    {
        Need<LobbyHUDPanel>().PickUpsAnimation();
        Need<HomePanel>().AnimateSubButtons(LastSubButton);
    }

    public override void ReleaseReferences() { }
}
