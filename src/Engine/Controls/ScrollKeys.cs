namespace Norvel.Engine;

/// <summary>
/// On a scroll bar, this component makes the Tab key stop there and the arrow keys
/// scroll. Otherwise a text without controls couldn't be scrolled by keyboard.
/// </summary>
public sealed class ScrollKeys : Control
{
    const float Line = 0.2f, Page = 0.9f;

    ScrollView View => Get<ScrollBar>()!.View;
    int Along => View.HorizontalBar == Get<ScrollBar>() ? 0 : 1;

    public override bool OnKey(InputEvent inEvent)
    {
        var along = Along;
        var steps = (inEvent.Key, along) switch
        {
            (Key.Down, 1) or (Key.Left, 0) => -Line,
            (Key.Up, 1) or (Key.Right, 0) => Line,
            (Key.PageDown, 1) => -Page,
            (Key.PageUp, 1) => Page,
            (Key.Home, 1) => float.MaxValue,
            (Key.End, 1) => float.MinValue,
            _ => 0,
        };
        if (steps == 0) return false;
        // The length of the view as a fraction of the scrolling range, which runs from 0 to 1.
        var (window, position) = (View.Rect.Size[along] / MathF.Max(1, View.ContentSize[along] - View.Rect.Size[along]), View.NormalizedPosition);
        position[along] = Math.Clamp(position[along] + steps * window, 0, 1);
        View.NormalizedPosition = position;
        return true;
    }
}
