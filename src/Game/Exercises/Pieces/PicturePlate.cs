using System.Numerics;
using Norvel.App;
using Norvel.Ui;
using SkiaSharp;

namespace Norvel.Exercises.Pieces;

/// <summary>The content of pieces with a picture: the picture on its ground and, if there is one, its name below.</summary>
public sealed class PicturePlate : Component
{
    const float Edge = 14, PicturePart = 0.74f, NamePart = 0.34f, SmallestName = 26, LeastName = 16, LargestName = 46, NameEdge = 8, BelowName = 24, MostLines = 3.5f;

    static readonly SKColor plain = new(0xFFF4F6FB);

    Box plate = null!;
    Image image = null!;

    public bool HasCaption => Caption.Object.Active;
    public Text Caption { get; private set; } = null!;
    /// <summary>The colour behind the picture while the piece is unused or held. Behind the picture of a placed piece it is white.</summary>
    public SKColor Ground { get; set; } = plain;

    public static PicturePlate Build(Builder inFace)
    {
        var all = inFace.Add<PicturePlate>("Above the lip").Fill();
        all.plate = all.Inside().Box("Plate", plain, 24).Untouchable();
        all.image = all.plate.Inside().Image("Image").Untouchable();
        all.image.Rect.AnchorMin = new Vector2((1 - PicturePart) / 2);
        all.image.Rect.AnchorMax = new Vector2((1 + PicturePart) / 2);
        all.image.Rect.SizeDelta = Vector2.Zero;
        all.Caption = all.Inside().Text("Name", "", LargestName, 700, Look.Ink);
        all.Caption.Overflow = TextOverflow.Shrink;
        all.Caption.Mode = TextMode.Math;
        return all;
    }

    /// <param name="inSpeaks">Whether the piece has a voice. If there is neither picture nor name, a loudspeaker invites the pupil to tap the
    /// piece.</param>
    public void Show(int inIconId, string? inName, bool inSpeaks = false)
    {
        Caption.Value = inName ?? "";
        Caption.Object.Active = !string.IsNullOrWhiteSpace(inName);
        var picture = inIconId > 0 ? Application.GetChapterIcon(inIconId) : null;
        var isSpoken = inSpeaks && !picture.IsAlive() && !Caption.Object.Active;
        image.Picture = isSpoken ? Host.Pictures.Glyph("sound", Look.Lagoon) : picture;
        image.Mirrored = isSpoken && Reading.Chapter.FromRight;
        plate.Object.Active = image.Picture.IsAlive();
    }

    /// <param name="inSize">The size of the whole piece, including its frame and thick lower edge.</param>
    public void Arrange(Vector2 inSize)
    {
        if (!plate.Object.Active || !Caption.Object.Active)
        {
            plate.Fill(Edge, Edge, Edge, Edge);
            Caption.Fill(Edge, Edge, Edge, Edge);
            Caption.Size = LargestName;
            return;
        }
        Caption.Fill(NameEdge, 0, NameEdge, 0);
        FitName(inSize.X - 2 * NameEdge, Math.Clamp(inSize.Y * 0.16f, SmallestName, LargestName));
        var room = MathF.Max(inSize.Y * NamePart, MathF.Min(Caption.PreferredHeight, MostLines * SmallestName) + BelowName);
        var side = MathF.Min(inSize.X - 2 * Edge, inSize.Y - Edge - room);
        plate.At(Anchor.Top, 0, -Edge).Size(side, side);
        Caption.Fill(NameEdge, Edge + side, NameEdge, BelowName / 2);
    }

    /// <summary>Shrinks a long name as far as it stays readable, then lets it take two lines.</summary>
    void FitName(float inWidth, float inSize)
    {
        Caption.Size = inSize;
        var wanted = inSize * MathF.Min(1, inWidth / MathF.Max(1, Caption.PreferredWidth));
        Caption.Size = MathF.Max(SmallestName, wanted);
        Caption.Overflow = TextOverflow.Overflow;
        // A smaller name is better than a line break within a word.
        while (Caption.Layout.BreaksWord && Caption.Size > LeastName) Caption.Size *= 0.93f;
        if (wanted >= SmallestName || Caption.PreferredHeight > MostLines * SmallestName) Caption.Overflow = TextOverflow.Shrink;
    }

    public void Dye(PieceState inState) => plate.Color = inState switch
    {
        PieceState.ToUse or PieceState.Held => Ground,
        PieceState.Target => SKColors.Transparent,
        _ => Look.Paper
    };
}
