using System.Globalization;
using System.Text.RegularExpressions;
using System.Xml;
using System.Xml.Linq;

namespace Norvel.Content.Pictures;

/// <summary>Reads drawings, whatever program has saved them. The result says in one way how large it is: by its viewBox alone.</summary>
static partial class DrawingFile
{
    public static readonly XNamespace Svg = "http://www.w3.org/2000/svg";
    static readonly XNamespace xLink = "http://www.w3.org/1999/xlink";

    /// <summary>In pixels.</summary>
    static readonly Dictionary<string, double> units = new() { [""] = 1, ["px"] = 1, ["pt"] = 96 / 72d, ["pc"] = 16, ["mm"] = 96 / 25.4, ["cm"] = 96 / 2.54, ["in"] = 96 };

    [GeneratedRegex(@"^\s*([0-9.eE+-]+)([a-z]*)\s*$")]
    private static partial Regex Length();

    /// <summary>What an element shows that was drawn elsewhere.</summary>
    public static string Reference(XElement inElement) => (string?)inElement.Attribute("href") ?? (string?)inElement.Attribute(xLink + "href") ?? "";

    /// <exception cref="FormatException">It is no drawing, or doesn't say how large it is.</exception>
    public static XElement Read(string inPath)
    {
        // Old files name a description of their format on the web. Nobody needs it.
        using var reader = XmlReader.Create(inPath, new XmlReaderSettings { DtdProcessing = DtdProcessing.Parse, XmlResolver = null });
        var drawing = XElement.Load(reader);
        foreach (var part in drawing.DescendantsAndSelf().Where(part => part.Name.Namespace == XNamespace.None))
            part.Name = Svg + part.Name.LocalName;
        if (drawing.Name != Svg + "svg")
            throw new FormatException("it is no drawing");
        if (drawing.Descendants(Svg + "image").Select(Reference).FirstOrDefault(file => !file.StartsWith("data:")) is { } photo)
            throw new FormatException($"the picture \"{photo}\" lies beside it, not in it");
        var box = (string?)drawing.Attribute("viewBox") is { } given ? Numbers.Read(given) : [0, 0, PixelsOf(drawing, "width"), PixelsOf(drawing, "height")];
        if (box is not [_, _, > 0, > 0])
            throw new FormatException("it doesn't say how large it is: it needs a viewBox such as \"0 0 560 484\"");
        drawing.SetAttributeValue("viewBox", string.Join(' ', box.Select(number => number.ToString(CultureInfo.InvariantCulture))));
        drawing.SetAttributeValue("width", null);
        drawing.SetAttributeValue("height", null);
        return drawing;
    }

    static double PixelsOf(XElement inDrawing, string inSide) =>
        Length().Match((string?)inDrawing.Attribute(inSide) ?? "") is { Success: true } length && units.TryGetValue(length.Groups[2].Value, out var unit)
            && Numbers.Read(length.Groups[1].Value) is [var number] ? number * unit : 0;
}
