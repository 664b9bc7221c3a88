using Norvel.App;

namespace Norvel.PopUps;

/// <summary>The one way in which the scenes of pupils and parents say something to the user. The screen for it is loaded with the first message.</summary>
public sealed class PlayerPopUpsSystem : AppSystem, IErrorMessages
{
    PlayerPopUpsView? view;

    /// <param name="inAction">Runs after the pop-up was confirmed and has gone.</param>
    public void QuickInfo(string inMessage, Action? inAction = null) =>
        OpenPopup(new() { popupType = PopupList.QuickPopup, message = inMessage, popupIcon = PopUpIconType.Info, action1 = inAction });

    public void QuickError(string inMessage, Action? inAction = null) =>
        OpenPopup(new() { popupType = PopupList.QuickPopup, message = inMessage, popupIcon = PopUpIconType.Error, action1 = inAction });

    public void QuickChoice(string inMessage, Action? inYesAction, Action? inNoAction) => QuickChoice(inMessage, inYesAction, inNoAction, null, null);

    /// <param name="inYesText">An absent or empty one leaves the button its own text.</param>
    /// <param name="inYesIsNextStep">Yes stands out as the next step, in place of the safe no.</param>
    /// <param name="inUnanswered">Runs in place of both when another pop-up takes the place of this one.</param>
    /// <param name="inYesIsHarmless">Yes changes nothing, so that Escape may mean it in place of no.</param>
    public void QuickChoice(string inMessage, Action? inYesAction, Action? inNoAction, string? inYesText, string? inNoText, bool inYesIsNextStep = false,
        Action? inUnanswered = null, bool inYesIsHarmless = false) =>
        OpenPopup(new()
        {
            popupType = PopupList.YesOrNoPopup, message = inMessage, popupIcon = PopUpIconType.Info, action1 = inYesAction, action2 = inNoAction,
            YesText = inYesText, NoText = inNoText, yesIsNextStep = inYesIsNextStep, yesIsHarmless = inYesIsHarmless, unanswered = inUnanswered
        });

    /// <param name="inPicture">Before the words, of what they are about.</param>
    public void Toast(string inMessage, Picture? inPicture = null) => OpenPopup(new() { popupType = PopupList.Toast, message = inMessage, image = inPicture });

    public void Details(string inMessage, string? inSecondText, Picture? inImage, Action? inAction = null) =>
        OpenPopup(new() { popupType = PopupList.DetailsPopup, message = inMessage, extraText = inSecondText, popupIcon = PopUpIconType.Info, image = inImage, action1 = inAction });

    public void OpenPopup(PopupParameters inRequest) =>
        AddressableScenesSystem.OpenScene(AddressableScenesList.PlayerPopUps, () =>
        {
            // The pop-up scene may have been unloaded and loaded again.
            if (!view.IsAlive()) view = GetPanel<PlayerPopUpsView>();
            view?.OpenPopup(inRequest);
        });

    public override void ReleaseReferences() => view = null;
}
