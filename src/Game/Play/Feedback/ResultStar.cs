using System.Numerics;
using Norvel.Play.List;
using Norvel.Ui;
using Norvel.Ui.Scenery;

namespace Norvel.Play.Feedback;

/// <summary>A large star that stays dim until it is lit.</summary>
public sealed class ResultStar : Component
{
    const float LightSeconds = 0.4f;

    Cutout glowing = null!;
    CanvasGroup glow = null!;

    public static ResultStar Build(Builder inCard, float inSide, float inX, float inY, float inTurn)
    {
        var star = inCard.Add<ResultStar>("Star").Size(inSide, inSide).At(Reading.Chapter, Anchor.Top, inX, inSide / 2 + inY).Turned(inTurn);
        star.Inside().Image("Dim", StarRow.Shape(inCard.Host, Look.UnlitStar)).Fill().Untouchable();
        // The star shrinks from three times its size. A Cutout scales one image for that, and doesn't draw the star again in each size.
        star.glowing = new Cutout { Owner = star.Rect, Picture = inCard.Host.Pictures.Get("star") };
        star.Inside().Child("Lit").Add(star.glowing).Fill();
        star.glow = star.glowing.Object.Add<CanvasGroup>();
        return star;
    }

    public void ResetState()
    {
        Host.Tweens.Kill(glowing.Rect);
        Host.Tweens.Kill(glow);
        glow.Alpha = 0;
    }

    /// <summary>Lights the star: it appears enlarged and shrinks into its place.</summary>
    public void Light(float inSeconds = LightSeconds)
    {
        ResetState();
        glowing.Rect.Scale = new Vector2(3);
        glowing.Rect.ScaleTo(1, inSeconds).Ease(EaseType.SineEaseIn);
        glow.FadeTo(1, inSeconds);
    }
}
