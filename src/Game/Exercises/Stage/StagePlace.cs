using System.Numerics;
using Norvel.Exercises.Settings;
using Norvel.Ui;
using SkiaSharp;

namespace Norvel.Exercises.Stage;

/// <summary>
/// The position of an object on a <see cref="PictureStage"/>, in stored units. Authors see a frame around the object, can drag it, and open its
/// settings by its name.
/// </summary>
public sealed class StagePlace : Component, IDragged
{
    const float Border = 5, BelowIt = 10;

    PictureStage stage = null!;
    LayoutSettings? settings;
    Action<Vector2>? moved;
    Box? frame;
    PlaceName? name;
    Text? text;
    Vector2 grip;

    /// <summary>Raised while an author drags the object.</summary>
    public event Action? OnMoving;

    public Vector2 Center { get; internal set; }
    public Vector2 Size { get; set; }
    /// <summary>The smallest size of the object on the card, even if the picture shrinks further.</summary>
    public Vector2 Least { get; set; }
    /// <summary>In degrees, counterclockwise.</summary>
    public float Angle { get; set; }

    internal QuizFieldModel? Field => Get<BlockBase>()?.Model;

    /// <summary>True while no author has placed the object. The stage then chooses its position.</summary>
    internal bool IsNew { get; set; }

    /// <summary>Stores the position that the author sees, so that the stage no longer changes it.</summary>
    void Settle(Vector2 inCenter)
    {
        (Center, IsNew) = (inCenter, false);
        moved?.Invoke(inCenter);
    }

    Vector2 Drawn => Vector2.Max(Size * stage.Scale, Least);

    /// <summary>The size of the upright rectangle that the object takes on the card.</summary>
    internal Vector2 Reach => ReachOf(Drawn, Angle);

    /// <summary>Returns the size of the upright rectangle around a rotated object.</summary>
    static Vector2 ReachOf(Vector2 inSize, float inAngle)
    {
        var (sin, cos) = MathF.SinCos(inAngle * MathF.PI / 180);
        (sin, cos) = (MathF.Abs(sin), MathF.Abs(cos));
        return new Vector2(inSize.X * cos + inSize.Y * sin, inSize.X * sin + inSize.Y * cos);
    }

    internal void Begin(PictureStage inStage, Vector2 inCenter, Vector2 inSize)
    {
        Forget();
        (stage, Center, Size) = (inStage, inCenter, inSize);
        (Least, Angle) = (Vector2.Zero, 0);
    }

    internal void OpenToAuthors(string inName, LayoutSettings? inSettings, Action<Vector2> inMoved)
    {
        (settings, moved) = (inSettings, inMoved);
        Enabled = true;
        if (inSettings == null && inName.Length == 0) return;
        frame ??= Host.Build(Object, BuildFrame);
        // The frame lies above the object's own ground, but below everything that will be put into the object.
        frame.Object.SiblingIndex = Get<Graphic>() != null ? 0 : Object.Children.Count - 1;
        frame.Object.Active = true;
        text!.Value = inSettings == null ? inName : "";
        if (inSettings != null)
        {
            name = Host.Build(stage.Names.Object, PlaceName.Build);
            name.Show(inName, () =>
            {
                // With settings of its own, the object no longer counts as new and would move to the middle. So its current position is stored first.
                if (IsNew) Settle(Center);
                stage.Choose(inSettings);
            });
        }
        ShowChosen();
    }

    // An object without settings shows its name inside its frame, behind everything that is put into the object.
    Box BuildFrame(Builder inInside)
    {
        var box = inInside.Box("Author's frame", SKColors.White.WithAlpha(107), 24).Fill().Untouchable();
        text = box.Inside().Text("Name", "", 34, 600, Look.InkSoft).Fill(14, 0, 14, 0);
        text.Overflow = TextOverflow.Shrink;
        return box;
    }

    internal void ShowChosen()
    {
        if (frame == null) return;
        var isChosen = stage.IsChosen(settings);
        (frame.BorderColor, frame.Dash, frame.Border) = isChosen ? (Look.Lagoon, 0, Border + 2) : (Look.Ink, 12, Border);
        name?.ShowChosen(isChosen);
        // The chosen object is drawn above the others, so that authors can drag it even if it was covered.
        if (isChosen) Object.SiblingIndex = Object.Parent!.Children.Count - 1;
    }

    internal void Arrange()
    {
        Rect.AnchorMin = Rect.AnchorMax = new Vector2(0.5f);
        Rect.Size = Drawn;
        Rect.Angle = Angle;
        Rect.AnchoredPosition = Center * stage.Scale;
        Label();
    }

    void Label()
    {
        if (name == null) return;
        // A gear without a name lies inside the object, because below a picture there may be a text field.
        var down = name.HasWords ? (Reach.Y + name.Rect.Height) / 2 + BelowIt : (Reach.Y - name.Rect.Height) / 2 - BelowIt;
        var place = Rect.AnchoredPosition - new Vector2(0, down);
        // The name never leaves the stage, because other content below would cover it.
        name.Rect.AnchoredPosition = place with { Y = MathF.Max(place.Y, stage.Floor + name.Rect.Height / 2) };
    }

    public void OnDragBegin(PointerEvent inEvent)
    {
        grip = Rect.Position - inEvent.PressPosition;
        TakeTaps(false);
    }

    // The end of a drag must not count as a tap.
    void TakeTaps(bool inTakes)
    {
        if (Get<Control>() is { } control) control.Interactable = inTakes;
    }

    public void OnDrag(PointerEvent inEvent)
    {
        // The object can't leave the stage. Outside it, everything else would have to shrink more and more.
        Rect.Position = stage.Rect.ToWorld(stage.Rect.KeepInside(stage.Rect.ToLocal(inEvent.Position + grip), Reach));
        Label();
        OnMoving?.Invoke();
    }

    public void OnDragEnd(PointerEvent inEvent)
    {
        TakeTaps(true);
        var place = Rect.AnchoredPosition / stage.Scale;
        Settle(new Vector2(MathF.Round(place.X), MathF.Round(place.Y)));
        stage.FitGently();
    }

    /// <summary>Removes everything that is only for authors. Pupils can't move the object: their drags go to the objects that contain it.</summary>
    void Forget()
    {
        Enabled = false;
        moved = null;
        settings = null;
        OnMoving = null;
        if (frame != null) frame.Object.Active = false;
        name.OrNull()?.Object.Destroy();
        name = null;
    }

    /// <summary>The piece leaves the question, so its name is removed from the stage.</summary>
    protected override void OnDisabled() => name.OrNull()?.Object.Destroy();
}
