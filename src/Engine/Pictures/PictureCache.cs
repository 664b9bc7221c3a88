using SkiaSharp;

namespace Norvel.Engine;

/// <summary>
/// Pictures as images of the sizes at which they are drawn. A size is kept from its second use on: what grows or shrinks
/// passes through many sizes and uses each one once. The sizes that were not used for longest go first.
/// Its users lock it around each call and while they draw an image of it.
/// </summary>
sealed class PictureCache(long inLimit = 24 << 20)
{
    /// <summary>Counted for an entry that has no image yet, so that their number has a limit too.</summary>
    const int EntryBytes = 1 << 10;

    sealed record Entry(Picture Picture, SKSizeI Size)
    {
        public SKImage? Image { get; set; }
        /// <summary>How often the screen had rested when it was last drawn.</summary>
        public int Rests { get; set; }
        public long Bytes => Image is null ? EntryBytes : EntryBytes + 4L * Size.Width * Size.Height;
    }

    readonly Dictionary<(Picture, SKSizeI), LinkedListNode<Entry>> entries = [];
    readonly LinkedList<Entry> byUse = [];
    int rests;

    public long Bytes { get; private set; }

    public SKImage? Get(Picture inPicture, SKSizeI inSize)
    {
        if (!entries.TryGetValue((inPicture, inSize), out var node) || node.Value.Image is not { } image) return null;
        byUse.Remove(node);
        byUse.AddFirst(node);
        node.Value.Rests = rests;
        return image;
    }

    /// <summary>Makes the image at the second use, or at once when it must be kept.</summary>
    public SKImage? Find(Picture inPicture, SKSizeI inSize, bool inMustKeep) => Get(inPicture, inSize)
        ?? Keep(inPicture, inSize, inMustKeep || entries.ContainsKey((inPicture, inSize)) ? inPicture.Render(inSize) : null);

    public SKImage? Keep(Picture inPicture, SKSizeI inSize, SKImage? inImage)
    {
        if (entries.TryGetValue((inPicture, inSize), out var old)) Drop(old);
        if (inPicture.IsDestroyed) return null;
        var node = byUse.AddFirst(new Entry(inPicture, inSize) { Image = inImage, Rests = rests });
        entries.Add((inPicture, inSize), node);
        Bytes += node.Value.Bytes;
        while (Bytes > inLimit && byUse.Last != node) Drop(byUse.Last!);
        return inImage;
    }

    public void Forget(Picture inPicture) => DropAll(entry => entry.Picture == inPicture);

    /// <summary>
    /// The screen rests. What grows the same way again and again uses each of its sizes a second time some day, and would fill
    /// the cache with them: sizes that were used once are forgotten, and images that nobody drew since the last rest go.
    /// </summary>
    public void Tidy()
    {
        DropAll(entry => (entry.Image is null || entry.Rests < rests) && !entry.Picture.IsSource(entry.Size));
        rests++;
    }

    void DropAll(Func<Entry, bool> inWhich)
    {
        for (var node = byUse.First; node is not null;)
        {
            var next = node.Next;
            if (inWhich(node.Value)) Drop(node);
            node = next;
        }
    }

    void Drop(LinkedListNode<Entry> inNode)
    {
        var entry = inNode.Value;
        Bytes -= entry.Bytes;
        byUse.Remove(inNode);
        entries.Remove((entry.Picture, entry.Size));
        entry.Image?.Dispose();
    }
}
