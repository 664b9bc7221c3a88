/*
 * Offers a parent who is adding a child the existing children that AddStudentPanel found by name
 * or school year. Show stores the two callbacks, picks the heading, fills the row with pooled
 * cards and opens the panel. The confirm button runs the first callback, which creates the child,
 * and the cancel button runs the second, which closes the form. Tapping a card also runs the
 * second and then loads that child. All three go through Leave.
 */
using System.Numerics;
using Norvel.App;
using Norvel.Ui;

namespace Norvel.Accounts.Children;

/// <summary>
/// Shows the children of the family who may be the same as the new one. The parent can open one of them, or add the new child all the same.
/// </summary>
public sealed class AlertPopUp : CardScreen
{
    const float Width = 900, Inner = Width - 2 * Edge, Edge = 48, Gap = 32, Buttons = 400;

    readonly List<StudentAccountCard> studentAccountCards = [];
    ScrollView row = null!;
    Action? confirm, back;

    public Button confirmButton = null!, cancel = null!;
    public CustomGridLayout studentsHolder = null!;

    public static AlertPopUp Build(Builder inScene)
    {
        var panel = inScene.CardScreen<AlertPopUp>("Same year", 12, Width, 810);
        var (inside, reading) = (panel.Card.Inside(), Reading.Program);
        var advice = inside.Text("Advice", UiTexts.Get("AddChildSameYearText"), 36, 500, Look.InkSoft, reading.Start).Size(Inner, 56).At(reading, Anchor.UpperLeft, Edge + 8, -124);
        advice.Overflow = TextOverflow.Shrink;
        panel.row = inside.ScrollAcross("Children").Edge(Anchor.Top, StudentAccountCard.AlertHeight + 56, 16, 16, 200);
        panel.row.HorizontalBar!.Edge(Anchor.Bottom, 14, Edge, Edge);
        panel.studentsHolder = panel.row.Content.Object.Add<CustomGridLayout>();
        // Both horizontal anchors and the pivot lie on the side where reading starts, so the
        // holder grows away from that side when ShowChildren sets its width.
        panel.studentsHolder.Rect.AnchorMin = new Vector2(reading.FromRight ? 1 : 0, 0);
        panel.studentsHolder.Rect.AnchorMax = panel.studentsHolder.Rect.Pivot = new Vector2(reading.FromRight ? 1 : 0, 1);
        panel.studentsHolder.layout = reading.Layout;
        panel.studentsHolder.alignment = Alignment.MiddleCenter;
        panel.studentsHolder.spacing = new Vector2(Gap, 0);
        // This button gives 80 units to its neighbour: 804 - 400 - 24 - 80 = 300 here and 400 + 80
        // = 480 there. With the gap of 24 they fill Inner exactly.
        panel.cancel = inside.Push("Return", UiTexts.Get("AddChildReturn"), Look.White).Framed().At(reading, Anchor.LowerLeft, Edge, 46).Width(Inner - Buttons - 24 - 80);
        panel.confirmButton = inside.Push("Add another", UiTexts.Get("AddChildAnother"), Look.Adult).At(reading, Anchor.LowerRight, -Edge, 46).Width(Buttons + 80);
        return panel;
    }

    public override void Initialize(Application app)
    {
        base.Initialize(app);
        // Closing this card leaves the form behind it as it is.
        CloseWith(() => ClosePanel());
        cancel.OnClick += () => Leave(back);
        confirmButton.OnClick += () => Leave(confirm);
    }

    /// <summary>
    /// Expects at least one child: for an empty list All is true for every level, so the first
    /// level would be named.
    /// </summary>
    public void Show(IReadOnlyList<UserModel> inChildren, Action inConfirm, Action inReturn)
    {
        (confirm, back) = (inConfirm, inReturn);
        // Children of the same name may be in different school years: then no year is named.
        var year = Application.GetPlayerModel()!.levels.Find(level => inChildren.All(child => child.levelId == level.id))?.name;
        // Two children in different years leave year null and get the same-name text. A single
        // child whose level is known gets the text for one, even if it was found by its name.
        Head(string.Format(null, UiTexts.Get(year == null ? "AddChildSameName" : inChildren.Count == 1 ? "AddChildSameYearOne" : "AddChildSameYearSeveral"), year));
        ShowChildren(inChildren);
        OpenPanel();
    }

    void ShowChildren(IReadOnlyList<UserModel> inChildren)
    {
        var pool = Need<PoolSystem>();
        foreach (var old in studentAccountCards)
        {
            // The cards are reused, so a handler left on one would run beside the handler added at
            // its next use.
            old.ForgetListeners();
            pool.Despawn(old.Object);
        }
        studentAccountCards.Clear();
        foreach (var child in inChildren)
        {
            var card = pool.Spawn<StudentAccountCard>("StudentAlertCard", studentsHolder.Object);
            card.Initialize();
            card.BindData(child);
            // The parent has found the child in the list, so the form for a new one is closed.
            card.OnSelectStudent += chosen => Leave(() =>
            {
                back?.Invoke();
                Need<StudentListSystem>().LoadStudent(chosen);
            });
            studentAccountCards.Add(card);
        }
        // Three cards need 3 * AlertWidth + 2 * 32 + 2 * 48. A row with fewer cards is widened to
        // the visible width, so that they stand in its middle.
        var width = inChildren.Count * (StudentAccountCard.AlertWidth + Gap) - Gap + 2 * Edge;
        studentsHolder.Rect.Width = MathF.Max(width, row.Rect.Width);
        studentsHolder.UpdateLayout();
        row.HorizontalPosition = Reading.Program.FromRight ? 1 : 0;
    }

    /// <summary>
    /// Only the first choice counts: once the panel is closed, a further click does nothing. The
    /// panel closes before the action runs.
    /// </summary>
    void Leave(Action? inThen)
    {
        if (!IsOpen) return;
        ClosePanel();
        inThen?.Invoke();
    }

    public override void ReleaseReferences()
    {
        base.ReleaseReferences();
        confirm = back = null;
        studentAccountCards.Clear();
    }
}
