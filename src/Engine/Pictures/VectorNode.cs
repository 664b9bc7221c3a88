/*
 * Turns SVG text into a tree of elements in one pass from left to right. Parse goes from one "<"
 * to the next, has ReadStart read each start tag with its attributes, and keeps the innermost
 * element that is still open, which becomes the parent of the next one. The tree is complete when
 * its first element is closed; text after that isn't read. Attribute values stay as written, and
 * VectorStyle and VectorPainter interpret them.
 */
namespace Norvel.Engine;

/// <summary>One element of an SVG drawing with its attributes. Text between the elements is ignored, because none of it is drawn.</summary>
sealed class VectorNode
{
    readonly List<(string Name, string Value)> attributes = [];

    VectorNode(string inName, VectorNode? inParent) => (Name, Parent) = (inName, inParent);

    public string Name { get; }
    public VectorNode? Parent { get; }
    public List<VectorNode> Children { get; } = [];
    public string? Id => this["id"];

    public string? this[string inName]
    {
        get
        {
            // If a name occurs twice, the first value counts. Null tells the callers to inherit a
            // value or use a default.
            foreach (var (name, value) in attributes)
                if (name == inName) return value;
            return null;
        }
    }

    /// <summary>
    /// Yields a parent before its children, in the order of the text, so the first of several
    /// elements with the same id is the one that VectorDrawing registers.
    /// </summary>
    public IEnumerable<VectorNode> Tree()
    {
        yield return this;
        foreach (var child in Children)
            foreach (var node in child.Tree()) yield return node;
    }

    /// <exception cref="FormatException">The text isn't a complete tree of elements.</exception>
    public static VectorNode Parse(string inText)
    {
        VectorNode? root = null, open = null;
        for (var at = inText.IndexOf('<'); at >= 0; at = inText.IndexOf('<', at))
        {
            // Tested before other "<!" marks, because a comment may contain ">" and ends only at
            // "-->".
            if (inText.AsSpan(at).StartsWith("<!--")) at = After(inText, "-->", at);
            else if (inText[at + 1] is '?' or '!') at = After(inText, ">", at);
            else if (inText[at + 1] == '/')
            {
                // The name in the end tag isn't compared: the tag closes the innermost open
                // element.
                open = open?.Parent;
                at = After(inText, ">", at);
                if (open is null) break;
            }
            else
            {
                var node = ReadStart(inText, ref at, open, out var isClosed);
                open?.Children.Add(node);
                root ??= node;
                if (!isClosed) open = node;
                else if (open is null) break;
            }
        }
        return root is not null && open is null ? root : throw new FormatException("The drawing is not complete");
    }

    static VectorNode ReadStart(string inText, ref int refAt, VectorNode? inParent, out bool outIsClosed)
    {
        var end = refAt + 1;
        while (end < inText.Length && !char.IsWhiteSpace(inText[end]) && inText[end] is not ('/' or '>')) end++;
        var node = new VectorNode(inText[(refAt + 1)..end], inParent);
        while (true)
        {
            while (end < inText.Length && char.IsWhiteSpace(inText[end])) end++;
            if (end >= inText.Length) throw new FormatException($"The element {node.Name} is not closed");
            outIsClosed = inText[end] == '/';
            if (outIsClosed || inText[end] == '>')
            {
                refAt = After(inText, ">", end);
                return node;
            }
            // In x="4", equals is the index of the opening quote and close the index after the
            // closing one. The closing quote must be the same character as the opening one, so a
            // value may contain ">", "/" or the other kind of quote.
            var equals = After(inText, "=", end);
            var close = After(inText, inText[equals..(equals + 1)], equals + 1);
            node.attributes.Add((inText[end..(equals - 1)].TrimEnd(), inText[(equals + 1)..(close - 1)]));
            end = close;
        }
    }

    static int After(string inText, string inMark, int inFrom)
    {
        var at = inFrom < inText.Length ? inText.IndexOf(inMark, inFrom, StringComparison.Ordinal) : -1;
        return at >= 0 ? at + inMark.Length : throw new FormatException($"The drawing ends before {inMark}");
    }
}
