using Norvel.App;
using Norvel.PopUps;
using Norvel.Presentation;
using Norvel.Ui;

namespace Norvel.Play;

/// <summary>Short messages in the language of the exercise, like everything around it.</summary>
static class PlayMessages
{
    public static void Say(string inTextId, PopUpIconType inIcon = PopUpIconType.Info) => AddressableScenesSystem.OpenScene(AddressableScenesList.PlayerPopUps, () =>
    {
        var button = Application.Need<PlayerPopUpsView>().QuickPopup?.ConfirmationText;
        button?.SetText(PlayLanguage.Text("ButtonOk"), MultiStyleText.KindFor(Reading.Chapter.Layout), Reading.Chapter.Layout);
        Application.Need<PlayerPopUpsSystem>().OpenPopup(new() { popupType = PopupList.QuickPopup, message = PlayLanguage.Text(inTextId), popupIcon = inIcon });
    });
}
