namespace Norvel.Engine;

/// <summary>For texts that are only read: the Tab key comes to their scroll bar, while there is one, and the arrows move the text.</summary>
public sealed class ScrollKeys : Control
{
    const float Line = 0.2f, Page = 0.9f;

    ScrollView View => Get<ScrollBar>()!.View;

    public override bool OnKey(InputEvent inEvent)
    {
        var steps = inEvent.Key switch
        {
            Key.Down => -Line,
            Key.Up => Line,
            Key.PageDown => -Page,
            Key.PageUp => Page,
            Key.Home => float.MaxValue,
            Key.End => float.MinValue,
            _ => 0,
        };
        if (steps == 0) return false;
        // So many windows further; what is left of the way is shorter than that in the end.
        var window = View.Rect.Height / MathF.Max(1, View.Content.Size.Y - View.Rect.Height);
        View.VerticalPosition = Math.Clamp(View.VerticalPosition + steps * window, 0, 1);
        return true;
    }
}
