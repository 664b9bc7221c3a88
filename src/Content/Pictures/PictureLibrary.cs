/*
 * Loads the picture set and the drawings in the constructor and then answers by name, with a
 * drawing going before a picture of the set. The set's file is optional: without it, bodies stays
 * empty and IsFetched is false. GetSvg returns a whole SVG text. For a drawing it lets Inline
 * replace the references, and Inline calls GetSvg again for what they name, so nested drawings are
 * resolved from the inside out.
 */
using System.Text.Json;
using System.Xml.Linq;
using Norvel.Content.Sources;

namespace Norvel.Content.Pictures;

/// <summary>
/// All pictures by name: our own drawings (content/drawings) first, then the Fluent Emoji set that npm has installed. A drawing may include
/// other pictures: &lt;use href="#bee" x="10" y="10" width="80" height="80"/&gt;.
/// </summary>
sealed class PictureLibrary
{
    static readonly XNamespace Svg = "http://www.w3.org/2000/svg";

    readonly Dictionary<string, string> bodies = [];
    readonly Dictionary<string, XElement> drawings = [];

    public PictureLibrary(string inContentFolder, Faults inFaults)
    {
        var set = Path.Combine(inContentFolder, "node_modules", "@iconify-json", "fluent-emoji-flat", "icons.json");
        if (File.Exists(set))
        {
            using var file = JsonDocument.Parse(File.ReadAllBytes(set));
            foreach (var icon in file.RootElement.GetProperty("icons").EnumerateObject())
                bodies[icon.Name] = icon.Value.GetProperty("body").GetString()!;
        }

        foreach (var file in SourceFiles.List(inContentFolder, "drawings", "*.svg"))
        {
            try
            {
                drawings[Path.GetFileNameWithoutExtension(file)] = XElement.Load(Path.Combine(inContentFolder, file));
            }
            catch (System.Xml.XmlException error)
            {
                inFaults.Add(file, $"can't be read: {error.Message}");
            }
        }

        // Runs after the loading, because a drawing may show another one that comes later in the
        // list.
        foreach (var (name, drawing) in drawings)
        {
            if (drawing.Name != Svg + "svg" || drawing.Attribute("viewBox") is null)
                inFaults.Add($"drawings/{name}.svg", "needs the namespace of SVG and a viewBox");
            foreach (var used in Uses(drawing).Select(Reference).Where(used => !Has(used)))
                inFaults.Add($"drawings/{name}.svg", $"shows the picture \"{used}\", which does not exist");
        }
    }

    /// <summary>False if npm hasn't installed the set. The sheets then contain plain shapes.</summary>
    public bool IsFetched => bodies.Count > 0;

    /// <summary>
    /// Without the set nobody can tell which names are wrong, so any name counts as present and
    /// leads to no fault.
    /// </summary>
    public bool Has(string inName) => drawings.ContainsKey(inName) || bodies.ContainsKey(inName) || !IsFetched;

    public bool IsDrawing(string inName) => drawings.ContainsKey(inName);

    public string? GetBody(string inName) => bodies.GetValueOrDefault(inName);

    /// <summary>Width and height in drawing units: 32 by 32 for the pictures of the set.</summary>
    public (float Width, float Height) GetSize(string inName)
    {
        if (!drawings.TryGetValue(inName, out var drawing))
            return (32, 32);
        var box = ViewBox(drawing);
        return ((float)box[2], (float)box[3]);
    }

    public string GetSvg(string inName)
    {
        if (!drawings.TryGetValue(inName, out var drawing))
            return $"<svg xmlns=\"{Svg}\" viewBox=\"0 0 32 32\">{bodies.GetValueOrDefault(inName) ?? PlainShape(inName)}</svg>";

        // Inline changes the tree that it gets. The copy keeps the stored drawing as it was for
        // later calls.
        var svg = new XElement(drawing);
        Inline(svg);
        return svg.ToString(SaveOptions.DisableFormatting);
    }

    /// <summary>Replaces the references in a drawing by the pictures themselves.</summary>
    void Inline(XElement inDrawing)
    {
        // The list is complete before the first replacement, since ReplaceWith changes the tree
        // that Descendants walks.
        foreach (var use in Uses(inDrawing).ToList())
        {
            var picture = XElement.Parse(GetSvg(Reference(use)));
            var box = ViewBox(picture);
            picture.SetAttributeValue("viewBox", null);
            var (x, y) = (Number(use, "x", 0), Number(use, "y", 0));
            var (scaleX, scaleY) = (Number(use, "width", box[2]) / box[2], Number(use, "height", box[3]) / box[3]);
            // Works from right to left: the corner of the viewBox moves to 0 0, then the picture
            // is scaled, then moved to x and y. With x and y 10, width and height 80 and the
            // viewBox 0 0 32 32, the scale is 80 / 32 = 2.5, and the point 32 32 lands at 90 90.
            var place = FormattableString.Invariant($"translate({x} {y}) scale({scaleX} {scaleY}) translate({-box[0]} {-box[1]})");
            // Attributes of the whole picture, such as its colour, also apply to its parts.
            var parts = new XElement(Svg + "g", picture.Attributes().Where(attribute => !attribute.IsNamespaceDeclaration), picture.Nodes());
            // An element has only one transform attribute, so the reference's own transform goes
            // on an outer group, around the one that places the picture.
            use.ReplaceWith(new XElement(Svg + "g", use.Attribute("transform"), use.Attribute("opacity"), new XElement(Svg + "g", new XAttribute("transform", place), parts)));
        }
    }

    static IEnumerable<XElement> Uses(XElement inDrawing) => inDrawing.Descendants(Svg + "use");

    static string Reference(XElement inUse) => ((string)inUse.Attribute("href")!).TrimStart('#');

    static double Number(XElement inUse, string inName, double inDefault) => (double?)inUse.Attribute(inName) ?? inDefault;

    static double[] ViewBox(XElement inSvg) => Numbers.Read((string)inSvg.Attribute("viewBox")!);

    static string PlainShape(string inName)
    {
        string[] colours = ["#CF4F86", "#4A7CDC", "#7A61D2", "#CF6510", "#178A79", "#A9763C"];
        // Depends on the name alone, so a picture keeps its colour from build to build: "bee" adds
        // up to 98 + 101 + 101 = 300, and 300 % 6 = 0 takes the first.
        var colour = colours[inName.Sum(letter => letter) % colours.Length];
        return $"<circle cx=\"16\" cy=\"16\" r=\"13\" fill=\"{colour}\"/>";
    }
}
