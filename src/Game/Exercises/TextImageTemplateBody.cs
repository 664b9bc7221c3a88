using System.Numerics;
using Norvel.App;
using Norvel.Presentation;
using Norvel.Ui;
using SkiaSharp;

namespace Norvel.Exercises;

/// <summary>What a question is about: a text and a picture, which stands where reading begins. Either of them may be missing.</summary>
public sealed class TextImageTemplateBody : SceneBehaviour
{
    const float Between = 36, VoiceRoom = 80, VoiceHeight = 64, NarrowestText = 426, PicturePart = 0.74f, LargestFont = 65;

    Box plate = null!;

    public Image targetImage = null!;
    public MultiStyleText cardText = null!;
    /// <summary>Plays the voice of the text. The exercise adds the click handler.</summary>
    public Button audioButton = null!;

    public bool HasContent => plate.Object.Active || cardText.Object.Active || audioButton.Object.Active;

    public static TextImageTemplateBody Build(Builder inInside)
    {
        var body = inInside.Add<TextImageTemplateBody>("About");
        var inside = body.Inside();
        body.plate = inside.Box("Plate", SKColors.White, 28).Untouchable();
        body.targetImage = body.plate.Inside().Image("Image").Untouchable();
        body.audioButton = inside.Voice("Voice");
        var text = inside.Text("Text", "", 50, 700, Look.Ink);
        text.Overflow = TextOverflow.Shrink;
        body.cardText = text.Object.Add<MultiStyleText>();
        return body;
    }

    public void BindData(string inText, Picture? inSprite, LayoutType inLayout, bool hasMathExpression)
    {
        cardText.Object.Active = !string.IsNullOrWhiteSpace(inText);
        cardText.SetText(inText, MultiStyleText.KindFor(inLayout, hasMathExpression), inLayout);
        plate.Object.Active = inSprite.IsAlive();
        plate.Color = PlayLanguage.Subject.Pale;
        targetImage.Picture = inSprite;
    }

    public void UpdateFontSize(float inSize) => cardText.SetFontSize(Math.Clamp(inSize, 26, LargestFont));

    /// <summary>
    /// Arranges text and picture within the given space and takes only the width that they need. Long texts take two lines rather than one.
    /// </summary>
    /// <param name="inSide">The side length of the coloured square behind the picture.</param>
    public void Arrange(Vector2 inRoom, float inSide)
    {
        var reading = Reading.Chapter;
        var side = MathF.Min(inSide, inRoom.Y);
        plate.Size(side, side).At(reading, Anchor.Left);
        targetImage.Size(side * PicturePart, side * PicturePart);
        var start = plate.Object.Active ? side : 0;
        if (start > 0 && (audioButton.Object.Active || cardText.Object.Active)) start += Between;
        if (audioButton.Object.Active)
        {
            // The touch area of the button is larger than its visible part.
            audioButton.At(reading, Anchor.Left, start - 12);
            start += VoiceRoom;
        }
        var text = 0f;
        if (cardText.Object.Active)
        {
            var needed = cardText.Renderer.PreferredWidth + 2;
            text = MathF.Min(needed, Math.Clamp(needed * 0.6f, NarrowestText, inRoom.X - start));
        }
        Rect.Size = new Vector2(start + text, inRoom.Y);
        cardText.SetAlignment(reading.Start);
        cardText.Fill(reading, start, 0, 0, 0);
        var height = MathF.Max(cardText.Object.Active ? cardText.Renderer.PreferredHeight : 0, audioButton.Object.Active ? VoiceHeight : 0);
        Rect.Height = MathF.Min(inRoom.Y, MathF.Max(height, plate.Object.Active ? side : 0));
    }

    public override void ReleaseReferences() { }
}
