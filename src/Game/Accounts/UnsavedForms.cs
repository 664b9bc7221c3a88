using Norvel.App;
using Norvel.Ui;

namespace Norvel.Accounts;

/// <summary>What somebody types into it goes with it, unless it is saved.</summary>
public interface IForm
{
    bool IsOpen { get; }
    /// <summary>Something stands there that isn't stored.</summary>
    bool IsUnsaved { get; }
}

/// <summary>Nobody loses without a word what they typed about themselves or a child: whoever leaves such a form, or closes the window over it, is asked once.</summary>
public sealed class UnsavedForms : AppSystem, IOpenForms
{
    bool isAsked;

    public override void Initialize()
    {
        base.Initialize();
        Host.MayClose = MayClose;
    }

    static IForm? Unsaved => Application.Panels.OfType<IForm>().FirstOrDefault(LosesWords);
    static bool LosesWords(IForm inForm) => inForm is { IsOpen: true, IsUnsaved: true };

    /// <summary>Closed again over the question, the window goes.</summary>
    bool MayClose()
    {
        if (isAsked || Unsaved is not { } form) return true;
        isAsked = true;
        void Stay() => isAsked = false;
        Ask(form, Host.Close, Stay);
        return false;
    }

    /// <param name="inLeave">Runs at once when all is saved.</param>
    /// <param name="inForm">The one that is left. Without it, the whole screen is.</param>
    public static void Leave(Action inLeave, IForm? inForm = null)
    {
        if ((inForm ?? Unsaved) is { IsUnsaved: true } form) Ask(form, inLeave, null);
        else inLeave();
    }

    void IOpenForms.Leave(Action inLeave) => Leave(inLeave);

    /// <summary>Whoever is asked anyway before they leave reads there that something isn't saved, in place of a second question.</summary>
    public static string Warn(string inQuestion) => Unsaved == null ? inQuestion : inQuestion + "\n" + UiTexts.Get("LeaveUnsavedToo");

    static void Ask(IForm inForm, Action inLeave, Action? inStay) => Need<PlayerPopUpsSystem>().OpenPopup(new()
    {
        popupType = PopupList.YesOrNoPopup, message = UiTexts.Get("LeaveUnsaved"), popupIcon = PopUpIconType.Info, YesText = UiTexts.Get("LeaveAppYes"), NoText = UiTexts.Get("LeaveAppNo"),
        // It may have been on its way to the back-end.
        isSettled = () => !LosesWords(inForm), action1 = inLeave, action2 = inStay, unanswered = inStay
    });

    public override void ReleaseReferences() => Host.MayClose = null;
}
