using System.Numerics;
using Norvel.App;
using Norvel.Ui;
using SkiaSharp;

namespace Norvel.Play.Hud;

/// <summary>The string across the top of the screen, with a lantern for each question.</summary>
public sealed class QuestionBubblesPanel : AppPanel, IReadsWithChapter
{
    const float Apart = 104, Ends = 280, Sag = 240;

    readonly List<BubbleItem> bubbleItems = [];

    public PolyLine line = null!;
    public RectTransform bubblesHolder = null!;

    public static QuestionBubblesPanel Build(Builder inScene)
    {
        var panel = inScene.Add<QuestionBubblesPanel>("Lanterns").Fill();
        panel.Canvas.Order = 2;
        var holder = panel.Inside().Group("Holder").At(Anchor.Top).Size(0, 0);
        panel.bubblesHolder = holder.Rect;
        panel.line = holder.Inside().Add<PolyLine>("String");
        panel.line.Thickness = 5;
        panel.line.Color = Look.Mix(Look.Ink, SKColors.White, 0.6f);
        return panel;
    }

    public void AddChild(BubbleItem inBubble)
    {
        inBubble.Object.SetParent(bubblesHolder.Object);
        bubbleItems.Add(inBubble);
    }

    public void ClearList() => bubbleItems.Clear();

    /// <summary>Places the lanterns along the string. A single question needs none, so both are hidden.</summary>
    public void SetupLayout(bool singleQuestion)
    {
        bubblesHolder.Object.Active = !singleQuestion;
        var width = Apart * bubbleItems.Count + Ends;
        line.Points = [.. Enumerable.Range(0, 41).Select(i => new Vector2((i / 40f - 0.5f) * width, -Hang(i / 40f)))];
        for (var i = 0; i < bubbleItems.Count; i++)
        {
            var x = (i - (bubbleItems.Count - 1) / 2f) * Apart;
            // Each lantern hangs so low that its cap covers the point where it is fixed to the string.
            bubbleItems[i].At(Reading.Chapter, Anchor.Center, x, -Hang(x / width + 0.5f) - 44);
        }
        if (!IsOpen) OpenPanel();
    }

    static float Hang(float inPart) => Sag * inPart * (1 - inPart);

    public override void ReleaseReferences()
    {
        bubbleItems.Clear();
        base.ReleaseReferences();
    }
}
