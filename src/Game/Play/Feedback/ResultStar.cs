using System.Numerics;
using Norvel.Engine;
using Norvel.Play.List;
using Norvel.Ui;

namespace Norvel.Play.Feedback;

/// <summary>A large star: dim until it is lit.</summary>
public sealed class ResultStar : Component
{
    const float LightSeconds = 0.4f;

    Image glowing = null!;
    CanvasGroup glow = null!;

    public static ResultStar Build(Builder inCard, float inSide, float inX, float inY, float inTurn)
    {
        var star = inCard.Add<ResultStar>("Star").Size(inSide, inSide).From(Anchor.Top, inX, inSide / 2 + inY).Turned(inTurn);
        star.Inside().Image("Dim", StarRow.Shape(inCard.Host, Look.UnlitStar)).Fill().Untouchable();
        star.glowing = star.Inside().Image("Lit", inCard.Host.Pictures.Get("star")).Fill().Untouchable();
        star.glow = star.glowing.Object.Add<CanvasGroup>();
        return star;
    }

    public void ResetState()
    {
        Host.Tweens.Kill(glowing.Rect);
        Host.Tweens.Kill(glow);
        glow.Alpha = 0;
    }

    /// <summary>Comes down from the sky.</summary>
    public void Light(float inSeconds = LightSeconds)
    {
        ResetState();
        glowing.Rect.Scale = new Vector2(3);
        glowing.Rect.ScaleTo(1, inSeconds).Ease(EaseType.SineEaseIn);
        glow.FadeTo(1, inSeconds);
    }
}
