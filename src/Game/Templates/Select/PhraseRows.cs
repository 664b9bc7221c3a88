/*
 * Fits phrases into a grid twice: the first pass gives the heights from which the free space is
 * calculated, and the second places the phrases after they have grown.
 */
using System.Numerics;
using Norvel.Exercises;
using Norvel.Exercises.Pieces;
using Norvel.Ui;

namespace Norvel.Templates;

/// <summary>Arranges phrases in rows and gives the remaining height to the rows with long ones.</summary>
static class PhraseRows
{
    const float Between = 24;

    public static void FitPhrases(this CustomGridLayout inPieces, List<SelectablePhraseBlock> inPhrases, Vector2 inRoom, int inColumns, float inWidest)
    {
        inPieces.Fit(inRoom, inColumns, inWidest);
        var rows = inPhrases.Chunk(inColumns).ToList();
        // Each row brings a gap, but the last needs none, so one is added back. Three rows of 100
        // in 400 leave 400 - 372 + 24 = 52, or 26 for each of two long rows.
        var free = inRoom.Y - rows.Sum(static row => row.Max(static phrase => phrase.Rect.Height) + Between) + Between;
        var longRows = rows.Count(static row => row.Any(static phrase => phrase.IsTextSmall));
        if (free <= 0 || longRows == 0) return;
        foreach (var phrase in inPhrases) phrase.GrowWithText(free / longRows);
        inPieces.Fit(inRoom, inColumns, inWidest);
    }
}
