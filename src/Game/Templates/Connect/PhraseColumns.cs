using System.Numerics;
using Norvel.Exercises;
using Norvel.Exercises.Pieces;
using Norvel.Ui;

namespace Norvel.Templates;

/// <summary>
/// Phrases that pupils join, in two columns. Lines begin in the column where reading begins. Many short phrases stand in two rows instead if their
/// texts would become too small in columns, for example because of high vowel marks.
/// </summary>
public abstract class PhraseColumns : ConnectTemplate<ConnectPhraseBlock>
{
    /// <summary>Stored heights include this margin above and below the pieces.</summary>
    const float Air = 16;
    const float Least = 54, NarrowestGap = 12, Narrow = 558, Wide = 609, UsualFont = 45, SmallestFont = 28, LargestFont = 70;
    const float SmallPart = 0.75f, WholeWordPart = 0.8f, Closest = 24, LeastBetween = 100, MostBetween = 150;

    static readonly Vector2 apart = new(0, 42);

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

    /// <summary>The largest height of a piece at which all pieces fit into a column.</summary>
    float Most => (Area.Rect.Height + NarrowestGap) / origins.Count - NarrowestGap;

    /// <summary>The smallest ratio between the drawn and the intended text size of a piece.</summary>
    float TextPart => originsHolder.Rect.Scale.X * Pieces.Min(static piece => piece.mlText.Renderer is var text ? text.Layout.Size / text.Size : 1);

    protected void Place(float inHeight, float inUp = 0)
    {
        PlaceColumns(inHeight, inUp);
        // If the author wants pieces with little height, they stay in columns.
        if (inHeight - Air < Most) return;
        var width = (Area.Rect.Width + Closest) / origins.Count - Closest;
        if (TextPart < SmallPart && width >= WholeWordPart * Pieces.Max(static piece => piece.WidthInRow)) PlaceRows(width);
    }

    void PlaceRows(float inWidth)
    {
        var room = Area.Rect.Size;
        var height = (room.Y - (Pieces.Any(static piece => piece.AudioId > 0) ? LeastBetween : MostBetween)) / 2;
        foreach (var piece in Pieces)
        {
            piece.Stand(true);
            piece.SetHeight(height);
        }
        Row(originsHolder, Anchor.Top);
        Row(targetsHolder, Anchor.Bottom);

        void Row(CustomGridLayout inRow, Anchor inSide)
        {
            inRow.Size(room.X, height).At(inSide);
            inRow.padding.Y = 0;
            inRow.Fit(new Vector2(room.X, height), origins.Count, inWidth);
        }
    }

    /// <summary>Arranges the pieces in columns. If there are many, the pieces lose height before their texts shrink.</summary>
    void PlaceColumns(float inHeight, float inUp)
    {
        var (reading, room) = (Reading.Chapter, Area.Rect.Size);
        foreach (var piece in Pieces)
        {
            piece.Stand(false);
            piece.SetHeight(Math.Clamp(inHeight - Air, Least, MathF.Max(Least, Most)));
        }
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
