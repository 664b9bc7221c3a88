using System.Numerics;
using Norvel.Ui.Scenery;
using SkiaSharp;

namespace Norvel.Figure;

/// <summary>
/// The intro of three seconds: a lamp in the program's name lights up above a dark valley, its light widens and reveals the
/// morning, the lamps in the valley follow, and Tumbo hops up. After that, only the clouds, the halos and Tumbo move slightly.
/// </summary>
public sealed class IntroShow : Component
{
    const float NameAt = 0.3f, LampAt = 0.8f, OpenAt = 1.4f, OpenSeconds = 1, LampsAt = 1.9f, TumboAt = 2.6f, End = 3.1f;
    /// <summary>The width of the bright edge around the light, and of the soft one outside of it.</summary>
    const float Rim = 30, Glow = 54;

    static readonly (float x, float y, float size)[] stars =
    [
        (210, 150, 20), (640, 96, 15), (1130, 60, 11), (1330, 120, 16), (1710, 170, 21), (1540, 300, 12), (420, 330, 12), (120, 420, 12), (1810, 440, 15),
    ];

    int variant;
    Backdrop? morning;
    Wordmark pale = null!;
    CanvasGroup paleGroup = null!, glow = null!;
    SceneObject night = null!;
    RectTransform window = null!, view = null!;
    ClipArea hole = null!;
    Box rim = null!, halo = null!;
    float time;

    public TumboFigure? Tumbo { get; private set; }
    public bool IsOver { get; private set; }

    /// <summary>Raised once when the intro has ended, also after <see cref="Skip"/>.</summary>
    public event Action? OnOver;

    internal static IntroShow Build(Builder inInside, int inVariant)
    {
        var show = inInside.Add<IntroShow>("intro").Fill();
        var sky = show.Inside().Scenery(SceneryKind.Night);
        show.night = sky.Object;
        foreach (var (x, y, size) in stars)
            sky.OnGround.Add<FigureMark>("star").Standing(x, y + size / 2, size, size).Color = new SKColor(0xFFC2C7EB);
        show.glow = sky.Inside().Group("glow").At(Anchor.Top).Size(880, 880);
        show.glow.Inside().Add<Shine>("light").Fill().Color = new SKColor(0xFF, 0xEB, 0xA0, 158);
        show.pale = PutName(sky.Inside());
        show.pale.Color = SKColors.White;
        show.pale.Lamp.Unlit = new SKColor(0xFF7C84AE);
        show.paleGroup = show.pale.Object.Add<CanvasGroup>();

        show.window = show.Inside().Child("window").Rect;
        show.hole = show.window.Object.Add<ClipArea>();
        show.view = show.window.Object.Inside().Child("view").Rect;
        show.variant = inVariant;

        show.halo = Ring(show.Inside(), "halo", Glow, new SKColor(0xFF, 0xDE, 0x92, 77));
        show.rim = Ring(show.Inside(), "rim", Rim + 3, new SKColor(0xFFF8DA92));
        return show;
    }

    /// <summary>Creates the morning scene that the light will reveal. This happens after the first frame, which shouldn't wait for it.</summary>
    void MakeMorning()
    {
        var inside = view.Object.Inside();
        morning = inside.Scenery(SceneryKind.Intro);
        foreach (var lamp in morning.Lamps) lamp.Unlit = new SKColor(0xFFDDE0E7);
        Tumbo = morning.OnGround.Tumbo("Tumbo", variant).Standing(960, 912, 453, 476);
        Tumbo.Play(TumboState.Happy);
        PutName(inside);
    }

    static Wordmark PutName(Builder inInside) => inInside.Wordmark(240).At(Anchor.Top, 0, -142);

    static Box Ring(Builder inInside, string inName, float inWidth, SKColor inColour)
    {
        var ring = inInside.Box(inName, SKColors.Transparent).Untouchable();
        ring.Border = inWidth;
        ring.BorderColor = inColour;
        return ring;
    }

    /// <summary>Jumps to the end of the intro.</summary>
    public void Skip()
    {
        if (IsOver) return;
        if (morning == null) MakeMorning();
        time = End;
        Show();
        Finish();
    }

    protected override void OnStart() => Show();

    protected override void OnUpdate()
    {
        if (IsOver) return;
        if (morning == null && Host.Clock.Seconds > 0) MakeMorning();
        // A slow first frame must not skip the beginning.
        time += Math.Min(Host.Clock.Delta, 0.1f);
        Show();
        if (time >= End) Finish();
    }

    void Finish()
    {
        IsOver = true;
        OnOver?.Invoke();
    }

    /// <summary>Returns how much of a part of the intro has passed, from 0 to 1.</summary>
    float Part(float inStart, float inSeconds) => Math.Clamp((time - inStart) / inSeconds, 0, 1);

    void Show()
    {
        paleGroup.Alpha = Part(NameAt - 0.2f, 0.2f);
        pale.Lamp.Light = Part(LampAt, 0.2f);
        glow.Alpha = Part(LampAt, 0.4f);
        glow.Rect.Position = pale.Lamp.Rect.ToWorld(pale.Lamp.Rect.Center);
        ShowOpening(Part(OpenAt, OpenSeconds));
        for (var i = 0; i < morning?.Lamps.Count; i++) morning.Lamps[i].Light = Part(LampsAt + 0.1f * i, 0.2f);
        ShowTumbo(Part(TumboAt, 0.3f));
    }

    void ShowOpening(float inPart)
    {
        var isOpening = inPart is > 0 and < 1;
        rim.Object.Active = halo.Object.Active = isOpening;
        window.Object.Active = inPart > 0;
        night.Active = inPart < 1;
        hole.Enabled = isOpening;
        var whole = Rect.Size;
        var centre = Rect.ToLocal(pale.Lamp.Rect.ToWorld(pale.Lamp.Rect.Center)) - Rect.Center;
        var reach = new Vector2(MathF.Abs(centre.X) + whole.X / 2, MathF.Abs(centre.Y) + whole.Y / 2).Length();
        var radius = reach * MathF.Pow(inPart, 1.8f);
        hole.Corner = radius;
        Circle(window, centre, radius);
        // The rim overlaps the edge of the opening a little, so that no night is visible between them.
        Circle(rim.Rect, centre, radius + Rim);
        Circle(halo.Rect, centre, radius + Rim + Glow);
        rim.Corner = radius + Rim;
        halo.Corner = radius + Rim + Glow;
        // The morning scene stays in place while the opening around it grows.
        view.SizeDelta = whole;
        view.AnchoredPosition = -centre;
    }

    static void Circle(RectTransform inRect, Vector2 inCentre, float inRadius)
    {
        inRect.AnchoredPosition = inCentre;
        inRect.SizeDelta = new Vector2(2 * inRadius);
    }

    void ShowTumbo(float inPart)
    {
        if (Tumbo == null) return;
        if (inPart > 0 && !Tumbo.Object.Active)
        {
            Tumbo.Object.Active = true;
            Tumbo.Play(TumboState.Happy);
        }
        if (inPart <= 0) Tumbo.Object.Active = false;
        Tumbo.Rect.Pivot = new Vector2(0.5f, 0);
        // Tumbo overshoots a little, like everything that appears on a screen.
        Tumbo.Rect.Scale = new Vector2(1, Easing.Shape(EaseType.BackEaseOut, inPart));
    }
}
