/*
 * Builds one button in the lower corner, with its text from the remote configuration, and opens
 * the graduation dialog when it is pressed. Build must run before Initialize, which connects the
 * button.
 */
using Norvel.Accounts.Care;
using Norvel.App;
using Norvel.Ui;

namespace Norvel.Shell.Hub;

/// <summary>Asks "A new school year?" in the hub when one begins, until a parent has answered.</summary>
public sealed class LevelUpdatePanel : AppPanel
{
    public Button notifyBtn = null!;

    public static LevelUpdatePanel Build(Builder inScene)
    {
        var panel = inScene.Add<LevelUpdatePanel>("Next year").Fill();
        panel.notifyBtn = panel.Inside().Push("Ready", Models.remoteConfig?.updateLevelMessage ?? "", Look.White, Look.Medium, "graduation-cap");
        // IsDue is read once, while the panel is built.
        panel.notifyBtn.Object.Active = GraduationDialog.IsDue;
        var (dress, reading) = (panel.notifyBtn.Dress(), Reading.Program);
        // The label's margins take 92 + 28 = 120 of the added 132. A text of 300 gives a button of
        // 432; from 488 on, the width stays 620.
        panel.notifyBtn.Width(MathF.Min(dress.Label!.PreferredWidth + 132, 620)).At(reading, Anchor.LowerLeft, 48, 48);
        dress.Picture!.At(reading, Anchor.Left, 28);
        dress.Label.Fill(reading, 92, 0, 28, 0);
        return panel;
    }

    public override void Initialize(Application app)
    {
        base.Initialize(app);
        notifyBtn.OnClick += OpenGraduationDialog;
    }

    public void OpenGraduationDialog() => CareDialog.Open<GraduationDialog>(AddressableObjectsList.GraduationDialog, Object,
        static dialog => dialog.Initialize(), static dialog => dialog.OpenGraduationDialog());
}
