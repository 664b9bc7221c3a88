/*
 * Builds the parts of the chapter screen and places the tabs, the tiles and the note that replaces
 * them. Build runs once; the other half of the class then creates the tabs and calls
 * ArrangeGroups, or ShowNote if there are none. While the panel is enabled, a change of the
 * display's size arranges the tabs again.
 */
using System.Numerics;
using Norvel.Figure;
using Norvel.Pupil;
using Norvel.Pupil.Pet;
using Norvel.Ui;

namespace Norvel.Shell.Browser;

partial class ChaptersPanel
{
    /// <summary>
    /// TilesTop suits a single row of tabs, which ends at 182 + 88 = 270 and so leaves 38 above the
    /// tiles.
    /// </summary>
    const float TabsTop = 182, TabGap = 20, TilesTop = 308;

    BrowserHeader header = null!;
    CustomGridLayout groupsHolder = null!;
    PopIn groupsEntrance = null!;
    TileField field = null!;
    /// <summary>
    /// Null while there are tabs; GenerateChapterGroups destroys the old note before it may ask for
    /// another.
    /// </summary>
    EmptyNote? note;

    public static ChaptersPanel Build(Builder inScene)
    {
        var panel = inScene.Add<ChaptersPanel>("Chapters").Fill();
        var inside = panel.Inside();
        panel.field = TileField.Build(inside, "Chapters", TilesTop, inGrowsFewTiles: true);
        panel.groupsHolder = inside.Add<CustomGridLayout>("Groups").Edge(Anchor.Top, ChapterGroupButton.Height, TileField.Side, TileField.Side, TabsTop);
        panel.groupsEntrance = panel.groupsHolder.Object.Add<PopIn>();
        panel.groupsHolder.spacing = new Vector2(TabGap);
        panel.header = BrowserHeader.Build(inside);
        panel.header.Back.OnClick += panel.BackToSubjects;
        return panel;
    }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        Host.Display.OnResized += ArrangeGroups;
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        Host.Display.OnResized -= ArrangeGroups;
    }

    /// <summary>Arranges the tabs of the groups. If they take several rows, the chapters move down.</summary>
    void ArrangeGroups()
    {
        // A resize can also come while there are no tabs; the tiles' top then stays as it is.
        if (groupButtons.Count == 0) return;
        groupsHolder.layout = Reading.Layout;
        groupsHolder.alignment = Reading.Of(Alignment.UpperLeft);
        groupsHolder.UpdateLayout();
        // Uses the line count of the layout just updated. Two rows give 308 + 1 * (88 + 20) = 416.
        field.Top = TilesTop + (groupsHolder.LineCount - 1) * (ChapterGroupButton.Height + TabGap);
    }

    /// <param name="inIsEmpty">True if the subject has no chapters yet, false if they couldn't be loaded.</param>
    void ShowNote(bool inIsEmpty)
    {
        note = inIsEmpty
            ? EmptyNote.Build(this.Inside(), "Note", TumboState.Asleep, UiTexts.Get("ChaptersEmptyTitle"), UiTexts.Get("ChaptersEmptyText"), UiTexts.Get("ChaptersEmptyButton"))
            : EmptyNote.BuildFailure(this.Inside());
        note.At(Anchor.Center, 0, -110).Tumbo.Variant = Tumbo.Model?.id ?? 1;
        // An empty subject offers nothing to retry, so its button leads back; after a failure the
        // button loads the subject again.
        note.Button.OnClick += inIsEmpty ? BackToSubjects : TryAgain;
        if (!inIsEmpty) this.LeaveWhenGone();
    }
}
