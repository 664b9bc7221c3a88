using Norvel.Accounts.Care;
using Norvel.App;
using Norvel.Ui;

namespace Norvel.Shell.Hub;

/// <summary>Asks "Ready for Year 4?" in the hub when a new school year begins, until a parent has answered.</summary>
public sealed class LevelUpdatePanel : AppPanel
{
    public Button notifyBtn = null!;

    public static LevelUpdatePanel Build(Builder inScene)
    {
        var panel = inScene.Add<LevelUpdatePanel>("Next year").Fill();
        panel.notifyBtn = panel.Inside().Push("Ready", "", Look.White, Look.Medium, "graduation-cap");
        return panel;
    }

    public override void Initialize(Application app)
    {
        base.Initialize(app);
        notifyBtn.OnClick += OpenGraduationDialog;
    }

    public override void UpdateLanguageLayout()
    {
        base.UpdateLanguageLayout();
        var next = GraduationDialog.NextLevel;
        notifyBtn.Object.Active = GraduationDialog.IsDue;
        if (!notifyBtn.Object.Active) return;
        var dress = notifyBtn.Dress();
        var reading = Reading.Program;
        dress.Label!.Value = Models.remoteConfig!.updateLevelMessage.Replace("{0}", next!.name, StringComparison.Ordinal);
        notifyBtn.Width(MathF.Min(dress.Label.PreferredWidth + 132, 620)).At(reading, Anchor.LowerLeft, 48, 48);
        dress.Picture!.At(reading, Anchor.Left, 28);
        dress.Label.Fill(reading, 92, 0, 28, 0);
    }

    public void OpenGraduationDialog() => CareDialog.Open<GraduationDialog>(AddressableObjectsList.GraduationDialog, Object,
        static dialog => dialog.Initialize(), static dialog => dialog.OpenGraduationDialog());
}
