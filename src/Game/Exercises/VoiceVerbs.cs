using System.Numerics;
using Norvel.Presentation;
using Norvel.Ui;
using SkiaSharp;

namespace Norvel.Exercises;

public static class VoiceVerbs
{
    internal static readonly SKColor Speaking = new(0xFFFFE7AE);

    /// <summary>
    /// Creates a round button that plays a voice, with a ring that pulses meanwhile. Its touch area is larger than its visible part.
    /// </summary>
    public static Button Voice(this Builder inInside, string inName, float inSide = 64)
    {
        var reach = MathF.Max(inSide, 88);
        var button = inInside.Button(inName).Size(reach, reach);
        var ring = button.Inside().Box("Ring", Speaking, inSide / 2).Size(inSide, inSide).Untouchable();
        var face = button.Inside().Box("Face", Look.LagoonPale, inSide / 2).Size(inSide, inSide).Untouchable();
        face.Inside().Image("Glyph", inInside.Host.Pictures.Glyph("sound", Look.Lagoon)).Size(inSide * 0.5f, inSide * 0.5f).Untouchable();
        button.Face = face;
        button.Object.Add(new AudioAnimation { tweenTarget = ring.Rect, tweenValue = new(1 + 24 / inSide) });
        button.Object.Add(new StillTells { Press = button.Click });
        return button;
    }

    /// <summary>Creates the loudspeaker on pieces whose text is only spoken. For pieces that speak when they are tapped.</summary>
    public static Image SpokenSign(this Builder inFace) => inFace.Image("Spoken", inFace.Host.Pictures.Glyph("sound", Look.Lagoon)).Size(56, 56).Untouchable().Hidden();

    /// <summary>Creates the ring that pulses behind a piece while it speaks. For pieces that speak when they are tapped.</summary>
    public static AudioAnimation Glow(this Builder inPiece, float inCorner)
    {
        var glow = inPiece.Box("Voice", Speaking, inCorner).Fill().Untouchable();
        return glow.Object.Add(new AudioAnimation { tweenTarget = glow.Rect });
    }

    /// <summary>Makes the ring equally wide on all sides.</summary>
    public static void FitGlow(this AudioAnimation inGlow, Vector2 inFace) => inGlow.tweenValue = Vector2.One + new Vector2(24) / inFace;

    /// <summary>Makes the voice button white on a coloured piece.</summary>
    public static void ShowVoiceOn(this Button inVoice, PieceState inState)
    {
        if (inVoice.Object.Find("Face")?.Get<Box>() is { } face) face.Color = inState == PieceState.ToUse ? Look.LagoonPale : Look.Paper;
    }

    /// <summary>Turns the loudspeaker towards the text.</summary>
    public static void TurnVoice(this Button inVoice, Reading inReading)
    {
        foreach (var glyph in inVoice.Object.GetAll<Image>(inInactive: true)) glyph.Mirrored = inReading.FromRight;
    }
}
