using Norvel.App;
using Norvel.Presentation;
using Norvel.Ui;

namespace Norvel.Exercises.Pieces;

/// <summary>A section to read: a text and, if its field has one, a picture before it. Its height follows its content.</summary>
public sealed class TextImageBlock : BlockBase
{
    const float Edge = 13, Corner = 28, VoiceRoom = 94;
    /// <summary>The stored sizes are too large for a picture and a text beside each other, so both are reduced.</summary>
    const float PicturePart = 0.58f, TextLess = 6, SmallestText = 26;

    Box ground = null!, plate = null!;
    LayoutType layout;

    public MultiStyleText cardText = null!;
    public Image targetImage = null!;

    public static TextImageBlock Build(Builder inParent)
    {
        var ground = inParent.Box("Text and picture", Look.Paper, Corner).Size(700, 150);
        var piece = ground.Object.Add<TextImageBlock>();
        piece.ground = ground;
        piece.plate = ground.Inside().Box("Plate", Look.Paper, Corner - Edge / 2).Untouchable();
        piece.targetImage = piece.plate.Inside().Image("Image").Untouchable();
        piece.cardText = ground.Inside().Text("Text", "", 38, 600, Look.Ink).Object.Add<MultiStyleText>();
        piece.audioBtn = ground.Inside().Voice("Voice");
        piece.audioBtn.Face!.Color = Look.Paper;
        return piece;
    }

    public void Initialize(QuizFieldModel inField, LayoutType inLayout)
    {
        base.Initialize(inField);
        BindVoice(inField.HasAudioA, PlayAudio);
        ground.Color = PlayLanguage.Subject.Pale;
        var picture = inField.HasIconA ? Application.GetChapterIcon(inField.iconA) : null;
        plate.Object.Active = picture.IsAlive();
        targetImage.Picture = picture;
        cardText.Object.Active = inField.HasTextA;
        cardText.Show(inField, inLayout);
        ChangeLayout(inLayout);
    }

    /// <summary>Sets the reading direction, in which picture, text and voice button follow each other.</summary>
    public void ChangeLayout(LayoutType inLayout) => layout = inLayout;

    /// <param name="inPicture">The stored height of the picture.</param>
    /// <returns>The height that the section needs at this width.</returns>
    public float Fit(float inWidth, float inPicture, float inTextSize)
    {
        var reading = new Reading(layout);
        var side = MathF.Min(inPicture * PicturePart, inWidth / 2);
        Rect.Size = new(inWidth, side + 2 * Edge);
        plate.Size(side, side).At(reading, Anchor.Left, Edge);
        // A wide picture almost fills the plate behind it, others leave a margin.
        var part = targetImage.Picture is { } picture && picture.Width > 1.05f * picture.Height ? 0.94f : 0.78f;
        targetImage.Size(part * side, part * side);
        var voice = audioBtn!;
        voice.At(reading, Anchor.Right, -Edge / 2);
        cardText.SetFontSize(MathF.Max(SmallestText, inTextSize - TextLess));
        cardText.SetAlignment(reading.Start);
        cardText.Fill(reading, plate.Object.Active ? 2 * Edge + side : 2 * Edge, Edge, voice.Object.Active ? VoiceRoom : 2 * Edge, Edge);
        var height = MathF.Max(cardText.Object.Active ? cardText.Renderer.PreferredHeight : 0, plate.Object.Active ? side : 0);
        return Rect.Height = height + 2 * Edge;
    }

    public override void ResetBlock() { }
    public override bool IsCorrect() => true;
}
