namespace Norvel.PopUps;

/// <summary>
/// The pop-ups of the authoring tool. A new pop-up closes a message that is open, but waits until an open question is answered. While another
/// pop-up is still opening, a new question waits, and a new message is dropped.
/// </summary>
public sealed class EditorPopupsView : PopupsView
{
    protected override bool Replaces => false;
    protected override string PopupWord => "Popup";

    public static EditorPopupsView Build(Builder inScene)
    {
        var view = PopupLayout.View<EditorPopupsView>(inScene, "EditorPopups");
        var inside = view.Inside();
        view.popups =
        [
            new(PopupList.QuickPopup, QuickPopup.Build(inside, PopupStyle.Staff), true),
            new(PopupList.YesOrNoPopup, YesOrNoPopup.Build(inside, PopupStyle.Staff), true),
            new(PopupList.Toast, Toast.Build(inside), false),
            new(PopupList.DetailsPopup, DetailsPopup.Build(inside, PopupStyle.Staff), true),
        ];
        return view;
    }
}
