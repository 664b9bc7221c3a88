using System.Numerics;
using Norvel.Exercises;
using Norvel.Exercises.Pieces;
using Norvel.Ui;

namespace Norvel.Templates;

/// <summary>Phrases to join, in two columns: lines begin where reading begins.</summary>
public abstract class PhraseColumns : ConnectTemplate<ConnectPhraseBlock>
{
    /// <summary>Stored heights include so much air above and below the pieces.</summary>
    const float Air = 16;
    const float Least = 54, NarrowestGap = 12, Narrow = 558, Wide = 609, UsualFont = 45, SmallestFont = 28, LargestFont = 70;

    static readonly Vector2 apart = new(0, 42);

    protected override Axis LineAxis => Axis.Vertical;
    protected override bool ClicksAlways => true;

    protected (ConnectPhraseBlock origin, ConnectPhraseBlock target) AddPair(QuizFieldModel inField, bool inIsFont = false, bool inSpeaks = false)
    {
        var (origin, target, line) = AddPair(BlockName.ConnectPhrase);
        origin.BindData(inField, ConnectType.Origin, line, Question.IsMath, inIsFont, inSpeaks);
        target.BindData(inField, ConnectType.Target, null, Question.IsMath, inIsFont, inSpeaks);
        AddVoice(origin.AudioId, origin.audioAnimations);
        AddVoice(target.AudioId, target.audioAnimations);
        return (origin, target);
    }

    /// <summary>Pieces become lower before their texts become smaller.</summary>
    protected void Place(float inHeight, float inUp = 0)
    {
        var (reading, room) = (Reading.Chapter, Area.Rect.Size);
        var most = (room.Y + NarrowestGap) / origins.Count - NarrowestGap;
        foreach (var piece in Pieces) piece.SetHeight(Math.Clamp(inHeight - Air, Least, MathF.Max(Least, most)));
        var width = Math.Clamp(Pieces.Max(static piece => piece.WantedWidth), Narrow, Wide);
        Column(originsHolder, Anchor.Left);
        Column(targetsHolder, Anchor.Right);

        void Column(CustomGridLayout inColumn, Anchor inSide)
        {
            inColumn.Size(width, room.Y).At(reading, inSide);
            inColumn.padding.Y = inUp;
            inColumn.Fit(new Vector2(width, room.Y), inWidest: width, inApart: apart);
        }
    }

    protected static void SetFont(IEnumerable<ConnectPhraseBlock> inPieces, float inSize)
    {
        foreach (var piece in inPieces) piece.mlText.SetFontSize(inSize > 0 ? Math.Clamp(inSize, SmallestFont, LargestFont) : UsualFont);
    }
}
