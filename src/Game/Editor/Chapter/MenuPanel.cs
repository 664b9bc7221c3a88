using Norvel.App;
using Norvel.Ui;
using Norvel.Ui.Staff;

namespace Norvel.Editor.Chapter;

/// <summary>The exercises of the chapter, one below the other.</summary>
public sealed class MenuPanel : AppPanel
{
    const float Side = 16, ListTop = 83;

    StaffBusy busy = null!;

    public Button newExerciseBtn = null!;
    public ScrollView mainHolder = null!;

    /// <summary>Whether there is more than the window shows.</summary>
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

    /// <summary>The list grows and shrinks with its entries by itself; this is for those who can't wait for the frame to end.</summary>
    public void UpdateSize() => Entries.Get<ColumnGroup>()!.Layout();

    /// <summary>Without a connection something new may take long; typing goes on meanwhile.</summary>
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
