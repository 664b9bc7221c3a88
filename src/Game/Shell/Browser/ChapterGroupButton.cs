/*
 * Builds the tab of a chapter group, sizes it to the group's name and reports taps on it. BindData
 * leaves the colours and the selection alone, so a pooled tab keeps its former state until
 * ChaptersPanel calls Select on one tab and Unselect on the others.
 */
using Norvel.App;
using Norvel.Ui;
using SkiaSharp;

namespace Norvel.Shell.Browser;

/// <summary>The tab of a group of chapters.</summary>
public sealed class ChapterGroupButton : SceneBehaviour
{
    public const float Height = 88;

    static readonly ButtonLook unselected = new(Look.Paper, Look.PaperLip, Look.InkSoft);

    Button mainButton = null!;

    public event Action<ChapterGroupButton>? OnSelectChapterGroup;

    public ChapterTypeModel Data { get; private set; } = null!;
    public RectTransform RectTransform => Rect;

    internal static ChapterGroupButton Build(Builder inInside)
    {
        var button = inInside.Push("Group", "", unselected, new ButtonSize(Height, 28, 7, 36));
        var tab = button.Object.Add(new ChapterGroupButton { mainButton = button });
        button.OnClick += () =>
        {
            // Checked at the time of the tap, so a tap on the open group doesn't build its tiles
            // again.
            if (!button.Dress().IsSelected) tab.OnSelectChapterGroup?.Invoke(tab);
        };
        return tab;
    }

    public void BindData(ChapterTypeModel inGroup)
    {
        Data = inGroup;
        var label = mainButton.Dress().Label!;
        Object.Name = label.Value = inGroup.name;
        // Measured after the label has its new text; a name 200 wide gives a tab of 282.
        Rect.Width = label.PreferredWidth + 82;
    }

    /// <summary>Marks the tab as selected. It then ignores taps, but doesn't look disabled.</summary>
    public void Select(SKColor inColour)
    {
        mainButton.Dress().Colours = new ButtonLook(inColour, inColour, Look.Paper);
        mainButton.Dress().IsSelected = true;
    }

    /// <param name="inIsNext">Whether the pupil should go on in this group.</param>
    public void Unselect(bool inIsNext = false)
    {
        // Select replaced the colours, so they are set again in both cases.
        mainButton.Dress().Colours = inIsNext ? Look.Primary : unselected;
        mainButton.Dress().IsSelected = false;
    }

    public void RemoveEvents() => OnSelectChapterGroup = null;

    public override void ReleaseReferences() => RemoveEvents();
}
