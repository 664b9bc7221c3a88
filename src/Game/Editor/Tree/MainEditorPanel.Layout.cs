/*
 * Builds the controls of the content tree: a head bar, a foot bar and four columns between them.
 * Build creates them, links each column to the next one and fills the fields that Initialize
 * attaches its listeners to. Within a bar the order of building matters, because some controls are
 * placed by the width of one built before. ShowUser and ShowPlace fill in the texts that depend on
 * the user and the chosen records.
 */
using Norvel.App;
using Norvel.Editor.Families;
using Norvel.Messages;
using Norvel.Ui;
using Norvel.Ui.Scenery;
using Norvel.Ui.Staff;

namespace Norvel.Editor.Tree;

partial class MainEditorPanel
{
    const float Edge = 40, Gap = 18, HeadHeight = 98, FootHeight = 110;

    Text userName = null!;
    Image userGlyph = null!;
    StaffPath place = null!;
    Component busy = null!;
    /// <summary>
    /// Stays null if there is no common server; ShowWaiting then does nothing.
    /// </summary>
    NotificationsButtonAnimation? messages;

    public static MainEditorPanel Build(Builder inScene)
    {
        var panel = inScene.Box("ContentTree", StaffLook.Page).Fill().Object.Add<MainEditorPanel>();
        var inside = panel.Inside();
        panel.BuildHead(Bar(inside, "Head", Anchor.Top, HeadHeight));
        panel.BuildFoot(Bar(inside, "Foot", Anchor.Bottom, FootHeight));
        // Each column takes a quarter of the width, including its gap.
        var columns = inside.Group("Columns").Fill(Edge, HeadHeight + 34, Edge - Gap, FootHeight + 30).Inside();
        panel.levels = Column<LevelsHolder>(columns, "Levels", 0);
        panel.subjects = Column<SubjectHolder>(columns, "Subjects", 1);
        panel.chaptersType = Column<ChapterTypeHolder>(columns, "Chapter types", 2);
        panel.chapters = Column<ChaptersHolder>(columns, "Chapters", 3);
        // An opened entry fills the column linked here, so the columns must exist before this.
        panel.levels.subjectsHolder = panel.subjects;
        panel.subjects.chaptersTypeHolder = panel.chaptersType;
        panel.chaptersType.chaptersHolder = panel.chapters;
        // Chapter types have no such button; OnChangeAddButtonStatus does nothing for a type that
        // isn't in this list.
        panel.createButtons =
        [
            CreateButton.Build(panel.levels.Inside(), CreationSectionType.Level),
            CreateButton.Build(panel.subjects.Inside(), CreationSectionType.Subject),
            CreateButton.Build(panel.chapters.Inside(), CreationSectionType.Chapter),
        ];
        return panel;
    }

    static Builder Bar(Builder inInside, string inName, Anchor inEdge, float inHeight)
    {
        var bar = inInside.Box(inName, Look.Paper).Edge(inEdge, inHeight);
        // The line lies on the edge that faces the columns: at the bottom of the head and at the
        // top of the foot.
        bar.Inside().Box("Line", StaffLook.Line).Edge(inEdge == Anchor.Top ? Anchor.Bottom : Anchor.Top, 2).Untouchable();
        return bar.Inside();
    }

    static T Column<T>(Builder inColumns, string inTitle, int inPlace) where T : Component, new()
    {
        var column = ButtonsHolder.Build<T>(inColumns, inTitle);
        column.Rect.AnchorMin = new(inPlace / 4f, 0);
        column.Rect.AnchorMax = new((inPlace + 1) / 4f, 1);
        column.Rect.OffsetMin = default;
        // The last column has this gap too. The group therefore ends Edge - Gap = 22 from the
        // right, and 22 + 18 gives the same 40 as on the left.
        column.Rect.OffsetMax = new(-Gap, 0);
        return column;
    }

    void BuildHead(Builder inHead)
    {
        var name = inHead.Wordmark(53).At(Anchor.Left, Edge);
        inHead.Text("Editor", "Editor", 28, 700, Look.InkSoft, TextAnchor.MiddleLeft).At(Anchor.Left, Edge + name.Rect.Width + 22).Size(160, 48);
        // No other computer reaches the program's own back-end, so no family waits for an answer there.
        if (inHead.Host.Service<ProgramSettings>().HasCommonServer)
            messages = NotificationsButtonAnimation.Of(inHead.StaffPush("Messages", "Messages", inGlyph: "chat").At(Anchor.Center), static () => Need<FamilyTalksPanel>().OpenDialog());
        logOutBtn = inHead.StaffPush("Log out", "Sign out", inGlyph: "exit").At(Anchor.Right, -Edge);
        userName = inHead.Text("User", "", StaffLook.TextSize, 500, Look.InkSoft, TextAnchor.MiddleRight).At(Anchor.Right, -Edge - logOutBtn.Rect.Width - 24).Size(0, 48);
        userGlyph = inHead.Image("User glyph", inHead.Host.Pictures.Glyph("user", Look.InkSoft)).Size(34, 34).Untouchable();
    }

    /// <summary>Shows how many families wait for an answer.</summary>
    internal void ShowWaiting(int inFamilies) => messages?.SetNotifications(inFamilies);

    void ShowUser(string inName)
    {
        userName.Value = inName;
        // The text is built with width 0, so it is measured for each name before the glyph is
        // placed. From the right edge come 40, the button, 24, the name, 12 and then the glyph.
        userName.Width(userName.PreferredWidth + 1);
        userGlyph.At(Anchor.Right, -Edge - logOutBtn.Rect.Width - 36 - userName.Rect.Width);
    }

    void BuildFoot(Builder inFoot)
    {
        startEditorBtn = inFoot.StaffPush("Edit chapter", "Edit chapter", StaffLook.Next, "next", true).Size(276, 72).At(Anchor.Right, -Edge);
        // Needs the button built above: with its width of 276, the path ends 40 + 276 + 32 = 348
        // from the right edge.
        place = inFoot.StaffPath("Place", inLeadsOn: true).Fill(Edge, 0, Edge + startEditorBtn.Rect.Width + 32, 0);
        busy = inFoot.StaffBusy("Opening").At(Anchor.Right, -Edge - startEditorBtn.Rect.Width - 24).Size(220, 44).Hidden();
    }

    /// <summary>Shows the complete names of the chosen entries, because the columns may have cut them off.</summary>
    void ShowPlace()
    {
        // The models must be up to date before this call. When a subject is chosen, for example,
        // Forget has already cleared the chapter type and the chapter, so the last two names are
        // null.
        var models = Models;
        place.Show(models.selectedLevel?.name, models.selectedSubject?.title, models.selectedChapterType?.name, models.selectedChapter?.title);
    }
}
