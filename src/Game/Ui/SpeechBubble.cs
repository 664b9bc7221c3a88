using SkiaSharp;

namespace Norvel.Ui;

/// <summary>What Tumbo says. It is as high as its words need, and its tail points down to him.</summary>
public sealed class SpeechBubble : Component
{
    const float Edge = 40, TailWidth = 74, TailHeight = 44;

    Text words = null!;
    Tail tail = null!;

    /// <param name="inTailFromRight">The tail hangs at the right end and points to the right.</param>
    public static SpeechBubble Build(Builder inInside, string inName, bool inTailFromRight)
    {
        var box = inInside.Box(inName, Look.Paper, 48).Untouchable();
        var bubble = box.Object.Add<SpeechBubble>();
        bubble.tail = box.Inside().Add<Tail>("Tail").Size(TailWidth, TailHeight);
        bubble.PointTo(inTailFromRight);
        bubble.words = box.Inside().Text("Words", "", 44, 800, Look.Ink).Fill(Edge, 0, Edge, 0);
        return bubble;
    }

    /// <param name="inRight">To somebody who stands there.</param>
    public void PointTo(bool inRight)
    {
        tail.At(inRight ? Anchor.LowerRight : Anchor.LowerLeft, inRight ? -66 : 66, 4 - TailHeight);
        tail.Rect.Scale = new(inRight ? -1 : 1, 1);
    }

    /// <summary>Keeps its lower edge where it is.</summary>
    public void Say(string inWords)
    {
        words.Value = inWords;
        this.Pivot(0.5f, 0);
        Rect.Height = words.PreferredHeight + 2 * Edge;
    }

    sealed class Tail : Graphic
    {
        SKPath? path;

        public Tail()
        {
            Hittable = false;
            Color = Look.Paper;
        }

        protected override void Draw(SKCanvas inCanvas, SKSize inSize, float inAlpha)
        {
            if (path == null)
            {
                using var shape = new SKPathBuilder();
                shape.MoveTo(inSize.Width * 0.3f, 0);
                shape.LineTo(inSize.Width, 0);
                shape.QuadTo(inSize.Width * 0.7f, inSize.Height * 0.9f, 0, inSize.Height);
                shape.QuadTo(inSize.Width * 0.34f, inSize.Height * 0.6f, inSize.Width * 0.3f, 0);
                shape.Close();
                path = shape.Detach();
            }
            inCanvas.DrawPath(path, Host.Display.Paints.Fill(Color, inAlpha));
        }

        protected override void OnDestroyed() => path?.Dispose();
    }
}
