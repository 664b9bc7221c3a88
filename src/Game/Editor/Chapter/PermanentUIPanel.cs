using Norvel.App;
using Norvel.Editor.Arrange;
using Norvel.Ui;
using Norvel.Ui.Staff;

namespace Norvel.Editor.Chapter;

/// <summary>The bar above an open chapter: the button to leave it, its name and place in the content tree, and the state of saving.</summary>
public sealed partial class PermanentUIPanel : AppPanel
{
    public const float Height = 84;
    const float Edge = 28, TextStart = 168;

    ChapterIconButton chapterIcon = null!;
    Text chapterTitleTxt = null!;
    StaffPath levelSubject = null!;
    RowGroup end = null!;

    public Button closeBtn = null!;

    /// <summary>The end of the bar. Controls that are added here stand to the right of the state of saving.</summary>
    public Builder End => end.Inside();

    public static PermanentUIPanel Build(Builder inScene)
    {
        var bar = inScene.Box("Bar", Look.Paper).Edge(Anchor.Top, Height);
        var panel = bar.Object.Add(new PermanentUIPanel { permanent = true });
        var inside = bar.Inside();
        inside.Box("Line", StaffLook.Line).Edge(Anchor.Bottom, 2).Untouchable();
        panel.closeBtn = inside.StaffTool("Leave chapter", "back", StaffLook.Quiet).At(Anchor.Left, Edge).LeadsOut();
        panel.chapterIcon = ChapterIconButton.Build(inside).At(Anchor.Left, 99);
        panel.chapterTitleTxt = inside.Text("Chapter", "", 28, 800, Look.Ink, TextAnchor.MiddleLeft);
        panel.chapterTitleTxt.Overflow = TextOverflow.Ellipsis;
        panel.levelSubject = inside.StaffPath("Place", 20);
        panel.end = inside.Row("End", 16, Anchor.Right).Edge(Anchor.Right, 0, inDistance: Edge);
        SavingState.Build(panel.End);
        panel.BuildModes();
        return panel;
    }

    public void ShowChapter(EditorModels inModels)
    {
        const float Width = 900;
        var chapter = inModels.selectedChapter!;
        chapterIcon.Initialize();
        chapterTitleTxt.Value = chapter.title;
        chapterTitleTxt.At(Anchor.UpperLeft, TextStart, -4).Size(Width, 42);
        levelSubject.At(Anchor.UpperLeft, TextStart, -32).Size(Width, 44);
        levelSubject.Show(inModels.selectedLevel?.name, inModels.selectedSubject?.title);
    }
}
