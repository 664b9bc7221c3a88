/*
 * Turns each message or question of the authoring tool into one request for the EditorPopupsView.
 * The public methods only choose the kind and the icon, and pass through Open, which keeps the
 * view it has found for later calls. The view decides whether a request opens, waits or is
 * dropped, so the pop-up needn't be visible when a call returns.
 */
using Norvel.App;

namespace Norvel.PopUps;

/// <summary>Messages and questions of the authoring tool.</summary>
public sealed class EditorPopupsSystem : AppSystem
{
    EditorPopupsView? view;

    public void Toast(string inMessage) => Open(PopupList.Toast, PopUpIconType.None, inMessage);
    public void QuickInfo(string inText) => Open(PopupList.QuickPopup, PopUpIconType.Info, inText);
    public void QuickError(string inText) => Open(PopupList.QuickPopup, PopUpIconType.Error, inText);
    public void QuickWarning(string inText) => Open(PopupList.QuickPopup, PopUpIconType.Warning, inText);
    public void YesOrNoInfo(string inText, Action? inYes, Action? inNo, Func<bool>? inIsSettled = null, bool inYesIsHarmless = false, bool inBothChange = false) =>
        Open(PopupList.YesOrNoPopup, PopUpIconType.Info, inText, inYes, inNo, inIsSettled, inYesIsHarmless, inBothChange);
    public void YesOrNoError(string inText, Action? inYes, Action? inNo) => Open(PopupList.YesOrNoPopup, PopUpIconType.Error, inText, inYes, inNo);
    public void YesOrNoWarning(string inText, Action? inYes, Action? inNo, Func<bool>? inIsSettled = null, Component? inForm = null, Func<string?>? inNews = null) =>
        Open(PopupList.YesOrNoPopup, PopUpIconType.Warning, inText, inYes, inNo, inIsSettled, inForm: inForm, inNews: inNews);

    void Open(PopupList inKind, PopUpIconType inIcon, string inText, Action? inYes = null, Action? inNo = null, Func<bool>? inIsSettled = null,
        bool inYesIsHarmless = false, bool inBothChange = false, Component? inForm = null, Func<string?>? inNews = null)
    {
        // A view that has gone with its scene is looked up again. If none is found, the request is
        // dropped without running either action.
        if (!view.IsAlive()) view = GetPanel<EditorPopupsView>();
        // Yes stands out in every question asked here, whereas QuickChoice in PlayerPopUpsSystem
        // makes no stand out by default.
        view?.OpenPopup(new()
        {
            popupType = inKind, popupIcon = inIcon, message = inText, action1 = inYes, action2 = inNo, yesIsNextStep = true,
            yesIsHarmless = inYesIsHarmless, bothChange = inBothChange, isSettled = inIsSettled, form = inForm, news = inNews
        });
    }

    public override void ReleaseReferences() => view = null;
}
