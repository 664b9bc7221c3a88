using System.Numerics;
using Norvel.Ui;

namespace Norvel.Exercises.Pieces;

/// <summary>A card with a picture or number that pupils drag into slots. A tap plays its voice.</summary>
public abstract class CarriedCard : CarriedBlock
{
    const float Corner = 38, TriggerPart = 0.5f;

    /// <param name="inContent">Creates the content of the card's face, which stays clear of the thick lower edge.</param>
    protected static T Make<T>(Builder inParent, string inName, Func<T, Builder, (Component content, Text label)> inContent) where T : CarriedCard, new()
    {
        var piece = Make<T>(inParent, inName);
        piece.audioAnimations = piece.Inside().Glow(Corner);
        piece.audioBtn = piece.Inside().Button("Face", Look.Paper, Corner).Fill();
        piece.audioBtn.TakesFocus = false;
        piece.Object.Add(new StillTells { Press = piece.audioBtn.Click });
        var (content, label) = inContent(piece, piece.audioBtn.Inside());
        piece.Dress = piece.audioBtn.Get<Box>()!.AsPiece(label);
        piece.Dress.Content = content;
        piece.Dress.MarkOnCorner = true;
        return piece;
    }

    protected void Prepare(QuizFieldModel inField, bool inSpeaks = true)
    {
        base.Initialize(inField);
        Listen();
        BindTap(inSpeaks && inField.HasAudioA, PlayAudio);
        Dress.State = PieceState.ToUse;
    }

    public virtual void Resize(Vector2 inSize)
    {
        Rect.Size = inSize;
        TriggerSize = inSize * TriggerPart;
        audioAnimations!.FitGlow(inSize);
    }
}
