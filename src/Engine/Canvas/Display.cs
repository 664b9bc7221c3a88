using System.Numerics;
using SkiaSharp;

namespace Norvel.Engine;

/// <summary>
/// Draws all scenes. Their graphics are kept in a flat list in drawing order, which is rebuilt only when the
/// object trees change, and only the changed areas of the window are drawn again.
/// </summary>
public sealed class Display
{
    public const float LeastWidth = 1920, LeastHeight = 1080;

    sealed record Layer(int Order, int Sequence, SceneObject Root);

    readonly GameHost host;
    readonly List<Graphic> changed = [];
    List<Graphic> items = [], previous = [];
    readonly SKRoundRect clipShape = new();
    readonly DirtyAreas dirty = new();
    bool structureChanged = true, all = true;
    // Counts how often the list was rebuilt. A graphic is in the list when its ListedIn has this number.
    long listing;
    SKMatrix toPixels = SKMatrix.Identity;

    internal Display(GameHost inHost) => host = inHost;

    /// <summary>The size of the logical screen: the smallest rectangle with the window's proportions that holds 1920 x 1080.</summary>
    public Vector2 ScreenSize { get; private set; } = new(LeastWidth, LeastHeight);
    public SKSizeI PixelSize { get; private set; } = new(1280, 720);
    /// <summary>Window pixels per canvas unit.</summary>
    public float PixelsPerUnit { get; private set; } = 1280 / LeastWidth;
    public Paints Paints { get; } = new();
    public SKColor Background { get; set; } = SKColors.White;

    /// <summary>
    /// Returns true when the screen around an object is read from right to left. It is called for texts that don't
    /// set a direction themselves, and for the order of the Tab key. When its result changes, call <see cref="RedrawAll"/>.
    /// </summary>
    public Func<SceneObject, bool>? ReadsFromRight { get; set; }

    /// <summary>Raised after the window's size has changed. Rows and columns place their children only later, before the next frame is drawn.</summary>
    public event Action? OnResized;

    internal void Resize(int inWidth, int inHeight)
    {
        if (inWidth < 1 || inHeight < 1) return;
        PixelSize = new SKSizeI(inWidth, inHeight);
        PixelsPerUnit = Math.Min(inWidth / LeastWidth, inHeight / LeastHeight);
        ScreenSize = inWidth * LeastHeight <= inHeight * LeastWidth
            ? new Vector2(LeastWidth, LeastWidth * inHeight / inWidth)
            : new Vector2(LeastHeight * inWidth / inHeight, LeastHeight);
        toPixels = new SKMatrix(PixelsPerUnit, 0, 0, 0, -PixelsPerUnit, inHeight, 0, 0, 1);
        foreach (var scene in host.Scenes.All)
            foreach (var root in scene.RootArray) root.Rect.MarkDirty();
        RedrawAll();
        host.Raise(OnResized);
    }

    /// <summary>The screen that shows an object: the whole window, or the nearest canvas above the object that is a screen itself.</summary>
    public ScreenSpace ScreenOf(SceneObject inObject)
    {
        for (var o = inObject; o != null; o = o.Parent)
            if (o.Get<Canvas>() is { IsScreen: true }) return new ScreenSpace(o.Rect, o.Rect.Size);
        return new ScreenSpace(null, ScreenSize);
    }

    public Vector2 FromPixels(float inX, float inY) => new(inX / PixelsPerUnit, (PixelSize.Height - inY) / PixelsPerUnit);

    public SKRectI ToPixels(RectTransform inRect, float inMargin = 0) => PixelArea(PixelMatrix(inRect), inRect.Size, inMargin);

    internal void StructureChanged() => structureChanged = true;
    public void RedrawAll() => all = true;

    internal void GraphicChanged(Graphic inGraphic) => changed.Add(inGraphic);

    /// <summary>The areas to draw again, in window pixels; empty when nothing has changed.</summary>
    public ReadOnlySpan<SKRectI> DirtyAreas { get { Collect(); return dirty.All; } }

    SKRectI Window => new(0, 0, PixelSize.Width, PixelSize.Height);

    void Collect()
    {
        if (structureChanged) Relist();
        ClipArea? clip = null;
        var seen = Window;
        foreach (var graphic in changed)
        {
            graphic.Changed = false;
            if (graphic.ListedIn != listing) continue;
            Join(graphic.DrawnArea);
            var matrix = PixelMatrix(graphic.Rect);
            graphic.PixelMatrix = matrix;
            graphic.DrawnAlpha = graphic.Rect.Alpha;
            if (clip != graphic.Clip)
            {
                clip = graphic.Clip;
                seen = SeenThrough(clip);
            }
            graphic.DrawnArea = SKRectI.Intersect(PixelArea(matrix, graphic.Rect.Size, graphic.Overhang), seen);
            if (graphic.DrawnAlpha > 0) Join(graphic.DrawnArea);
        }
        changed.Clear();
        if (all) Join(Window);
        all = false;
    }

    SKRectI SeenThrough(ClipArea? inClip)
    {
        var seen = Window;
        for (var clip = inClip; clip != null; clip = clip.Above) seen = SKRectI.Intersect(seen, ToPixels(clip.Rect));
        return seen;
    }

    void Join(SKRectI inArea) => dirty.Add(SKRectI.Intersect(inArea, Window));

    SKMatrix PixelMatrix(RectTransform inRect)
    {
        var world = inRect.World;
        // Graphics are drawn with the origin in their upper left corner and y pointing down.
        Vector2 corner = Vector2.Transform(new Vector2(inRect.Min.X, inRect.Max.Y), world);
        var own = new SKMatrix(world.M11, -world.M21, corner.X, world.M12, -world.M22, corner.Y, 0, 0, 1);
        return toPixels.PreConcat(own);
    }

    static SKRectI PixelArea(in SKMatrix inMatrix, Vector2 inSize, float inMargin)
    {
        var area = inMatrix.MapRect(new SKRect(-inMargin, -inMargin, inSize.X + inMargin, inSize.Y + inMargin));
        return new SKRectI((int)MathF.Floor(area.Left) - 1, (int)MathF.Floor(area.Top) - 1, (int)MathF.Ceiling(area.Right) + 1, (int)MathF.Ceiling(area.Bottom) + 1);
    }

    void Relist()
    {
        structureChanged = false;
        listing++;
        (items, previous) = (previous, items);
        items.Clear();
        ListScreen(host.Scenes.All.SelectMany(static scene => scene.RootArray), null);
        foreach (var graphic in previous)
        {
            if (graphic.ListedIn == listing) continue;
            if (graphic.DrawnAlpha > 0) Join(graphic.DrawnArea);
            graphic.DrawnArea = default;
        }
    }

    void ListScreen(IEnumerable<SceneObject> inRoots, ClipArea? inClip)
    {
        var layers = new List<Layer>();
        foreach (var root in inRoots) layers.Add(new Layer(root.Get<Canvas>()?.Order ?? 0, layers.Count, root));
        // Canvases with an order of their own are added as further layers, and then sorted by that order.
        for (var i = 0; i < layers.Count; i++) FindLayers(layers[i].Root, layers, true);
        layers.Sort(static (a, b) => a.Order != b.Order ? a.Order.CompareTo(b.Order) : a.Sequence.CompareTo(b.Sequence));
        foreach (var layer in layers) List(layer.Root, inClip, true);
    }

    static void FindLayers(SceneObject inObject, List<Layer> inLayers, bool inIsRoot)
    {
        var canvas = inObject.Get<Canvas>();
        if (!inObject.ActiveInTree || canvas is { Enabled: false }) return;
        if (!inIsRoot && canvas?.Order is { } order)
        {
            inLayers.Add(new Layer(order, inLayers.Count, inObject));
            return;
        }
        if (canvas is { IsScreen: true }) return;
        foreach (var child in inObject.ChildArray) FindLayers(child, inLayers, false);
    }

    void List(SceneObject inObject, ClipArea? inClip, bool inIsRoot)
    {
        if (!inObject.ActiveInTree) return;
        var canvas = inObject.Get<Canvas>();
        if (canvas is { Enabled: false } || !inIsRoot && canvas?.Order != null) return;
        foreach (var component in inObject.ComponentList)
        {
            if (component is not Graphic { Enabled: true } graphic) continue;
            if (graphic.ListedIn != listing - 1 || graphic.DrawnArea.Width == 0 || graphic.Clip != inClip || inClip?.AboveSince == listing) graphic.Redraw();
            graphic.ListedIn = listing;
            graphic.Clip = inClip;
            items.Add(graphic);
        }
        if (inObject.Get<ClipArea>() is { Enabled: true } clip)
        {
            if (clip.Above != inClip || inClip?.AboveSince == listing) (clip.Above, clip.AboveSince) = (inClip, listing);
            inClip = clip;
        }
        if (canvas is { IsScreen: true }) ListScreen(inObject.ChildArray, inClip);
        else foreach (var child in inObject.ChildArray) List(child, inClip, false);
    }

    /// <summary>Draws the dirty areas only. Afterwards none is dirty.</summary>
    internal void Draw(SKCanvas inCanvas)
    {
        Collect();
        foreach (var area in dirty.All)
        {
            var start = inCanvas.Save();
            inCanvas.ResetMatrix();
            inCanvas.ClipRect(new SKRect(area.Left, area.Top, area.Right, area.Bottom));
            inCanvas.Clear(Background);
            Draw(inCanvas, area);
            inCanvas.RestoreToCount(start);
        }
        dirty.Clear();
    }

    void Draw(SKCanvas inCanvas, SKRectI inArea)
    {
        ClipArea? clip = null;
        var clipped = false;
        for (var i = LowestSeen(inArea); i < items.Count; i++)
        {
            var graphic = items[i];
            if (graphic.DrawnAlpha <= 0 || !graphic.DrawnArea.IntersectsWith(inArea)) continue;
            if (graphic.Clip != clip)
            {
                if (clipped) inCanvas.Restore();
                clip = graphic.Clip;
                clipped = clip != null;
                if (clip != null) { inCanvas.Save(); Apply(inCanvas, clip); }
            }
            inCanvas.SetMatrix(in graphic.PixelMatrix);
            var size = graphic.Rect.Size;
            try { graphic.Draw(inCanvas, new SKSize(size.X, size.Y), graphic.DrawnAlpha); }
            catch (Exception error)
            {
                // A graphic that throws would do so in every frame, so it is disabled. The graphics above it are drawn in the next frame.
                graphic.Enabled = false;
                RedrawAll();
                host.Log.Exception(error);
                return;
            }
        }
    }

    /// <summary>
    /// Returns the index at which drawing begins: that of the highest graphic that hides everything
    /// beneath it. An open dialog, for example, may hide a whole screen.
    /// </summary>
    int LowestSeen(SKRectI inArea)
    {
        for (var i = items.Count - 1; i > 0; i--)
        {
            var graphic = items[i];
            if (graphic.Clip != null || graphic.DrawnAlpha < 1 || !graphic.DrawnArea.Contains(inArea)) continue;
            var matrix = graphic.PixelMatrix;
            if (matrix is not { SkewX: 0, SkewY: 0, ScaleX: > 0, ScaleY: > 0 }) continue;
            var part = new SKRect(inArea.Left - matrix.TransX, inArea.Top - matrix.TransY, inArea.Right - matrix.TransX, inArea.Bottom - matrix.TransY);
            part = new SKRect(part.Left / matrix.ScaleX, part.Top / matrix.ScaleY, part.Right / matrix.ScaleX, part.Bottom / matrix.ScaleY);
            var size = graphic.Rect.Size;
            if (graphic.Hides(part, new SKSize(size.X, size.Y))) return i;
        }
        return 0;
    }

    void Apply(SKCanvas inCanvas, ClipArea inClip)
    {
        for (var clip = inClip; clip != null; clip = clip.Above)
        {
            inCanvas.SetMatrix(PixelMatrix(clip.Rect));
            var size = clip.Rect.Size;
            var frame = new SKRect(0, 0, size.X, size.Y);
            if (clip.Corner <= 0) { inCanvas.ClipRect(frame); continue; }
            clipShape.SetRect(frame, clip.Corner, clip.Corner);
            inCanvas.ClipRoundRect(clipShape, SKClipOperation.Intersect, true);
        }
    }

    /// <summary>Returns the topmost graphic that takes taps at a point of the logical screen.</summary>
    public Graphic? Hit(Vector2 inPoint)
    {
        if (structureChanged) Relist();
        for (var i = items.Count - 1; i >= 0; i--)
        {
            var graphic = items[i];
            if (!graphic.IsHit(inPoint)) continue;
            var inside = true;
            for (var clip = graphic.Clip; clip != null && inside; clip = clip.Above) inside = clip.Rect.Contains(inPoint);
            if (inside && CanvasGroup.AllBlock(graphic.Object)) return graphic;
        }
        return null;
    }

    /// <summary>All enabled graphics on active objects, in drawing order. Those of a disabled canvas, such as a closed screen, are left out.</summary>
    internal IEnumerable<Graphic> Listed
    {
        get
        {
            if (structureChanged) Relist();
            return items;
        }
    }
}
