namespace Norvel.PopUps;

/// <summary>
/// The pop-ups of the authoring tool. Each closes before the next one opens, a question only after it was answered. A message that arrives
/// while another pop-up is opening is dropped.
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
