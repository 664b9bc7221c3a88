using Norvel.Ui;
using Norvel.Ui.Staff;

namespace Norvel.Editor.Tree;

partial class ButtonsHolder
{
    const float ListTop = 88, Side = 14;

    ScrollView view = null!;
    CanvasGroup group = null!;

    /// <summary>Builds a column with its title. Its <typeparamref name="T"/> and its <see cref="ButtonsHolder"/> are on the same object.</summary>
    internal static T Build<T>(Builder inInside, string inTitle) where T : Component, new()
    {
        var panel = inInside.StaffPanel(inTitle);
        var holder = panel.Object.Add<ButtonsHolder>();
        var inside = panel.Inside();
        inside.Text("Title", inTitle, 30, 800, Look.Ink, TextAnchor.MiddleLeft).At(Anchor.UpperLeft, 28, -22).Size(300, 48);
        holder.view = inside.StaffColumn("Entries", Side).Fill(Side, ListTop, 0, Side);
        holder.group = holder.view.Content.Object.Get<CanvasGroup>()!;
        return panel.Object.Add<T>();
    }
}
