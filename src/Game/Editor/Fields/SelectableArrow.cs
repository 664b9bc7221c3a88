/*
 * Draws one arrow as a button whose frame, ground and glyph colour follow IsSelected. A press
 * changes nothing here: it only raises OnClickBodyArrow, and the listener decides whether to set
 * IsSelected.
 */
using Norvel.Exercises.Pieces;
using Norvel.Ui;
using Norvel.Ui.Staff;

namespace Norvel.Editor.Fields;

/// <summary>One arrow of a path. A press selects it, another one deselects it.</summary>
sealed class SelectableArrow : Component
{
    public const float Side = 90;

    Box face = null!;
    Image picture = null!;

    public ArrowType Type { get; private init; }

    public event Action? OnClickBodyArrow;

    public bool IsSelected
    {
        get;
        set
        {
            field = value;
            face.Color = value ? Look.LagoonPale : Look.Paper;
            (face.Border, face.BorderColor) = value ? (3, Look.Lagoon) : (2, StaffLook.Frame);
            picture.Picture = Host.Pictures.Glyph("arrow", value ? Look.LagoonLip : Look.Ink);
        }
    }

    public static SelectableArrow Build(Builder inInside, ArrowType inType)
    {
        var button = inInside.Button(inType + " step", Look.Paper, StaffLook.Corner).Size(Side, Side);
        var face = button.Get<Box>()!;
        // The number of the type gives the turn, so type 0 stays as drawn and type 2 is turned by
        // 180 degrees.
        var arrow = button.Object.Add(new SelectableArrow { Type = inType, face = face, picture = button.Inside().Image("Arrow").Size(46, 46).Turned(90 * (int)inType).Untouchable() });
        button.OnToggle += () => arrow.OnClickBodyArrow?.Invoke();
        // Runs the setter once, because the image has no glyph until then.
        arrow.IsSelected = false;
        return arrow;
    }
}
