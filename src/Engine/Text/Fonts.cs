using System.Collections.Concurrent;
using System.Globalization;
using SkiaSharp;
using Topten.RichTextKit;

namespace Norvel.Engine;

/// <summary>
/// The faces beside the program (fonts/Family_500Medium.ttf) by family and weight. A file is opened when its face is
/// first asked for; the system's fonts are only searched for what those files lack, because that search is slow.
/// </summary>
public static class Fonts
{
    public const string Default = "Baloo Bhaijaan 2";

    /// <summary>A hyphen that doesn't end a line.</summary>
    internal const char FirmHyphen = '\u2011';

    // Signs of mathematics first: the symbol font has its own, coarser forms of some of them. The last one has all that Arabic is written with.
    static readonly string[] SignFamilies = ["Noto Sans Math", "Noto Sans Symbols 2", "Amiri"];

    static readonly Dictionary<string, List<(int weight, string path)>> files = FindFiles();
    static readonly ConcurrentDictionary<(string? family, int weight), SKTypeface> faces = new();
    static readonly ConcurrentDictionary<string, SKTypeface> opened = new();
    static readonly ConcurrentDictionary<(int character, int weight), SKTypeface?> substitutes = new();
    static readonly ConcurrentDictionary<(SKTypeface face, char letter), bool> drawn = new();

    // The plainest first: "Noto Sans" before "Noto Sans Mono" before "Noto Serif".
    static readonly Lazy<SKTypeface[]> systemFaces = new(static () =>
    [
        .. SKFontManager.Default.FontFamilies.OrderBy(static name => !name.Contains("Sans", StringComparison.Ordinal)).ThenBy(static name => name.Length)
            .Select(static name => SKFontManager.Default.MatchFamily(name)),
    ]);

    static Fonts() => FontFallback.CharacterMatcher = new Substitutes();

    public static SKTypeface Get(string? inFamily = null, int inWeight = 500) =>
        faces.GetOrAdd((inFamily, inWeight), static key => Find(key.family, key.weight));

    /// <summary>
    /// Opens the common faces and the text kit's tables on another thread, so that the first picture need not wait
    /// for them while the window is being made.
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
        // Our own face was not fetched: any system font that knows Arabic also has Latin letters.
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

    /// <summary>Whether a face can draw a letter.</summary>
    internal static bool Has(SKTypeface inFace, char inLetter) => drawn.GetOrAdd((inFace, inLetter), static key => Knows(key.face, key.letter));

    /// <summary>A face for a word that the program's own can't write.</summary>
    internal static SKTypeface ForForeignWord(int inWeight) => FromFile(SignFamilies[^1], inWeight) ?? Get(null, inWeight);

    static SKTypeface? Substitute(int inCharacter, int inWeight)
    {
        foreach (var family in SignFamilies)
            if (FromFile(family, inWeight) is { } face && Knows(face, inCharacter)) return face;
        return FromSystem(inCharacter, new SKFontStyle(inWeight, (int)SKFontStyleWidth.Normal, SKFontStyleSlant.Upright));
    }

    /// <summary>On Linux the drawing library knows the system's fonts by their families only, not by their signs.</summary>
    static SKTypeface? FromSystem(int inCharacter, SKFontStyle inStyle) =>
        !OperatingSystem.IsLinux() ? SKFontManager.Default.MatchCharacter(null, inStyle, null, inCharacter)
        : systemFaces.Value.FirstOrDefault(face => Knows(face, inCharacter)) is { } found ? SKFontManager.Default.MatchFamily(found.FamilyName, inStyle)
        : null;

    static bool Knows(SKTypeface inFace, int inCharacter)
    {
        using var font = new SKFont(inFace);
        return font.GetGlyph(inCharacter) != 0;
    }

    sealed class Substitutes : ICharacterMatcher
    {
        // Shaping draws a firm hyphen as the face's own one, so it needs no other face.
        public SKTypeface? MatchCharacter(string familyName, int weight, int width, SKFontStyleSlant slant, string[] bcp47, int character) =>
            character < ' ' ? null : character == FirmHyphen ? Get(familyName, weight) : substitutes.GetOrAdd((character, weight), static key => Substitute(key.character, key.weight));
    }
}
