namespace Norvel.Ui;

public static class ButtonFaces
{
    /// <summary>Shows a glyph before the label, or after it, as for an arrow that points forwards. Both are centred together.</summary>
    /// <param name="inReading">The reading direction of the label, if it isn't the program's.</param>
    public static void ShowGlyph(this ButtonDress inDress, string inGlyph, bool inIsBehind = false, float inSize = 44, Reading? inReading = null)
    {
        const float Gap = 14;
        var label = inDress.Label!;
        inDress.Picture ??= inDress.Content.Inside().Image("Glyph").Untouchable();
        inDress.Picture.Object.Active = true;
        inDress.SetGlyph(inGlyph);
        var reading = inReading ?? Reading.Program;
        var side = inIsBehind ? 1 : -1;
        var word = MathF.Min(label.PreferredWidth + 2, inDress.Rect.Width - 48 - inSize - Gap);
        label.At(reading, Anchor.Center, -side * (inSize + Gap) / 2).Size(word, inDress.Rect.Height - 16);
        inDress.Picture.At(reading, Anchor.Center, side * (word + Gap) / 2).Size(inSize, inSize);
    }

    /// <summary>Hides the glyph, and gives the whole button back to the label.</summary>
    public static void HideGlyph(this ButtonDress inDress)
    {
        if (inDress.Picture != null) inDress.Picture.Object.Active = false;
        inDress.Label!.Fill(24, 0, 24, 0);
    }

    /// <summary>Draws a frame around the button, for white buttons on a white card.</summary>
    public static Button Framed(this Button inButton, bool inIsFramed = true)
    {
        var face = inButton.Get<Box>()!;
        face.Border = inIsFramed ? 4 : 0;
        face.BorderColor = Look.Line;
        return inButton;
    }
}
