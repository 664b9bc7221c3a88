/*
 * Holds the four pop-ups for pupils and parents in the popups list, which Build fills and both
 * lookups search. A question that is closing still counts as open in PopupBase, so IsAsking also
 * checks IsClosing.
 */
namespace Norvel.PopUps;

/// <summary>The pop-ups of pupils and parents.</summary>
public sealed class PlayerPopUpsView : PopupsView
{
    /// <summary>
    /// A new request doesn't wait for an answer here, unlike in EditorPopupsView.
    /// </summary>
    protected override bool Replaces => true;
    protected override string PopupWord => "PopUp";

    public QuickPopup? QuickPopup => popups.Find(static row => row.type == PopupList.QuickPopup)?.popup as QuickPopup;

    /// <summary>True while this form's question is open and not answered.</summary>
    public bool IsAsking(Component? inForm) => popups.Exists(row => row.popup is YesOrNoPopup { IsOpen: true, IsClosing: false } question && question.form == inForm);

    public static PlayerPopUpsView Build(Builder inScene)
    {
        var view = PopupLayout.View<PlayerPopUpsView>(inScene, "PlayerPopUps");
        var inside = view.Inside();
        // Read once, while the scene is built: the cards keep these styles until the view is built
        // again.
        var isForParents = !PopupStyle.IsForChildren;
        view.popups =
        [
            new(PopupList.QuickPopup, QuickPopup.Build(inside, isForParents ? PopupStyle.Adult : PopupStyle.Message), true),
            new(PopupList.YesOrNoPopup, YesOrNoPopup.Build(inside, isForParents ? PopupStyle.Adult : PopupStyle.Question), true),
            new(PopupList.Toast, Toast.Build(inside), false),
            new(PopupList.DetailsPopup, DetailsPopup.Build(inside, PopupStyle.Details), true),
        ];
        return view;
    }
}
