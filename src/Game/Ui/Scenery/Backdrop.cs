using System.Numerics;
using SkiaSharp;

namespace Norvel.Ui.Scenery;

/// <summary>
/// The background of a screen. It covers its rectangle at any aspect ratio, with the
/// drawing's lower edge at the bottom. Only the clouds and the halos of the lamps move.
/// </summary>
public sealed class Backdrop : Component
{
    const float CloudSpeed = 8, CloudWay = 2240, PulseSeconds = 3;
    /// <summary>The heights of the largest figure's feet and head above the drawing's lower edge, and the free space above it.</summary>
    const float Feet = 202, Head = 782, RoomAbove = 40;

    readonly List<(Cutout cloud, float x)> clouds = [];
    readonly List<Lamp> lamps = [];
    RectTransform page = null!, stage = null!;
    Tween? motion;
    float seconds;
    bool isStill;

    public IReadOnlyList<Lamp> Lamps => lamps;

    /// <summary>
    /// For figures that stand in the scene. They move and grow with the drawing, but
    /// never out of a wide and low window. See <see cref="SceneryVerbs.Standing"/>.
    /// </summary>
    public Builder OnGround => stage.Object.Inside();

    internal static SKRect Cover(float inWidth, float inHeight)
    {
        var scale = Math.Max(inWidth / Page.Scene.Width, inHeight / Page.Scene.Height);
        float width = Page.Scene.Width * scale, height = Page.Scene.Height * scale;
        return SKRect.Create((inWidth - width) / 2, inHeight - height, width, height);
    }

    internal static Backdrop Build(Builder inInside, SceneryKind inKind, SubjectLook? inSubject, bool inRightToLeft)
    {
        var plan = SceneryPlan.Get(inKind);
        var pictures = inInside.Host.Pictures;
        var backdrop = inInside.Add<Backdrop>("backdrop").Fill();
        backdrop.isStill = plan.IsStill;
        backdrop.Object.Add<ClipArea>();
        backdrop.Object.Add(new Ground
        {
            Plan = plan, IsMirrored = inRightToLeft && plan.IsMirroredRightToLeft,
            Picture = pictures.Without(plan.LeftOut, plan.Drawing, inSubject == null ? plan.Colours : SceneryPlan.Dress(inSubject))
        });
        backdrop.page = backdrop.Inside().Child("page").Rect;
        backdrop.page.AnchorMin = backdrop.page.AnchorMax = backdrop.page.Pivot = new Vector2(0.5f, 0);
        var inside = backdrop.page.Object.Inside();
        foreach (var id in plan.Clouds)
        {
            var part = pictures.Part(plan.Drawing, id);
            var cloud = inside.Add<Cutout>(id).Lay(Page.Scene, part.Bounds);
            cloud.Picture = part.Picture;
            backdrop.clouds.Add((cloud, part.Bounds.Left));
        }
        foreach (var (x, y, radius, _) in plan.AllLamps(pictures))
        {
            var lamp = inside.Add<Lamp>("lamp").Lay(Page.Scene, Page.Around(x, y, radius));
            lamp.Cap = plan.Post;
            lamp.Light = plan.AreLampsLit ? 1 : 0;
            backdrop.lamps.Add(lamp);
        }
        backdrop.stage = inside.Child("stage").Rect;
        backdrop.stage.Lay(Page.Scene, Page.Scene, new SKPoint(Page.Scene.MidX, Page.Scene.Bottom - Feet));
        return backdrop;
    }

    protected override void OnEnabled()
    {
        Host.Display.OnResized += Fit;
        Fit();
        if (isStill || (clouds.Count == 0 && lamps.Count == 0)) return;
        // After this many seconds, clouds and lamps look as they did at the beginning, so the animation can repeat.
        const float round = CloudWay / CloudSpeed * PulseSeconds;
        var start = seconds;
        motion = Host.Tweens.To(this, static () => 0, value => Move((start + value) % round), round, round).Ease(EaseType.Linear).Loop().Decoration();
    }

    protected override void OnDisabled()
    {
        Host.Display.OnResized -= Fit;
        motion?.Kill();
    }

    protected override void OnStart() => Fit();

    void Fit()
    {
        var size = Rect.Size;
        var cover = Cover(size.X, size.Y);
        page.SizeDelta = new Vector2(cover.Width, cover.Height);
        var unit = cover.Width / Page.Scene.Width;
        stage.Scale = new Vector2(Math.Clamp((size.Y - RoomAbove - Feet * unit) / ((Head - Feet) * unit), 0.1f, 1));
    }

    void Move(float inSeconds)
    {
        seconds = inSeconds;
        var unit = page.SizeDelta.X / Page.Scene.Width;
        foreach (var (cloud, x) in clouds)
        {
            // Clouds disappear on the right and return on the left. The longest one is 270 units wide.
            var place = (x + 300 + inSeconds * CloudSpeed) % CloudWay - 300;
            cloud.Rect.AnchoredPosition = new Vector2((place - x) * unit, 0);
        }
        var pulse = (1 - MathF.Cos(inSeconds / PulseSeconds * MathF.Tau)) / 2;
        foreach (var lamp in lamps)
            if (lamp.Light > 0) lamp.Pulse = pulse;
    }
}
