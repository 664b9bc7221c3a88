using Norvel.App;
using Norvel.Exercises;
using Norvel.Presentation;
using Norvel.Ui;

namespace Norvel.Templates;

/// <summary>The upper part of a page: its title with a voice button, and tools at the other end.</summary>
public sealed class PageHead : SceneBehaviour
{
    /// <summary>The distance from the upper edge to the content of the page.</summary>
    public const float Height = 148;
    public const float Tool = 88, Gap = 16;

    const float Voice = 80, AfterVoice = 104, Middle = 80;

    readonly List<Component> tools = [];

    public MultiStyleText titleText = null!;
    public Button titleAudioBtn = null!;

    public static PageHead Build(Builder inInside)
    {
        var head = inInside.Add<PageHead>("Head").Edge(Anchor.Top, 2 * Middle);
        var inside = head.Inside();
        var title = inside.Text("Title", "", 52, 800, Look.Ink);
        title.Overflow = TextOverflow.Shrink;
        head.titleText = title.Object.Add<MultiStyleText>();
        head.titleAudioBtn = inside.Voice("TitleVoice", Voice);
        return head;
    }

    /// <summary>Adds a tool. The first one stands at the very end of the line, further ones before it.</summary>
    public T Add<T>(T inTool) where T : Component
    {
        tools.Add(inTool);
        return inTool;
    }

    /// <summary>Adds the buttons for smaller and larger letters.</summary>
    public (Button less, Button more) AddTextZoom()
    {
        var more = Add(Letter("Larger", "A+", 36));
        return (Add(Letter("Smaller", "A−", 30)), more);

        Button Letter(string inName, string inText, float inSize)
        {
            var button = this.Inside().Push(inName, inText, Look.White, Look.Medium).Size(Tool, Tool).Framed();
            button.Dress().Label!.Fill().Size = inSize;
            return button;
        }
    }

    public void SetTitle(string? inTitle, LayoutType inLayout) => titleText.SetText(inTitle, MultiStyleText.KindFor(inLayout, this.IsMath()), inLayout);

    public void Arrange(Reading inReading, float inTitleSize)
    {
        var end = 0f;
        foreach (var tool in tools)
        {
            if (!tool.Object.Active) continue;
            tool.At(inReading, Anchor.Right, -end);
            end += tool.Rect.Width + Gap;
        }
        // The touch area of the voice button is larger than its visible part.
        titleAudioBtn.At(inReading, Anchor.Left, (Voice - titleAudioBtn.Rect.Width) / 2);
        titleText.SetFontSize(MathF.Max(ReadingPage.SmallestText, inTitleSize));
        titleText.SetAlignment(inReading.Start);
        titleText.Fill(inReading, titleAudioBtn.Object.Active ? AfterVoice : 0, 16, end, 16);
    }

    public override void ReleaseReferences() => tools.Clear();
}
