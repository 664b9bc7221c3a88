using SkiaSharp;

namespace Norvel.Engine;

/// <summary>
/// Caches pictures as images of the sizes at which they are drawn. A size is stored from its second use on, because a
/// picture that grows or shrinks uses most of its sizes only once. The least recently used sizes are removed first.
/// Callers lock the cache around each call and while they draw an image from it.
/// </summary>
sealed class PictureCache(long inLimit = 24 << 20)
{
    /// <summary>Counted for every entry, also without an image, so that the number of entries is limited, too.</summary>
    const int EntryBytes = 1 << 10;

    sealed record Entry(Picture Picture, SKSizeI Size)
    {
        public SKImage? Image { get; set; }
        /// <summary>How often <see cref="Tidy"/> had been called when the image was last drawn.</summary>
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

    /// <summary>Returns the image of this size. It is created at the second use, or at once when it must be kept.</summary>
    public SKImage? Find(Picture inPicture, SKSizeI inSize, bool inMustKeep) => Get(inPicture, inSize)
        ?? Add(inPicture, inSize, inMustKeep || entries.ContainsKey((inPicture, inSize)) ? inPicture.Render(inSize) : null);

    public SKImage? Add(Picture inPicture, SKSizeI inSize, SKImage? inImage)
    {
        if (entries.TryGetValue((inPicture, inSize), out var old)) Drop(old);
        if (inPicture.IsDestroyed) return null;
        var node = byUse.AddFirst(new Entry(inPicture, inSize) { Image = inImage, Rests = rests });
        entries.Add((inPicture, inSize), node);
        Bytes += node.Value.Bytes;
        while (Bytes > inLimit && byUse.Last != node) Drop(byUse.Last!);
        return inImage;
    }

    public void Remove(Picture inPicture) => DropAll(entry => entry.Picture == inPicture);

    /// <summary>
    /// Called shortly after a scene has opened, or after Scenes.ReleaseMemory. Removes sizes that were used only
    /// once, and images that weren't drawn since the last call. The images from which other sizes are made stay.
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
