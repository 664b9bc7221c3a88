using Norvel.App;

namespace Norvel.Shell.Hub;

/// <summary>The hub's entrance: first the next step, then everything around it.</summary>
public sealed class LobbyAnimationSystem : AppSystem
{
    const int LastSubButton = 3;

    public void StartAnimation()
    {
        if (GetPanel<HomePanel>() is { } home)
        {
            home.OpenPanelImmediately();
            home.AnimateMainButton(ContinueAnimation);
        }
        GetPanel<MyProfilePanel>()?.OpenPanelImmediately();
    }

    void ContinueAnimation()
    {
        GetPanel<LobbyHUDPanel>()?.PickUpsAnimation();
        GetPanel<HomePanel>()?.AnimateSubButtons(LastSubButton);
    }

    public override void ReleaseReferences() { }
}
