using System.Numerics;
using Norvel.App;
using Norvel.Exercises.Settings;
using Norvel.Exercises.Stage;
using Norvel.Presentation;
using Norvel.Ui;

namespace Norvel.Exercises.Pieces;

/// <summary>One of several pictures on a stage. Authors drag and resize it.</summary>
public sealed class DraggableImageBlock : BlockBase
{
    const float Corner = 24;

    readonly LayoutSettings<SlotSettingsData> layout;
    PictureStage stage = null!;
    StagePlace place = null!;
    Image image = null!;

    public DraggableImageBlock() => layout = new LayoutSettings<SlotSettingsData>(new() { scale = 500 }, 3)
        .Slider("SettingPictureHeight", 50, 800, static (ref v) => ref v.scale, Arrange);

    public static DraggableImageBlock Build(Builder inParent)
    {
        var piece = inParent.Box("Picture", default).Object.Add<DraggableImageBlock>();
        // The image is a child, so that it is drawn above the frame that authors see around it.
        piece.image = piece.Inside().Image("Image").Fill();
        piece.image.Corner = Corner;
        piece.audioBtn = piece.Inside().Voice("Voice");
        return piece;
    }

    /// <summary>Puts the picture on the stage, behind all text fields.</summary>
    public void LieOn(PictureStage inStage, QuizFieldModel inField)
    {
        Initialize(inField);
        layout.Read(inField);
        stage = inStage;
        image.Picture = inField.HasIconA ? Application.GetChapterIcon(inField.iconA) : null;
        Object.SiblingIndex = 0;
        place = inStage.Put(this, new Vector2(layout.Values.posX, layout.Values.posY), default, inField.textA, layout, point => layout.Store((ref v) => (v.posX, v.posY) = (point.X, point.Y)));
        image.Hittable = place.Enabled;
        BindVoice(inField.HasAudioA, PlayAudio);
        audioBtn!.At(Reading.Chapter, Anchor.UpperLeft);
        Shape();
    }

    // Gives the picture its stored height and the width that its proportions require.
    void Shape() => place.Size = image.Picture is { } shown && shown.IsAlive() ? new Vector2(shown.Width / shown.Height, 1) * layout.Values.scale : Vector2.Zero;

    void Arrange()
    {
        Shape();
        stage.Fit();
    }

    public override void ResetBlock() => image.Picture = null;
    public override bool IsCorrect() => true;
}
