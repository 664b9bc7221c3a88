using Norvel.App;
using Norvel.Ui;

namespace Norvel.Play;

/// <summary>Shows messages during play. Their texts and buttons are in the language of the chapter, like everything around them.</summary>
static class PlayMessages
{
    public static void Show(string inTextId, PopUpIconType inIcon = PopUpIconType.Info) => Application.Need<PlayerPopUpsSystem>().OpenPopup(new()
    {
        popupType = PopupList.QuickPopup, message = PlayLanguage.Text(inTextId), popupIcon = inIcon, YesText = PlayLanguage.Text("PlayOk")
    });

    /// <summary>Asks the pupil a question. Nothing happens if the answer is no.</summary>
    public static void Ask(string inTextId, string inYesId, string inNoId, Action inYes) => Application.Need<PlayerPopUpsSystem>().OpenPopup(new()
    {
        popupType = PopupList.YesOrNoPopup, message = PlayLanguage.Text(inTextId), popupIcon = PopUpIconType.Info, action1 = inYes,
        YesText = PlayLanguage.Text(inYesId), NoText = PlayLanguage.Text(inNoId)
    });
}
