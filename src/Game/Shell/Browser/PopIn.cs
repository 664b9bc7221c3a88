/*
 * Hides a list of tiles, then scales them up in turn, optionally after a condition holds. Play
 * starts this and replaces a running entrance; Finish cuts it short.
 */
using System.Collections;
using System.Numerics;

namespace Norvel.Shell.Browser;

/// <summary>Lets tiles pop in one after the other.</summary>
public sealed class PopIn : Component
{
    const float Seconds = 0.2f;

    Routine? running;
    /// <summary>
    /// Kept so that Finish also reaches tiles whose turn hasn't come.
    /// </summary>
    IReadOnlyList<RectTransform> entering = [];

    /// <param name="inWhen">The tiles wait until this returns true.</param>
    public void Play(IReadOnlyList<RectTransform> inTiles, Func<bool>? inWhen = null)
    {
        running?.Stop();
        entering = inTiles;
        SetScale(Vector2.Zero);
        running = StartRoutine(Steps(inTiles, inWhen));
    }

    /// <summary>Shows all tiles at once.</summary>
    public void Finish()
    {
        running?.Stop();
        SetScale(Vector2.One);
    }

    void SetScale(Vector2 inScale)
    {
        foreach (var tile in entering)
        {
            // A tween still running would overwrite the scale set here.
            Host.Tweens.Kill(tile);
            tile.Scale = inScale;
        }
    }

    static IEnumerator Steps(IReadOnlyList<RectTransform> inTiles, Func<bool>? inWhen)
    {
        if (inWhen != null)
        {
            while (!inWhen()) yield return null;
            yield return Wait.Seconds(Seconds / 2);
        }
        // Each tile starts 0.1 s after the one before and takes 0.2 s, so neighbours overlap; five
        // tiles need about 0.6 s.
        foreach (var tile in inTiles)
        {
            tile.ScaleTo(1, Seconds).Ease(EaseType.BackEaseOut);
            yield return Wait.Seconds(Seconds / 2);
        }
    }
}
