using Norvel.Ui;
using SkiaSharp;

namespace Norvel.Play.List;

/// <summary>Three small stars, of which those that the pupil has earned are lit.</summary>
public sealed class StarRow : Component
{
    const int Count = 3;

    readonly List<Image> stars = [];
    Picture lit = null!;

    /// <summary>The colour of a star that isn't earned yet.</summary>
    public SKColor Unlit { get; set; }

    public static StarRow Build(Builder inInside, float inSide, float inApart, SKColor inUnlit)
    {
        var row = inInside.Add<StarRow>("Stars").Size(inApart * (Count - 1) + inSide, inSide);
        row.Unlit = inUnlit;
        row.lit = inInside.Host.Pictures.Get("star");
        for (var i = 0; i < Count; i++)
            row.stars.Add(row.Inside().Image("Star" + i).Size(inSide, inSide).At(Reading.Chapter, Anchor.Left, i * inApart).Untouchable());
        row.LightStars(0);
        return row;
    }

    public void LightStars(int inNumber)
    {
        for (var i = 0; i < stars.Count; i++) stars[i].Picture = i < inNumber ? lit : Shape(Host, Unlit);
    }

    /// <summary>Returns a star in a single colour.</summary>
    public static Picture Shape(GameHost inHost, SKColor inColour) => inHost.Pictures.Get("star", [.. Colours.Select(c => (c, inColour))]);

    // The colours of the star picture, which Shape replaces with a single one.
    static readonly SKColor[] Colours = [new(0xFFFCD53F), new(0xFFF9C23C)];
}
