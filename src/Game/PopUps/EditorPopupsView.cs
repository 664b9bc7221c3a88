namespace Norvel.PopUps;

/// <summary>The pop-ups of the authoring tool. One goes before the next comes, a question only once it is answered. A message is dropped while something else appears.</summary>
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
