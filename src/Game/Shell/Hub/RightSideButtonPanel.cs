using Norvel.App;
using Norvel.Shell.Settings;
using Norvel.Ui;

namespace Norvel.Shell.Hub;

/// <summary>The tools at the far corner.</summary>
public sealed class RightSideButtonPanel : AppPanel
{
    public static RightSideButtonPanel Build(Builder inScene)
    {
        var panel = inScene.Add<RightSideButtonPanel>("Tools").Fill();
        panel.Inside().Tool("Settings", "gear").At(Reading.Program, Anchor.UpperRight, -48, -46).OnClick += OpenParameters;
        return panel;
    }

    static void OpenParameters() =>
        AddressableScenesSystem.OpenScene(AddressableScenesList.SettingsControls, static () => Need<SettingsControlsPanel>().OpenView());
}
