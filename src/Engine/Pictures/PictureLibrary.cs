using SkiaSharp;

namespace Norvel.Engine;

/// <summary>
/// One element of a drawing, which can be moved by itself. <see cref="Bounds"/> and <see cref="Pivot"/> are in the units of the whole drawing.
/// </summary>
/// <param name="Picture">Fills <paramref name="Bounds"/>; null for an empty element, which marks where another picture goes.</param>
/// <param name="Side">The side of the square that an empty element offers, around the pivot.</param>
/// <param name="Opacity">The opacity that the drawing gives the element. The picture itself is fully opaque.</param>
public sealed record PicturePart(string Id, Picture? Picture, SKRect Bounds, SKPoint Pivot, float Side, float Opacity);

/// <summary>
/// The pictures that are installed with the program, by name: objects of the picture set, scenes and other
/// drawings, glyphs. A file is read only when one of its pictures is requested.
/// </summary>
public sealed class PictureLibrary
{
    static readonly SKColor Missing = new(0xFFD3D8E4);

    /// <summary>Prefix for the names of glyphs, because some of them are also names of pictures.</summary>
    const string GlyphMark = "glyph ";

    readonly string folder;
    readonly Log log;
    readonly PictureSet things, glyphs;
    readonly Dictionary<string, Picture> pictures = [];
    readonly Dictionary<string, VectorDrawing?> drawings = [];

    public PictureLibrary(string inFolder, Log inLog)
    {
        (folder, log) = (inFolder, inLog);
        things = new PictureSet(Path.Combine(inFolder, "ui-pictures.json"));
        glyphs = new PictureSet(Path.Combine(inFolder, "glyphs.json"));
    }

    internal PictureCache Cache { get; } = new();

    /// <summary>Releases cached images of sizes that are no longer drawn.</summary>
    internal void Tidy()
    {
        lock (Cache) Cache.Tidy();
    }

    /// <summary>
    /// Returns an object of the picture set ("doughnut") or a drawing ("scene-valley"). For
    /// an unknown name it returns a plain shape and logs that once.
    /// </summary>
    public Picture Get(string inName) =>
        pictures.TryGetValue(inName, out var known) ? known : pictures[inName] = Make(inName, Load(inName), ColourOf);

    /// <summary>Returns the picture with some colours replaced.</summary>
    public Picture Get(string inName, params (SKColor From, SKColor To)[] inColours) => Without([], inName, inColours);

    /// <summary>Returns a drawing without the elements that are animated separately (see <see cref="Part"/>).</summary>
    public Picture Without(string[] inIds, string inName, params (SKColor From, SKColor To)[] inColours)
    {
        var key = KeyOf(inName, inIds, inColours);
        return pictures.TryGetValue(key, out var known) ? known : pictures[key] = Make(inName, Load(inName), Exchange(inColours), inIds);
    }

    public Picture Glyph(string inName, SKColor inColour)
    {
        var key = $"glyph {inName} {inColour}";
        if (pictures.TryGetValue(key, out var known)) return known;
        return pictures[key] = Make(inName, Load(GlyphMark + inName), inText => inText == "currentColor" ? inColour : ColourOf(inText));
    }

    /// <summary>Reads a WebP file, such as "kinds/7". Returns null if it doesn't exist or isn't a picture.</summary>
    public Picture? FromFile(string inName)
    {
        if (pictures.TryGetValue(inName, out var known)) return known;
        var file = Path.Combine(folder, inName + ".webp");
        if (!File.Exists(file) || SKImage.FromEncodedData(file) is not { } coded) return null;
        return pictures[inName] = new Picture(inName, Cache, new(coded.Width, coded.Height), Decode, () => Task.Run(Decode));

        SKImage Decode() => coded.ToRasterImage(ensurePixelData: true);
    }

    /// <summary>Returns one element of a drawing by its id, not rotated and fully opaque. Each call creates a new picture, so store it.</summary>
    public PicturePart Part(string inName, string inId, params (SKColor From, SKColor To)[] inColours)
    {
        var drawing = Load(inName);
        if (drawing?.Find(inId) is not { } node) throw new KeyNotFoundException($"The drawing {inName} has no part {inId}");
        var place = drawing.PlaceOf(node);
        var pivot = place.MapPoint(PointOf(node["data-pivot"] ?? node["data-centre"]));
        var side = VectorStyle.Number(node["data-size"]);
        var (recorded, bounds) = drawing.Record(node, Exchange(inColours));
        // Adds space for the soft edge, which is also needed when the part is rotated.
        if (!bounds.IsEmpty) bounds.Inflate(1, 1);
        var picture = bounds.IsEmpty ? null : new Picture($"{inName} {inId}", Cache, bounds, () => recorded);
        return new PicturePart(inId, picture, bounds, pivot, side, VectorStyle.Number(node["opacity"], 1));
    }

    Picture Make(string inName, VectorDrawing? inDrawing, Func<string, SKColor> inColour, params string[] inLeftOut) => inDrawing is null
        ? new Picture(inName, Cache, SKRect.Create(32, 32), DrawMissing)
        : new Picture(inName, Cache, inDrawing.Box, () => inDrawing.Record(inColour, inLeftOut));

    VectorDrawing? Load(string inName)
    {
        if (drawings.TryGetValue(inName, out var known)) return known;
        VectorDrawing? drawing = null;
        try
        {
            var text = TextOf(inName);
            if (text is null) log.Warning(inName.StartsWith(GlyphMark, StringComparison.Ordinal)
                ? $"glyphs.json has no \"{inName[GlyphMark.Length..]}\""
                : $"There is no picture \"{inName}\": ui-pictures.txt doesn't name it, and no drawing is called so");
            else drawing = new VectorDrawing(text);
        }
        catch (Exception error) when (error is FormatException or IOException or System.Text.Json.JsonException)
        {
            log.Error($"The picture {inName} can't be read: {error.Message}");
        }
        return drawings[inName] = drawing;
    }

    string? TextOf(string inName)
    {
        if (inName.StartsWith(GlyphMark, StringComparison.Ordinal)) return glyphs.Find(inName[GlyphMark.Length..]);
        var file = Path.Combine(folder, Path.GetFileName(inName) + ".svg");
        return File.Exists(file) ? File.ReadAllText(file) : things.Find(inName);
    }

    static SKPicture DrawMissing()
    {
        using var recorder = new SKPictureRecorder();
        using var paint = new SKPaint { Color = Missing, IsAntialias = true };
        recorder.BeginRecording(SKRect.Create(32, 32)).DrawRoundRect(3, 3, 26, 26, 8, 8, paint);
        return recorder.EndRecording();
    }

    static Func<string, SKColor> Exchange((SKColor From, SKColor To)[] inColours) => inText =>
    {
        var colour = ColourOf(inText);
        foreach (var (from, to) in inColours)
            if (from == colour) return to;
        return colour;
    };

    static SKColor ColourOf(string inText) => SKColor.TryParse(inText, out var colour) ? colour : SKColors.Black;

    static SKPoint PointOf(string? inText) => inText is null ? default : VectorStyle.Numbers(inText) is [var x, var y] ? new(x, y) : default;

    static string KeyOf(string inName, string[] inIds, (SKColor From, SKColor To)[] inColours) =>
        $"{inName} {string.Join(' ', inIds)}{string.Concat(inColours.Select(inPair => $" {inPair.From}{inPair.To}"))}";
}
