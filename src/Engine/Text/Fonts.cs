using System.Collections.Concurrent;
using System.Globalization;
using SkiaSharp;

namespace Norvel.Engine;

/// <summary>
/// The font files that are installed with the program (fonts/Family_500Medium.ttf), by family and weight. A file is opened when it is first
/// needed. The system's fonts are searched only for characters that these files lack, because that search is slow.
/// </summary>
public static class Fonts
{
    public const string Default = "Baloo Bhaijaan 2";

    // The mathematical font comes first, because the symbol font has coarser forms of some of
    // its signs. The last one has everything that Arabic is written with.
    static readonly string[] SignFamilies = ["Noto Sans Math", "Noto Sans Symbols 2", "Amiri"];

    static readonly Dictionary<string, List<(int weight, string path)>> files = FindFiles();
    static readonly ConcurrentDictionary<(string? family, int weight), SKTypeface> faces = new();
    static readonly ConcurrentDictionary<string, SKTypeface> opened = new();
    static readonly ConcurrentDictionary<(int character, int weight), SKTypeface?> substitutes = new();
    static readonly ConcurrentDictionary<(SKTypeface face, int character), bool> drawn = new();

    // Sorted from the plainest on: "Noto Sans", then "Noto Sans Mono", then "Noto Serif".
    static readonly Lazy<SKTypeface[]> systemFaces = new(static () =>
    [
        .. SKFontManager.Default.FontFamilies.OrderBy(static name => !name.Contains("Sans", StringComparison.Ordinal)).ThenBy(static name => name.Length)
            .Select(static name => SKFontManager.Default.MatchFamily(name)),
    ]);

    public static SKTypeface Get(string? inFamily = null, int inWeight = 500) =>
        faces.GetOrAdd((inFamily, inWeight), static key => Find(key.family, key.weight));

    /// <summary>
    /// Loads the usual fonts on another thread, so that the first picture doesn't have to wait for them.
    /// </summary>
    public static Task Preload() => Task.Run(static () =>
    {
        foreach (var weight in (ReadOnlySpan<int>)[500, 800]) TextLayout.Measure("Aa 1 اب", new TextStyle(20, weight), TextMode.Plain);
    });

    static SKTypeface Find(string? inFamily, int inWeight)
    {
        if (FromFile(inFamily ?? Default, inWeight) is { } face) return face;
        var style = new SKFontStyle(inWeight, (int)SKFontStyleWidth.Normal, SKFontStyleSlant.Upright);
        if (inFamily != null)
            return SKFontManager.Default.MatchFamily(inFamily, style) ?? Get(null, inWeight);
        // The file of the program's own font is missing. Most system fonts with Arabic letters also have Latin ones.
        return FromSystem('ب', style) ?? SKTypeface.Default;
    }

    static SKTypeface? FromFile(string inFamily, int inWeight)
    {
        if (!files.TryGetValue(Key(inFamily), out var weights)) return null;
        var path = weights.MinBy(file => Math.Abs(file.weight - inWeight)).path;
        return opened.GetOrAdd(path, static file => SKTypeface.FromFile(file));
    }

    static Dictionary<string, List<(int, string)>> FindFiles()
    {
        var found = new Dictionary<string, List<(int, string)>>();
        var folder = Path.Combine(AppContext.BaseDirectory, "fonts");
        if (!Directory.Exists(folder)) return found;
        foreach (var path in Directory.GetFiles(folder, "*_*.ttf"))
        {
            var name = Path.GetFileNameWithoutExtension(path);
            var split = name.LastIndexOf('_');
            var digits = name.AsSpan(split + 1, Math.Min(3, name.Length - split - 1));
            if (!int.TryParse(digits, NumberStyles.None, CultureInfo.InvariantCulture, out var weight)) continue;
            var key = Key(name[..split]);
            if (!found.TryGetValue(key, out var weights)) found[key] = weights = [];
            weights.Add((weight, path));
        }
        return found;
    }

    static string Key(string inFamily) => inFamily.Replace(" ", "").ToLowerInvariant();

    /// <summary>Whether a font has a character.</summary>
    internal static bool Has(SKTypeface inFace, int inCharacter) => drawn.GetOrAdd((inFace, inCharacter), static key => Knows(key.face, key.character));

    /// <summary>Returns the font for words with letters that the program's own font lacks.</summary>
    internal static SKTypeface ForForeignWord(int inWeight) => FromFile(SignFamilies[^1], inWeight) ?? Get(null, inWeight);

    /// <summary>Returns another font for a character that a font lacks, or null if there is none.</summary>
    internal static SKTypeface? Substitute(int inCharacter, int inWeight) =>
        inCharacter < ' ' ? null : substitutes.GetOrAdd((inCharacter, inWeight), static key => FindSubstitute(key.character, key.weight));

    static SKTypeface? FindSubstitute(int inCharacter, int inWeight)
    {
        foreach (var family in SignFamilies)
            if (FromFile(family, inWeight) is { } face && Knows(face, inCharacter)) return face;
        return FromSystem(inCharacter, new SKFontStyle(inWeight, (int)SKFontStyleWidth.Normal, SKFontStyleSlant.Upright));
    }

    /// <summary>
    /// Returns a system font with this character. On Linux, the drawing library can find the system's fonts only by family, not by character.
    /// </summary>
    static SKTypeface? FromSystem(int inCharacter, SKFontStyle inStyle) =>
        !OperatingSystem.IsLinux() ? SKFontManager.Default.MatchCharacter(null, inStyle, null, inCharacter)
        : systemFaces.Value.FirstOrDefault(face => Knows(face, inCharacter)) is not { } found ? null
        // The bold font of a family may lack characters that the plain one has.
        : SKFontManager.Default.MatchFamily(found.FamilyName, inStyle) is { } styled && Knows(styled, inCharacter) ? styled
        : found;

    static bool Knows(SKTypeface inFace, int inCharacter)
    {
        using var font = new SKFont(inFace);
        return font.GetGlyph(inCharacter) != 0;
    }
}
