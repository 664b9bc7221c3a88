/*
 * Builds the dialog's frame and places what SelectTemplateSystem puts into it. Category buttons
 * are added one by one to a column on the left, while template buttons are spawned under Templates
 * and then laid out by Arrange in a grid of three columns.
 */
using Norvel.Ui;
using Norvel.Ui.Staff;

namespace Norvel.Editor.Chapter;

/// <summary>The dialog for choosing an exercise kind: the categories on the left, the kinds of one category beside them.</summary>
public sealed class SelectTemplateView : StaffDialog
{
    const float Width = 1349, Top = 104, GroupsWidth = 293, Gap = 17;
    const int Columns = 3;

    ColumnGroup groups = null!;
    ScrollView templateScroller = null!;
    Text templateCounterText = null!;

    public SceneObject Templates => templateScroller.Content.Object;

    public static SelectTemplateView Build(Builder inScene)
    {
        var view = inScene.StaffDialog<SelectTemplateView>("Templates", "Choose a template", Width, 970);
        view.Cross(() => view.ClosePanel());
        var inside = view.Card.Inside();
        view.groups = inside.Column("Groups", 9).At(Anchor.UpperLeft, Edge, -Top).Size(GroupsWidth, 0).Fitted(inWidth: false);
        view.groups.Pivot(0.5f, 1);
        view.templateScroller = inside.Scroll("Kinds").Fill(Edge + GroupsWidth + 36, Top, 8, Edge);
        view.templateCounterText = inside.Text("Count", "", 24, 500, Look.InkSoft, TextAnchor.MiddleRight).At(Anchor.UpperRight, -Edge - 80, -32).Size(600, 48);
        return view;
    }

    internal TemplateCategoryBtn AddCategory(TemplateCategory inCategory, bool inHasTemplates) => Host.Build(groups.Object, inside => TemplateCategoryBtn.Build(inside, inCategory, inHasTemplates));

    /// <summary>
    /// Must run after each change of the buttons, since it sets both their places and the height
    /// that can be scrolled.
    /// </summary>
    internal void Arrange(List<TemplateBtn> inTemplates)
    {
        // Columns are filled from left to right, then row by row. The button at index 4 stands in
        // column 1 of row 1, at 323 to the right and 204 down.
        for (var i = 0; i < inTemplates.Count; i++)
            inTemplates[i].At(Anchor.UpperLeft, i % Columns * (TemplateBtn.Width + Gap), -(i / Columns) * (TemplateBtn.Height + Gap));
        // The division rounds up to whole rows: 7 buttons give 9 / 3 = 3 rows and a height of 612,
        // and no buttons give 0.
        templateScroller.Content.Height = (inTemplates.Count + Columns - 1) / Columns * (TemplateBtn.Height + Gap);
        templateScroller.VerticalPosition = 1;
    }

    public void ShowCount(TemplateCounter? inCount) => templateCounterText.Value = inCount == null ? "" : $"Total Count: {inCount.totalCount}   Total in Level: {inCount.totalInLevel}";
}
