using Norvel.App;
using Norvel.Ui;

namespace Norvel.Accounts;

/// <summary>A panel with which goes what somebody has done there, unless it is saved.</summary>
public interface IForm
{
    bool IsOpen { get; }
    /// <summary>Something stands there that isn't stored.</summary>
    bool IsUnsaved { get; }
    /// <summary>The words of the question before it is lost.</summary>
    PopupParameters Question => Usual;
    static PopupParameters Usual => new() { message = UiTexts.Get("LeaveUnsaved"), YesText = UiTexts.Get("LeaveAppYes"), NoText = UiTexts.Get("LeaveAppNo") };
}

/// <summary>Nobody loses without a word what they typed, or solved in a chapter: whoever leaves such a panel, or closes the window over it, is asked once.</summary>
public sealed class UnsavedForms : AppSystem, IOpenForms
{
    public override void Initialize()
    {
        base.Initialize();
        Host.MayClose = MayClose;
    }

    static IForm? Unsaved => Application.Panels.OfType<IForm>().FirstOrDefault(LosesWords);
    static bool LosesWords(IForm inForm) => inForm is { IsOpen: true, IsUnsaved: true };

    /// <summary>Closed again over the question, the window goes. On a full disk it takes along what else would wait on the device.</summary>
    bool MayClose()
    {
        var form = Unsaved;
        if (form == null && Host.Settings.Flush() || GetPanel<PlayerPopUpsView>()?.IsAsking(form as Component) == true) return true;
        Ask(form, Host.Close);
        return false;
    }

    /// <param name="inLeave">Runs at once when all is saved.</param>
    /// <param name="inForm">The one that is left. Without it, the whole screen is.</param>
    public static void Leave(Action inLeave, IForm? inForm = null)
    {
        if ((inForm ?? Unsaved) is { IsUnsaved: true } form) Ask(form, inLeave);
        else inLeave();
    }

    void IOpenForms.Leave(Action inLeave) => Leave(inLeave);

    /// <summary>Whoever is asked anyway before they leave, or has to, reads there that something isn't saved, in place of a second question.</summary>
    public static string Warn(string inMessage) => Unsaved == null ? inMessage : inMessage + "\n" + UiTexts.Get("LeaveUnsavedToo");

    static void Ask(IForm? inForm, Action inLeave) => Need<PlayerPopUpsSystem>().OpenPopup((inForm?.Question ?? IForm.Usual) with
    {
        popupType = PopupList.YesOrNoPopup, popupIcon = PopUpIconType.Info, form = inForm as Component, action1 = inLeave,
        // It may have been on its way to the back-end.
        isSettled = () => inForm != null && !LosesWords(inForm)
    });

    public override void ReleaseReferences() => Host.MayClose = null;
}
