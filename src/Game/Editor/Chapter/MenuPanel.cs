using Norvel.App;
using Norvel.Ui;
using Norvel.Ui.Staff;

namespace Norvel.Editor.Chapter;

/// <summary>The panel with the list of the chapter's exercises.</summary>
public sealed class MenuPanel : AppPanel
{
    const float Side = 16, ListTop = 83;

    StaffBusy busy = null!;

    public Button newExerciseBtn = null!;
    public ScrollView mainHolder = null!;

    /// <summary>Whether the list is longer than its visible part.</summary>
    public bool IsFull => mainHolder.Content.Height > mainHolder.Rect.Height;
    public SceneObject Entries => mainHolder.Content.Object;

    public static MenuPanel Build(Builder inScene)
    {
        var panel = inScene.StaffPanel("Exercises").Edge(Anchor.Left, 420, 21, PermanentUIPanel.Height + 20, 20).Object.Add<MenuPanel>();
        var inside = panel.Inside();
        panel.newExerciseBtn = inside.StaffPush("New exercise", "New exercise", StaffLook.Outline, "plus").At(Anchor.Top, 0, -Side);
        panel.newExerciseBtn.Width(420 - 2 * Side);
        panel.newExerciseBtn.Dress().ShowGlyph("plus", false, 34, new(FromRight: false));
        panel.busy = inside.StaffBusy("Creating").At(Anchor.Top, 0, -Side - 8).Size(420 - 4 * Side, 44).Hidden();
        panel.mainHolder = inside.StaffColumn("Entries", Side).Fill(Side, ListTop, 0, 8);
        return panel;
    }

    /// <summary>Arranges the list at once. Without this call, that happens before the next frame is drawn.</summary>
    public void UpdateSize() => Entries.Get<ColumnGroup>()!.Layout();

    /// <summary>Shows that an exercise or question is being created, if that takes more than a moment.</summary>
    public void ShowBusy(bool inIsCreating)
    {
        CancelCall(nameof(ShowBusy));
        if (inIsCreating) CallLater(nameof(ShowBusy), () => Show(true), 0.3f);
        else Show(false);
    }

    void Show(bool inIsCreating)
    {
        newExerciseBtn.Object.Active = !inIsCreating;
        busy.Object.Active = inIsCreating;
    }

    public void ScrollToTarget(Component inEntry)
    {
        UpdateSize();
        mainHolder.Reveal(inEntry.Rect);
    }
}
