using Norvel.App;
using Norvel.Engine;
using Norvel.Shell.PopUps;
using Norvel.Ui;

namespace Norvel.Tests;

public class PopUpTests
{
    static UiApp Open(string inLanguage = "en", string inScene = "MainApp", int inHeight = 1080) => new(inLanguage, inScene, static (plan, scene) =>
    {
        PopUpScenes.Register(scene.Host.Assets);
        plan.System<AddressableScenesSystem>();
        plan.System<PlayerPopUpsSystem>();
        scene.Box("Ground", Look.Lagoon).Fill();
    }, inHeight: inHeight);

    static PlayerPopUpsSystem System => Application.GetSystem<PlayerPopUpsSystem>()!;

    [Theory]
    [InlineData("fr", "MainApp", 1080)]
    [InlineData("ar", "MainApp", 1080)]
    [InlineData("ar", "MainApp", 1440)]
    [InlineData("fr", "ParentHome", 1080)]
    [InlineData("ar", "ParentHome", 1080)]
    public void Looks(string inLanguage, string inScene, int inHeight)
    {
        using var app = Open(inLanguage, inScene, inHeight);
        var name = $"popup-{inScene}-{inLanguage}-{inHeight}-";
        string T(string inId) => UiTexts.Get(inId);
        System.QuickChoice(T("PlayLeaveQuestion"), null, null, T("PlayLeaveYes"), T("PlayLeaveNo"));
        app.Pass(1);
        app.Picture(name + "question");
        System.QuickChoice(T("SignInWrongTitle") + "\n" + T("SignInWrongText"), null, null, T("SignInNewPassword"), T("ButtonTryAgain"));
        app.Pass(1);
        app.Picture(name + "question2");
        System.QuickError(T("ServerBusyTitle") + "\n" + T("ServerBusyText"));
        app.Pass(1);
        app.Picture(name + "error");
        System.QuickInfo(Norvel.Presentation.AppMessagesHelper.GetServerUnavailableMessage());
        app.Pass(1);
        app.Picture(name + "long");
        System.Details("1", T("AppSlogan"), app.Host.Pictures.Get("trophy"));
        app.Pass(1);
        app.Picture(name + "details");
        System.Toast(T("SavedToast"));
        app.Pass(1);
        app.Picture(name + "toast");
        var lost = app.Host.Build(null, InternetLostPanel.Build);
        lost.Initialize(null, null);
        lost.OpenPopup();
        app.Pass(1);
        app.Picture(name + "lost");
        lost.ClosePopup();
        var download = app.Host.Build(null, DownloadLanguagesPopUp.Build);
        download.Initialize((Application)app.Find("Application").Get<Application>()!);
        download.OpenPopUp(null, "Français");
        app.Pass(1);
        download.UpdateProgression(0.64f);
        app.Pass(1.1f);
        app.Picture(name + "download");
        Assert.Empty(app.Problems);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void StaffLooks(bool inArabic)
    {
        using var app = new UiApp("en", "MainEditor", static (plan, scene) =>
        {
            plan.System<EditorPopupsSystem>();
            plan.Panel(EditorPopupsView.Build);
            scene.Box("Ground", Look.Paper).Fill();
        });
        var system = Application.GetSystem<EditorPopupsSystem>()!;
        system.YesOrNoWarning(inArabic ? EditorPopUpText.RemoveQuestion : "This template is still being tested. Use it all the same?", null, null);
        app.Pass(1);
        app.Picture("staff-question-" + inArabic);
        system.QuickError(inArabic ? EditorPopUpText.MaxField : EditorPopUpText.DatabaseError("no such chapter"));
        app.Pass(1);
        app.Picture("staff-message-" + inArabic);
        system.Toast(EditorPopUpText.TemplateUnderConstruction);
        app.Pass(1);
        app.Picture("staff-toast-" + inArabic);
        Assert.Empty(app.Problems);
    }
}
