using System.Numerics;
using SkiaSharp;

namespace Norvel.Ui.Scenery;

/// <summary>
/// The home of the pet Tumbo, with its lamps. It is wider than the screen, and slides aside for the shop. For reading
/// from the right everything is mirrored, except the pet. Other code animates the lamps; at first the white ones are lit.
/// </summary>
public sealed class PetRoom : Component
{
    const float SlideSeconds = 0.3f, FadeSeconds = 0.3f, Shop = 270, PetX = 960;
    const int TopCount = 13, FloorCount = 7;
    static readonly SKRect drawing = SKRect.Create(2190, 1080);

    readonly List<Cutout> topLights = [], beams = [], whiteLights = [], redLights = [];
    RectTransform page = null!, stand = null!;
    CanvasGroup veil = null!;
    float slide;
    bool isMirrored, isSad;

    /// <summary>The light of each lamp at the top. To switch a lamp off, fade its light out: the dark glass behind it stays.</summary>
    public IReadOnlyList<Cutout> TopLights => topLights;
    /// <summary>The beams of the spotlights. When a beam is rotated, it turns around its spotlight.</summary>
    public IReadOnlyList<Cutout> Beams => beams;
    public IReadOnlyList<Cutout> WhiteLights => whiteLights;
    /// <summary>The red lights are in the same places as the white ones, and invisible at first.</summary>
    public IReadOnlyList<Cutout> RedLights => redLights;

    /// <summary>For adding the pet, behind the lamps on the floor. See <see cref="Place"/>.</summary>
    public Builder Stand => stand.Object.Inside();

    /// <summary>Darkens the room, but not its lamps.</summary>
    public bool IsSad
    {
        get => isSad;
        set
        {
            if (isSad == value) return;
            isSad = value;
            veil.FadeTo(value ? 1 : 0, FadeSeconds);
        }
    }

    internal static PetRoom Build(Builder inInside, bool inRightToLeft)
    {
        var room = inInside.Add<PetRoom>("room").Fill();
        room.isMirrored = inRightToLeft;
        room.Object.Add<ClipArea>();
        room.page = room.Inside().Child("page").Rect;
        room.page.AnchorMin = room.page.AnchorMax = new Vector2(0.5f, 0);
        var inside = room.page.Object.Inside();
        inside.Child("walls").Add(new Ground { Picture = inInside.Host.Pictures.Without([.. MovingParts()], "scene-room-lights"), IsMirrored = inRightToLeft }).Fill();
        room.veil = inside.Group("veil").Fill();
        room.veil.Alpha = 0;
        room.veil.Inside().Box("shade", new SKColor(0x1E, 0x27, 0x47, 92)).Fill().Untouchable();

        var back = room.Layer("back");
        room.Put(back, "garland", "top-dark");
        room.Put(back, room.topLights, "top-", TopCount);
        room.Put(back, "top-caps");
        room.Put(back, room.beams, "beam-", 2);
        room.Put(back, "spots");
        room.stand = inside.Group("stand").Fill().Rect;
        var front = room.Layer("front");
        room.Put(front, "floor-dark");
        room.Put(front, room.whiteLights, "floor-white-", FloorCount);
        room.Put(front, room.redLights, "floor-red-", FloorCount);
        foreach (var light in room.redLights) light.Color = SKColors.White.WithAlpha(0);
        room.Put(front, "floor-stands", "floor-caps");
        return room;
    }

    static IEnumerable<string> MovingParts()
    {
        foreach (var id in new[] { "veil", "garland", "top-dark", "top-caps", "beam-1", "beam-2", "spots", "floor-dark", "floor-stands", "floor-caps" }) yield return id;
        for (var i = 1; i <= TopCount; i++) yield return $"top-{i}";
        for (var i = 1; i <= FloorCount; i++)
        {
            yield return $"floor-white-{i}";
            yield return $"floor-red-{i}";
        }
    }

    Builder Layer(string inName)
    {
        var layer = page.Object.Inside().Group(inName).Fill();
        layer.Rect.Scale = new Vector2(isMirrored ? -1 : 1, 1);
        return layer.Inside();
    }

    void Put(Builder inLayer, params string[] inIds)
    {
        foreach (var id in inIds)
        {
            var part = Host.Pictures.Part("scene-room-lights", id);
            var cutout = new Cutout { IsPlain = id.StartsWith("beam", StringComparison.Ordinal), Picture = part.Picture };
            inLayer.Child(id).Add(cutout).Lay(drawing, part.Bounds, part.Pivot == default ? null : part.Pivot);
        }
    }

    void Put(Builder inLayer, List<Cutout> inLights, string inId, int inCount)
    {
        for (var i = 1; i <= inCount; i++)
        {
            Put(inLayer, inId + i);
            inLights.Add(inLayer.Object!.Children[^1].Get<Cutout>()!);
        }
    }

    /// <summary>Places the pet on the rug, with its size in units of the drawing.</summary>
    public T Place<T>(T inPet, float inWidth, float inHeight) where T : Component =>
        inPet.Lay(drawing, SKRect.Create((isMirrored ? drawing.Width - PetX : PetX) - inWidth / 2, 963 - inHeight, inWidth, inHeight));

    /// <summary>Slides the room aside to make space for the shop, or back.</summary>
    public Tween SlideAside(bool inForShop) =>
        Host.Tweens.To(this, () => slide, value => { slide = value; Fit(); }, inForShop ? 1 : 0, SlideSeconds).Ease(EaseType.QuadEaseInOut);

    protected override void OnEnabled()
    {
        Host.Display.OnResized += Fit;
        Fit();
    }

    protected override void OnDisabled() => Host.Display.OnResized -= Fit;
    protected override void OnStart() => Fit();

    void Fit()
    {
        var size = Rect.Size;
        var scale = Math.Max(size.X / Page.Scene.Width, size.Y / Page.Scene.Height);
        page.SizeDelta = new Vector2(drawing.Width, drawing.Height) * scale;
        // The pet stands in the middle of the screen until the shop opens.
        page.Pivot = new Vector2((isMirrored ? drawing.Width - PetX : PetX) / drawing.Width, 0);
        page.AnchoredPosition = new Vector2((isMirrored ? 1 : -1) * Shop * slide * scale, 0);
    }
}
