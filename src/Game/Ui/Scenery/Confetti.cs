using System.Numerics;
using SkiaSharp;

namespace Norvel.Ui.Scenery;

/// <summary>Nine pieces of paper that float down beside a result and stay there.</summary>
public sealed class Confetti : Component
{
    const float Seconds = 1.4f, Fall = 420;

    /// <summary>The positions are measured from the upper edge and from the nearer side, because the middle is for the result.</summary>
    static readonly (float x, float y, float angle, SKColor colour)[] pieces =
    [
        (223, 184, -20, Look.Sun), (485, 132, -12, new(0xFF8FD7A3)), (108, 304, 15, Look.Paper), (349, 329, 30, new(0xFFF48BB0)),
        (-421, 205, 42, new(0xFF7FD0DE)), (-209, 166, -28, new(0xFFF48BB0)), (-105, 261, -8, Look.Paper), (-311, 323, 17, Look.Sun), (-121, 447, -38, new(0xFF8FD7A3)),
    ];

    readonly List<RectTransform> papers = [];
    float time;

    internal static Confetti Build(Builder inInside)
    {
        var confetti = inInside.Add<Confetti>("confetti").Fill();
        foreach (var (x, y, _, colour) in pieces)
        {
            var paper = confetti.Inside().Box("paper", colour, 6).Untouchable().At(x > 0 ? Anchor.UpperLeft : Anchor.UpperRight, x > 0 ? x - 17 : x + 17, -y + 10).Size(34, 20);
            confetti.papers.Add(paper.Rect);
        }
        return confetti;
    }

    protected override void OnEnabled()
    {
        time = 0;
        Show();
    }

    protected override void OnUpdate()
    {
        if (time >= Seconds) return;
        time = Math.Min(Seconds, time + Host.Clock.Delta);
        Show();
    }

    void Show()
    {
        for (var i = 0; i < papers.Count; i++)
        {
            var (x, y, angle, _) = pieces[i];
            // The pieces start one after the other, and swing while they slow down.
            var left = 1 - Math.Clamp(time / Seconds * 1.5f - 0.5f * i / papers.Count, 0, 1);
            var above = left * left;
            papers[i].AnchoredPosition = new Vector2(x + 46 * above * MathF.Sin(9 * left + i), -y + Fall * above + (above > 0 ? 60 * above : 0));
            papers[i].Angle = angle + 300 * above * (i % 2 == 0 ? 1 : -1);
        }
    }
}
