using SkiaSharp;

namespace Norvel.Figure;

/// <summary>The colours of one of the six Tumbos. Apart from them, only ears and tuft differ.</summary>
/// <param name="Dark">For texts on a background in the colour <paramref name="Inner"/>, and for translucent shapes.</param>
public sealed record TumboColours(SKColor Body, SKColor Light, SKColor Shade, SKColor Inner, SKColor Cheek, SKColor Dark)
{
    static readonly TumboColours[] variants =
    [
        Of(0x45C3C9, 0x7FE0DC, 0x2A9DA8, 0xBDF1EC, 0xF7B7A6, 0x12606B),
        Of(0x8CCB5A, 0xB9E486, 0x639F38, 0xDFF5BE, 0xF6B98C, 0x3B651B),
        Of(0x9C86E8, 0xC2B3F8, 0x7460C4, 0xE4DCFF, 0xF2A5CF, 0x4F3D9E),
        Of(0xFF9F80, 0xFFC4A6, 0xE07A5C, 0xFFE3D3, 0xF2697A, 0x9C3D26),
        Of(0xFFC04D, 0xFFDC85, 0xE2982A, 0xFFF0C4, 0xFF9A66, 0x7A4A00),
        Of(0x6A9DF0, 0x9DC2FA, 0x4A79CC, 0xD3E5FF, 0xEBA9C6, 0x28549B),
    ];

    public const int Count = 6;

    /// <summary>Returns the number of the variant, or 1 if there is no such variant: a pupil who hasn't chosen a pet yet has 0.</summary>
    public static int Known(int inVariant) => inVariant is >= 1 and <= Count ? inVariant : 1;

    public static TumboColours Get(int inVariant) => variants[Known(inVariant) - 1];

    /// <summary>The colours to replace in the drawing, which shows the first variant.</summary>
    internal (SKColor, SKColor)[] Exchange => this == variants[0]
        ? []
        : [(variants[0].Body, Body), (variants[0].Light, Light), (variants[0].Shade, Shade), (variants[0].Inner, Inner), (variants[0].Cheek, Cheek)];

    static TumboColours Of(uint inBody, uint inLight, uint inShade, uint inInner, uint inCheek, uint inDark) =>
        new(Hex(inBody), Hex(inLight), Hex(inShade), Hex(inInner), Hex(inCheek), Hex(inDark));

    static SKColor Hex(uint inRgb) => new(0xFF000000 | inRgb);
}

/// <summary>Stores the parts of the drawing by variant. They are read once for all Tumbos of the program.</summary>
sealed class TumboDrawing
{
    readonly Dictionary<(int variant, string id), PicturePart> parts = [];

    public static PicturePart Part(GameHost inHost, int inVariant, string inId)
    {
        var parts = inHost.Service<TumboDrawing>().parts;
        if (parts.TryGetValue((inVariant, inId), out var known)) return known;
        return parts[(inVariant, inId)] = inHost.Pictures.Part("tumbo", inId, TumboColours.Get(inVariant).Exchange);
    }
}
