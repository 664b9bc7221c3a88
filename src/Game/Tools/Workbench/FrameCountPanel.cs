/*
 * Writes a new frame rate once at least updateRate seconds have added up, so that the number stays
 * readable.
 */
using System.Globalization;
using Norvel.App;

namespace Norvel.Tools.Workbench;

/// <summary>Shows the frame rate, computed from the length of the last frame.</summary>
public sealed class FrameCountPanel : AppPanel
{
    int _frames;
    float _counter;

    public float updateRate = 0.5f;
    public Text visualCounter = null!;

    protected override void OnUpdate()
    {
        _counter += Host.Clock.Delta;
        if (_counter < updateRate) return;
        // The lower limit avoids a division by zero and caps the result near 10000. A frame of
        // 0.016 s gives 62.5, cut to 62.
        _frames = (int)(1 / MathF.Max(Host.Clock.Delta, 1e-4f));
        visualCounter.Value = string.Create(CultureInfo.InvariantCulture, $"{_frames} FPS");
        _counter = 0;
    }

    public override void ReleaseReferences()
    {
        base.ReleaseReferences();
        visualCounter = null!;
    }
}
