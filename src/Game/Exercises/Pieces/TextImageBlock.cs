using Norvel.App;
using Norvel.Data;
using Norvel.Engine;
using Norvel.Presentation;
using Norvel.Ui;
using SkiaSharp;

namespace Norvel.Exercises.Pieces;

/// <summary>A text to read, with a picture before it when its field has one. As high as its text needs.</summary>
public sealed class TextImageBlock : BlockBase
{
    const float Edge = 17, Side = 120, VoiceRoom = 88;

    static readonly SKColor Ground = new(0xFFF4F6FB);

    Box plate = null!;

    public MultiStyleText cardText = null!;
    public Image targetImage = null!;

    public static TextImageBlock Build(Builder inParent)
    {
        var ground = inParent.Box("Text and picture", Ground, 28).Size(700, Side + 2 * Edge);
        var piece = ground.Object.Add<TextImageBlock>();
        piece.plate = ground.Inside().Box("Plate", Look.Paper, 28 - Edge / 2).Size(Side, Side).Untouchable();
        piece.targetImage = piece.plate.Inside().Image("Image").Size(Side * 0.74f, Side * 0.74f).Untouchable();
        piece.cardText = ground.Inside().Text("Text", "", 44, 600, Look.Ink).Object.Add<MultiStyleText>();
        piece.audioBtn = ground.Inside().Voice("Voice");
        piece.audioAnimations = piece.audioBtn.Get<AudioAnimation>();
        return piece;
    }

    public void Initialize(QuizFieldModel inField, LayoutType inLayout)
    {
        base.Initialize(inField);
        BindVoice(inField.HasAudioA, PlayAudio);
        var picture = inField.HasIconA ? Application.GetChapterIcon(inField.iconA) : null;
        plate.Object.Active = picture.IsAlive();
        targetImage.Picture = picture;
        cardText.Object.Active = inField.HasTextA;
        cardText.SetText(inField.textA, MultiStyleText.KindFor(inLayout), inLayout);
        ChangeLayout(inLayout);
    }

    /// <summary>Picture, voice and text follow each other in reading direction.</summary>
    public void ChangeLayout(LayoutType inLayout)
    {
        var reading = new Reading(inLayout);
        var start = Edge;
        Place(plate, Edge + Side);
        Place(audioBtn!, VoiceRoom);
        cardText.SetAlignment(reading.Start);
        cardText.Fill(reading, start, Edge, Edge, Edge);
        var textHeight = cardText.Object.Active ? cardText.Renderer.PreferredHeight : 0;
        Rect.Height = MathF.Max(textHeight, plate.Object.Active ? Side : 0) + 2 * Edge;

        void Place(Component inThing, float inRoom)
        {
            if (!inThing.Object.Active) return;
            inThing.At(reading, Anchor.Left, start);
            start += inRoom;
        }
    }

    public override void ResetBlock() { }
    public override bool IsCorrect() => true;
}
