using System.Numerics;
using Norvel.Data;
using Norvel.Engine;
using Norvel.Ui;

namespace Norvel.Exercises.Pieces;

/// <summary>A picture that is carried into places. A tap speaks it.</summary>
public abstract class CarriedPicture : CarriedBlock
{
    const float Corner = 38, TriggerPart = 0.5f;

    protected PicturePlate Plate { get; private set; } = null!;

    protected static new T Make<T>(Builder inParent, string inName) where T : CarriedPicture, new()
    {
        var piece = CarriedBlock.Make<T>(inParent, inName);
        piece.audioAnimations = piece.Inside().Glow(Corner);
        piece.audioBtn = piece.Inside().Button("Face", Look.Paper, Corner).Fill();
        piece.audioBtn.TakesFocus = false;
        piece.audioBtn.OnStateChanged += state => piece.Dress.IsPressed = state.HasFlag(ControlState.Pressed);
        piece.Plate = PicturePlate.Build(piece.audioBtn.Inside());
        piece.Dress = piece.audioBtn.Get<Box>()!.AsPiece(piece.Plate.Caption);
        piece.Dress.Content = piece.Plate;
        piece.Dress.MarkOnCorner = true;
        piece.Dress.OnStateChanged += piece.Plate.Dye;
        return piece;
    }

    protected void Show(QuizFieldModel inField, int inIconId, string? inName = null)
    {
        base.Initialize(inField);
        Listen();
        Plate.Show(inIconId, inName);
        BindTap(inName != null && inField.HasAudioA, PlayAudio);
        Dress.Reading = Reading.Chapter;
        Dress.State = PieceState.ToUse;
    }

    public void Resize(Vector2 inSize)
    {
        Rect.Size = inSize;
        TriggerSize = inSize * TriggerPart;
        Plate.Arrange(inSize);
        audioAnimations!.FitGlow(inSize);
    }
}
