using SkiaSharp;

namespace Norvel.Ui;

/// <summary>Shows what the pet Tumbo says. Its height follows the text, and its tail points to the pet.</summary>
public sealed class SpeechBubble : Component
{
    const float Edge = 40, TailWidth = 74, TailHeight = 44;

    Text words = null!;
    Tail tail = null!;

    /// <param name="inTailFromRight">Whether the tail is at the right end and points to the right.</param>
    /// <param name="inIsBeside">True when the pet stands beside the bubble, not below it. The tail is then at its side.</param>
    public static SpeechBubble Build(Builder inInside, string inName, bool inTailFromRight, bool inIsBeside = false, float inSize = 44)
    {
        var box = inInside.Box(inName, Look.Paper, 48).Untouchable();
        var bubble = box.Object.Add<SpeechBubble>();
        bubble.tail = box.Inside().Add<Tail>("Tail").Size(TailWidth, TailHeight);
        bubble.tail.IsBeside = inIsBeside;
        bubble.PointTo(inTailFromRight);
        bubble.words = box.Inside().Text("Words", "", inSize, 800, Look.Ink).Fill(Edge, 0, Edge, 0);
        return bubble;
    }

    /// <param name="inRight">Whether the speaker is on the right.</param>
    public void PointTo(bool inRight)
    {
        var corner = inRight ? Anchor.LowerRight : Anchor.LowerLeft;
        if (tail.IsBeside) tail.At(corner, inRight ? TailWidth - 16 : 16 - TailWidth, 24);
        else tail.At(corner, inRight ? -66 : 66, 4 - TailHeight);
        tail.Rect.Scale = new(inRight ? -1 : 1, 1);
    }

    /// <summary>Shows the text. The bubble grows upwards.</summary>
    public void Show(string inWords)
    {
        words.Value = inWords;
        this.Pivot(0.5f, 0);
        Rect.Height = words.PreferredHeight + 2 * Edge;
    }

    sealed class Tail : Graphic
    {
        SKPath? path;

        public bool IsBeside;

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
                var (width, height) = (inSize.Width, inSize.Height);
                if (IsBeside)
                {
                    shape.MoveTo(width, -0.2f * height);
                    shape.QuadTo(width * 0.6f, height * 0.5f, 0, height * 0.64f);
                    shape.QuadTo(width * 0.5f, height * 0.96f, width, height * 0.8f);
                }
                else
                {
                    shape.MoveTo(width * 0.3f, 0);
                    shape.LineTo(width, 0);
                    shape.QuadTo(width * 0.7f, height * 0.9f, 0, height);
                    shape.QuadTo(width * 0.34f, height * 0.6f, width * 0.3f, 0);
                }
                shape.Close();
                path = shape.Detach();
            }
            inCanvas.DrawPath(path, Host.Display.Paints.Fill(Color, inAlpha));
        }

        protected override void OnDestroyed() => path?.Dispose();
    }
}
