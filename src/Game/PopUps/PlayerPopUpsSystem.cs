using Norvel.App;

namespace Norvel.PopUps;

/// <summary>Shows messages and questions in the scenes of pupils and parents. The pop-up scene is loaded with the first one.</summary>
public sealed class PlayerPopUpsSystem : AppSystem, IErrorMessages
{
    PlayerPopUpsView? view;

    /// <param name="inAction">Runs after the user has confirmed the pop-up and it has closed.</param>
    public void QuickInfo(string inMessage, Action? inAction = null) =>
        OpenPopup(new() { popupType = PopupList.QuickPopup, message = inMessage, popupIcon = PopUpIconType.Info, action1 = inAction });

    public void QuickError(string inMessage, Action? inAction = null) =>
        OpenPopup(new() { popupType = PopupList.QuickPopup, message = inMessage, popupIcon = PopUpIconType.Error, action1 = inAction });

    public void QuickChoice(string inMessage, Action? inYesAction, Action? inNoAction) => QuickChoice(inMessage, inYesAction, inNoAction, null, null);

    /// <param name="inYesText">The label of the yes button. If it is empty, the button keeps its own label.</param>
    /// <param name="inYesIsNextStep">Makes yes stand out as the next step. By default no stands out, as the safe answer.</param>
    /// <param name="inUnanswered">Runs instead of the two actions when another pop-up replaces this one, or when the scene changes.</param>
    /// <param name="inYesIsHarmless">Yes changes nothing, so the Escape key means yes instead of no.</param>
    public void QuickChoice(string inMessage, Action? inYesAction, Action? inNoAction, string? inYesText, string? inNoText, bool inYesIsNextStep = false,
        Action? inUnanswered = null, bool inYesIsHarmless = false) =>
        OpenPopup(new()
        {
            popupType = PopupList.YesOrNoPopup, message = inMessage, popupIcon = PopUpIconType.Info, action1 = inYesAction, action2 = inNoAction,
            YesText = inYesText, NoText = inNoText, yesIsNextStep = inYesIsNextStep, yesIsHarmless = inYesIsHarmless, unanswered = inUnanswered
        });

    /// <param name="inPicture">A picture of what the message is about, shown before the text.</param>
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
