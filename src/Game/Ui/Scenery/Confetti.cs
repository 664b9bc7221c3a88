using System.Numerics;
using SkiaSharp;

namespace Norvel.Ui.Scenery;

/// <summary>Pieces of paper that float down beside a result and stay there: nine of them, or forty for a perfect result.</summary>
public sealed class Confetti : Component
{
    const int Most = 40;
    const float Seconds = 1.4f, Fall = 420;

    /// <summary>The positions are measured from the upper edge and from the nearer side, because the middle is for the result.</summary>
    static readonly (float x, float y, float angle, SKColor colour)[] usual =
    [
        (223, 184, -20, Look.Sun), (485, 132, -12, new(0xFF8FD7A3)), (108, 304, 15, Look.Paper), (349, 329, 30, new(0xFFF48BB0)),
        (-421, 205, 42, new(0xFF7FD0DE)), (-209, 166, -28, new(0xFFF48BB0)), (-105, 261, -8, Look.Paper), (-311, 323, 17, Look.Sun), (-121, 447, -38, new(0xFF8FD7A3)),
    ];
    static readonly (float x, float y, float angle, SKColor colour)[] pieces = [.. usual, .. Enumerable.Range(usual.Length, Most - usual.Length).Select(More)];

    readonly List<RectTransform> papers = [];
    float time;

    public bool IsForPerfectResult
    {
        get;
        set
        {
            field = value;
            for (var i = usual.Length; i < papers.Count; i++) papers[i].Object.Active = value;
        }
    }

    /// <summary>Returns a piece that only a perfect result has. The two factors spread these pieces evenly on both sides, but without a visible pattern.</summary>
    static (float x, float y, float angle, SKColor colour) More(int inIndex)
    {
        var (across, down) = ((inIndex / 2 + 49) * 0.7549f % 1, (inIndex / 2 + 49) * 0.5698f % 1);
        var (x, colour) = (40 + 440 * across, usual[inIndex % usual.Length].colour);
        // They end higher on the left, where Tumbo stands.
        return inIndex % 2 == 0 ? (-x, 130 + 450 * down, 360 * across, colour) : (x, 130 + 340 * down, 360 * down, colour);
    }

    internal static Confetti Build(Builder inInside)
    {
        var confetti = inInside.Add<Confetti>("confetti").Fill();
        foreach (var (x, y, _, colour) in pieces)
        {
            var paper = confetti.Inside().Box("paper", colour, 6).Untouchable().At(x > 0 ? Anchor.UpperLeft : Anchor.UpperRight, x > 0 ? x - 17 : x + 17, -y + 10).Size(34, 20);
            confetti.papers.Add(paper.Rect);
        }
        confetti.IsForPerfectResult = false;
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
        var count = IsForPerfectResult ? papers.Count : usual.Length;
        for (var i = 0; i < count; i++)
        {
            var (x, y, angle, _) = pieces[i];
            // The pieces start one after the other, and swing while they slow down.
            var left = 1 - Math.Clamp(time / Seconds * 1.5f - 0.5f * i / count, 0, 1);
            var above = left * left;
            papers[i].AnchoredPosition = new Vector2(x + 46 * above * MathF.Sin(9 * left + i), -y + Math.Max(Fall, y) * above + (above > 0 ? 60 * above : 0));
            papers[i].Angle = angle + 300 * above * (i % 2 == 0 ? 1 : -1);
        }
    }
}
