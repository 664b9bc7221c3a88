using System.Numerics;
using Norvel.App;

namespace Norvel.Accounts.Children;

/// <summary>A star that turns, grows and shrinks, and moves to another position every second.</summary>
public sealed class GlowElement : SceneBehaviour
{
    const float Side = 44, TurnSeconds = 1;

    RectTransform? holder;
    float randomScale;

    public static GlowElement Build(Builder inParent) =>
        inParent.Image("Glow star", inParent.Host.Pictures.Get("star")).Size(Side, Side).Untouchable().Object.Add<GlowElement>();

    /// <summary>Chooses a random size and a random position on a ring in the holder. The middle stays free, because a face may be there.</summary>
    public void GenerateStartingAttributes(RectTransform inHolder)
    {
        holder = inHolder;
        randomScale = 0.2f + 1.3f * Host.Whim.NextSingle();
        var (sine, cosine) = MathF.SinCos(2 * MathF.PI * Host.Whim.NextSingle());
        this.At(Anchor.Center, 0.48f * cosine * inHolder.Width, 0.48f * sine * inHolder.Height);
    }

    public void StartEffect() => Rect.TurnBy(180, TurnSeconds).Ease(EaseType.Linear).Loop().Decoration().OnStart(Pulse).OnCycle(() =>
    {
        GenerateStartingAttributes(holder!);
        Pulse();
    });

    void Pulse()
    {
        Rect.Scale = Vector2.Zero;
        Rect.ScaleTo(randomScale, TurnSeconds / 2).Ease(EaseType.Linear).Loop(2, true).Decoration();
    }

    public void StopEffect() => Host.Tweens.Kill(Rect);

    public override void ReleaseReferences() => holder = null;
}
