using System.Numerics;
using Norvel.Exercises.Settings;
using Norvel.Ui;
using SkiaSharp;

namespace Norvel.Exercises.Stage;

/// <summary>Where something lies on a <see cref="PictureStage"/>, in stored units. Authors see a frame around it, drag it, and find its settings under its name.</summary>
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

    /// <summary>An author moves it just now.</summary>
    public event Action? OnMoving;

    public Vector2 Center { get; internal set; }
    public Vector2 Size { get; set; }
    /// <summary>However small the picture becomes, it keeps this size on the card.</summary>
    public Vector2 Least { get; set; }
    /// <summary>In degrees, to the left.</summary>
    public float Angle { get; set; }

    internal QuizFieldModel? Field => Get<BlockBase>()?.Model;

    /// <summary>Nobody has placed it yet: the stage does.</summary>
    internal bool IsNew { get; set; }

    /// <summary>What its author sees there is stored, and stays.</summary>
    void Settle(Vector2 inCenter)
    {
        (Center, IsNew) = (inCenter, false);
        moved?.Invoke(inCenter);
    }

    Vector2 Drawn => Vector2.Max(Size * stage.Scale, Least);

    /// <summary>What it takes up on the card, turned as it is.</summary>
    internal Vector2 Reach => ReachOf(Drawn, Angle);

    /// <summary>The upright frame around something that is turned.</summary>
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
        // Above the thing's own ground, below what will be put into it.
        frame.Object.SiblingIndex = Get<Graphic>() != null ? 0 : Object.Children.Count - 1;
        frame.Object.Active = true;
        text!.Value = inSettings == null ? inName : "";
        if (inSettings != null)
        {
            name = Host.Build(stage.Names.Object, PlaceName.Build);
            name.Show(inName, () =>
            {
                // With a shape of its own it no longer counts as new, and would fall into the middle.
                if (IsNew) Settle(Center);
                stage.Choose(inSettings);
            });
        }
        ShowChosen();
    }

    // What has no settings is named inside its frame, below what is put into it.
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
        // What lay below another place can be dragged then.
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
        // Below a picture its own name is typed.
        var down = name.HasWords ? (Reach.Y + name.Rect.Height) / 2 + BelowIt : (Reach.Y - name.Rect.Height) / 2 - BelowIt;
        var place = Rect.AnchoredPosition - new Vector2(0, down);
        // What lies below the picture would cover it.
        name.Rect.AnchoredPosition = place with { Y = MathF.Max(place.Y, stage.Floor + name.Rect.Height / 2) };
    }

    public void OnDragBegin(PointerEvent inEvent)
    {
        grip = Rect.Position - inEvent.PressPosition;
        TakeTaps(false);
    }

    // Letting go is no tap.
    void TakeTaps(bool inTakes)
    {
        if (Get<Control>() is { } control) control.Interactable = inTakes;
    }

    public void OnDrag(PointerEvent inEvent)
    {
        // Beyond the stage all else would have to shrink for it, each time further.
        Rect.Position = stage.Rect.ToWorld(stage.Rect.Hold(stage.Rect.ToLocal(inEvent.Position + grip), Reach));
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

    /// <summary>Pupils move nothing: their drags go on to what lies around.</summary>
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

    /// <summary>The piece is lent to another question, or to none.</summary>
    protected override void OnDisabled() => name.OrNull()?.Object.Destroy();
}
