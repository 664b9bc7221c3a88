using Norvel.App;
using Norvel.Ui;

namespace Norvel.Play;

/// <summary>What the program says in play: in the language of the exercise, like everything around it, with all its buttons.</summary>
static class PlayMessages
{
    public static void Say(string inTextId, PopUpIconType inIcon = PopUpIconType.Info) => Application.Need<PlayerPopUpsSystem>().OpenPopup(new()
    {
        popupType = PopupList.QuickPopup, message = PlayLanguage.Text(inTextId), popupIcon = inIcon, YesText = PlayLanguage.Text("PlayOk")
    });

    /// <summary>A question that changes nothing when it is answered with no.</summary>
    public static void Ask(string inTextId, string inYesId, string inNoId, Action inYes) => Application.Need<PlayerPopUpsSystem>().OpenPopup(new()
    {
        popupType = PopupList.YesOrNoPopup, message = PlayLanguage.Text(inTextId), popupIcon = PopUpIconType.Info, action1 = inYes,
        YesText = PlayLanguage.Text(inYesId), NoText = PlayLanguage.Text(inNoId)
    });
}
