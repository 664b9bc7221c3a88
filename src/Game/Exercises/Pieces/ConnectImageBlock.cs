/*
 * Builds a picture card whose face is both the join button and the voice button. BindData picks
 * one side of the field's pair by type: an origin shows and speaks the first half, a target the
 * second. It also sets where the line attaches, and Resize then fits the plate and glow.
 */
using System.Numerics;
using Norvel.Ui;

namespace Norvel.Exercises.Pieces;

/// <summary>A picture that pupils join with another one by a line, which begins at the upper picture. A tap plays the picture's voice.</summary>
public sealed class ConnectImageBlock : JoinableBlock
{
    PicturePlate plate = null!;

    public bool HasName => plate.HasCaption;

    public static ConnectImageBlock Build(Builder inParent)
    {
        var piece = Make<ConnectImageBlock>(inParent, "Picture", 38, out var face);
        piece.audioBtn = face;
        piece.Object.Add(new StillTells { Press = face.Click });
        piece.audioAnimations = piece.Inside().Glow(38);
        // The glow is added after the face, so it is moved to the first place to lie behind it.
        piece.audioAnimations.Object.SiblingIndex = 0;
        piece.plate = PicturePlate.Build(face.Inside());
        piece.Dress = face.Get<Box>()!.AsPiece(piece.plate.Caption);
        piece.Dress.Content = piece.plate;
        piece.Dress.OnStateChanged += piece.plate.Dye;
        piece.Dress.MarkOnCorner = true;
        return piece;
    }

    public void BindData(QuizFieldModel inField, ConnectType inType, CurvedLineRenderer? inLine)
    {
        var isOrigin = inType == ConnectType.Origin;
        Shown = isOrigin ? (inField.iconA, inField.SignA) : (inField.iconB, inField.SignB);
        plate.Show(Shown.icon, isOrigin ? inField.textA : inField.textB, isOrigin ? inField.HasAudioA : inField.HasAudioB);
        Assign(inField, inType, inLine);
        // An origin has its socket at the middle of its lower edge and a target at its upper edge,
        // so the two face each other.
        PlaceSocket(new Vector2(0.5f, isOrigin ? 0 : 1));
        // With size 0 for the origin, a pair shows its mark at the target.
        Dress.MarkSize = isOrigin ? 0 : 50;
        BindTap(isOrigin ? inField.HasAudioA : inField.HasAudioB, isOrigin ? PlayAudio : PlayAudioTypeB);
    }

    public void Resize(Vector2 inSize)
    {
        Rect.Size = inSize;
        plate.Arrange(inSize);
        audioAnimations!.FitGlow(inSize);
    }
}
