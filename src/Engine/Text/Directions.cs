/*
 * Works out bidirectional levels for one paragraph in three steps. The constructor gives each
 * character a class, Of then hides the pieces behind single neutral characters, and Resolve turns
 * classes into levels, calling itself for each isolate. All steps share the kinds array and
 * overwrite it as they go, so numbers, brackets and neutrals must be resolved in that order.
 * Resolve hands them a list of places in the text, in which characters that don't count are
 * absent, so that neighbours in the list are neighbours for the rules.
 */
using System.Globalization;

namespace Norvel.Engine;

/// <summary>
/// Finds the direction of each character with Unicode's bidirectional algorithm (Annex 9). The comments name its rules.
/// The embeddings and overrides U+202A to U+202E are ignored.
/// </summary>
sealed class Directions
{
    /// <summary>Unicode's classes of characters. Blanks and the marks of isolates count as neutral.</summary>
    enum Kind : byte { LeftOut, Left, Right, Arabic, Number, ArabicNumber, Sign, Unit, Separator, Mark, Bracket, Neutral }

    /// <summary>
    /// Begins an isolate whose direction comes from its own first letter, as ReadsFromRight finds
    /// it.
    /// </summary>
    const char ApartByContent = '\u2068';
    // Unicode's limits for isolates within isolates and for brackets within brackets.
    const int DeepestLevel = 125, MostBrackets = 63;

    readonly string text;
    /// <summary>
    /// Starts with the classes from KindOf and is narrowed by each rule. After ResolveNeutrals, the
    /// places of a list hold only Left, Right, Number or ArabicNumber, which the last step of
    /// Resolve relies on.
    /// </summary>
    readonly Kind[] kinds;
    readonly byte[] levels;

    Directions(string inText)
    {
        text = inText;
        kinds = new Kind[inText.Length];
        levels = new byte[inText.Length];
        // The second half of a surrogate pair keeps the default LeftOut, so the rules see the pair
        // as one character. Of later gives it the level of the first half.
        for (var i = 0; i < inText.Length; i++)
            if (i == 0 || !char.IsSurrogatePair(inText[i - 1], inText[i])) kinds[i] = KindOf(inText, i);
    }

    /// <summary>
    /// Returns how deeply the directions are nested at each character. Characters with an even level run from left to right, those with an odd
    /// level from right to left.
    /// </summary>
    /// <param name="inPieces">Parts that the text around them treats as one neutral character. They run from left to right.</param>
    public static byte[] Of(string inParagraph, bool inFromRight, IReadOnlyCollection<SetApart.Piece> inPieces)
    {
        var found = new Directions(inParagraph);
        foreach (var piece in inPieces)
        {
            // Only the first character of a piece takes part in the rules. The others are left
            // out, so letters and digits inside can't influence the text around them.
            Array.Fill(found.kinds, Kind.LeftOut, piece.Start, piece.End - piece.Start);
            found.kinds[piece.Start] = Kind.Neutral;
        }
        // Most texts run from left to right in all their parts.
        if (!inFromRight && !found.kinds.AsSpan().ContainsAny(Kind.Right, Kind.Arabic, Kind.ArabicNumber) && !inParagraph.AsSpan().ContainsAny(ArabicText.ApartFromRight, ApartByContent))
            return found.levels;

        var own = (byte)(inFromRight ? 1 : 0);
        found.Resolve(0, inParagraph.Length, own);

        var levels = found.levels;
        // Characters left out have no level of their own yet and take that of the character
        // before. Going forward carries it through several in a row, and at the very beginning the
        // paragraph's level is used.
        for (var i = 0; i < levels.Length; i++)
            if (found.kinds[i] == Kind.LeftOut) levels[i] = i == 0 ? own : levels[i - 1];
        // Rounds up to an even level, so that the piece runs from the left: 1 becomes 2, while 0
        // and 2 stay. Pieces with IsSign keep the level that their neutral character got.
        foreach (var piece in inPieces)
            if (!piece.IsSign) Array.Fill(levels, (byte)((levels[piece.Start] + 1) & ~1), piece.Start, piece.End - piece.Start);
        return levels;
    }

    /// <summary>Resolves the characters of one isolate or of the whole paragraph. Each isolate inside is resolved by itself.</summary>
    void Resolve(int inStart, int inEnd, byte inLevel)
    {
        // Holds the places of this level only. The two marks around an inner isolate are in it,
        // its content isn't, so text before and after the isolate meets across the marks.
        var places = new List<int>(inEnd - inStart);
        for (var i = inStart; i < inEnd; i++)
        {
            if (kinds[i] == Kind.LeftOut) continue;
            places.Add(i);
            // At level 124 or above, an opening mark stays a plain neutral character and what
            // follows is resolved along with the text around it. This bounds the recursion and
            // keeps levels within a byte.
            if (!BeginsApart(text[i]) || inLevel > DeepestLevel - 2) continue;
            var end = EndOfApart(i + 1, inEnd);
            var fromRight = text[i] == ArabicText.ApartFromRight || text[i] == ApartByContent && ReadsFromRight(i + 1, end);
            // Takes the next higher odd level for text from the right and the next higher even one
            // for text from the left: from level 1 these are 3 and 2, from level 0 they are 1 and
            // 2.
            Resolve(i + 1, end, (byte)(fromRight ? (inLevel + 1) | 1 : (inLevel + 2) & ~1));
            // The loop goes on at the closing mark, which thus belongs to the outer text like the
            // opening one. Without a closing mark, the isolate reaches to inEnd and the loop ends.
            i = end - 1;
        }
        var own = inLevel % 2 == 1 ? Kind.Right : Kind.Left;
        ResolveNumbers(places, own);
        ResolveBrackets(places, own);
        ResolveNeutrals(places, own);
        // I1 and I2
        foreach (var i in places)
            levels[i] = (byte)(inLevel + (kinds[i] == own ? 0 : own == Kind.Right || kinds[i] == Kind.Right ? 1 : 2));
    }

    static bool BeginsApart(char inLetter) => inLetter is ArabicText.ApartFromLeft or ArabicText.ApartFromRight or ApartByContent;

    /// <summary>
    /// Returns the place of the mark that closes an isolate, or inEnd if there is none. The search
    /// starts behind the opening mark, so one isolate is already open, and inner ones are counted
    /// to skip their closing marks.
    /// </summary>
    int EndOfApart(int inStart, int inEnd)
    {
        for (int i = inStart, open = 1; i < inEnd; i++)
        {
            if (BeginsApart(text[i])) open++;
            else if (text[i] == ArabicText.EndApart && --open == 0) return i;
        }
        return inEnd;
    }

    // P2 and P3: the first letter decides, except those of inner isolates.
    bool ReadsFromRight(int inStart, int inEnd)
    {
        for (var i = inStart; i < inEnd; i++)
        {
            if (kinds[i] is Kind.Left or Kind.Right or Kind.Arabic) return kinds[i] != Kind.Left;
            // Jumps to the closing mark of the inner isolate, and the loop then steps past it. If
            // no letter is found, the isolate reads from the left.
            if (BeginsApart(text[i])) i = EndOfApart(i + 1, inEnd);
        }
        return false;
    }

    void ResolveNumbers(List<int> inPlaces, Kind inOwn)
    {
        // W1 to W3
        var (previous, letter) = (inOwn, inOwn);
        foreach (var i in inPlaces)
        {
            // A mark takes the class of the character before it, or the direction of the
            // surrounding text at the beginning. This comes first, so that a mark on an Arabic
            // letter or number goes through the same changes below.
            if (kinds[i] == Kind.Mark) kinds[i] = previous;
            previous = kinds[i];
            if (previous is Kind.Left or Kind.Right or Kind.Arabic) letter = previous;
            // Later rules treat these numbers differently: a plus sign or percent sign no longer
            // joins them, and W7 can't turn them into Left.
            if (previous == Kind.Number && letter == Kind.Arabic) kinds[i] = Kind.ArabicNumber;
            if (previous == Kind.Arabic) kinds[i] = Kind.Right;
        }
        // W4
        for (var n = 1; n + 1 < inPlaces.Count; n++)
        {
            // Reads the classes afresh at each step, so "1.2.3" becomes one number. In "1,,2"
            // neither comma has numbers on both sides, and both turn neutral below.
            var (before, kind, after) = (kinds[inPlaces[n - 1]], kinds[inPlaces[n]], kinds[inPlaces[n + 1]]);
            if (before == after && (before == Kind.Number && kind is Kind.Sign or Kind.Separator || before == Kind.ArabicNumber && kind == Kind.Separator))
                kinds[inPlaces[n]] = before;
        }
        // W5 and W6
        for (var n = 0; n < inPlaces.Count; n++)
        {
            // Takes a whole run of units at once, since one number at either end is enough: in
            // "$5%" both signs join the number. Afterwards n stands on the character behind the
            // run, which the loop then passes.
            var from = n;
            while (n < inPlaces.Count && kinds[inPlaces[n]] == Kind.Unit) n++;
            var isInNumber = from > 0 && kinds[inPlaces[from - 1]] == Kind.Number || n < inPlaces.Count && kinds[inPlaces[n]] == Kind.Number;
            for (var i = from; i < n; i++) kinds[inPlaces[i]] = isInNumber ? Kind.Number : Kind.Neutral;
            if (n < inPlaces.Count && kinds[inPlaces[n]] is Kind.Sign or Kind.Separator) kinds[inPlaces[n]] = Kind.Neutral;
        }
        // W7
        letter = inOwn;
        // A number after a Latin letter becomes part of its text, so "A 12" stays together within
        // Arabic. The surrounding direction counts as the first letter.
        foreach (var i in inPlaces)
        {
            if (kinds[i] is Kind.Left or Kind.Right) letter = kinds[i];
            else if (kinds[i] == Kind.Number && letter == Kind.Left) kinds[i] = Kind.Left;
        }
    }

    // N0: both brackets of a pair get the same direction.
    void ResolveBrackets(List<int> inPlaces, Kind inOwn)
    {
        // Works as a stack of the closing brackets still awaited. Its places, like those in pairs,
        // are positions in inPlaces and not in the text.
        var open = new List<(char closing, int place)>();
        var pairs = new List<(int opening, int closing)>();
        for (var n = 0; n < inPlaces.Count; n++)
        {
            if (kinds[inPlaces[n]] != Kind.Bracket) continue;
            var letter = text[inPlaces[n]];
            if (ClosingOf(letter) is { } closing)
            {
                // Pairs found so far are kept, and the remaining brackets are treated as neutral
                // characters.
                if (open.Count == MostBrackets) break;
                open.Add((closing, n));
            }
            else if (open.FindLastIndex(other => other.closing == letter) is >= 0 and var partner)
            {
                // Brackets opened inside this pair but never closed are dropped with it: in "([)"
                // the square bracket finds no partner.
                pairs.Add((open[partner].place, n));
                open.RemoveRange(partner, open.Count - partner);
            }
        }
        // Pairs were found in the order of their closing brackets. Outer ones must be resolved
        // first, because their new direction can be the context for inner ones.
        pairs.Sort();
        foreach (var (opening, closing) in pairs)
        {
            var inside = Kind.Neutral;
            for (var n = opening + 1; n < closing && inside != inOwn; n++)
                if (SideOf(inPlaces[n]) is not Kind.Neutral and var side) inside = side;
            // Without letters or numbers inside, the brackets are left to ResolveNeutrals.
            if (inside == Kind.Neutral) continue;
            if (inside != inOwn)
            {
                // Only the opposite direction occurs inside, so the text before decides. In an
                // Arabic text, "a (b)" gets brackets from the left, but after an Arabic word the
                // same "(b)" gets them from the right.
                var before = opening - 1;
                while (before >= 0 && SideOf(inPlaces[before]) == Kind.Neutral) before--;
                if (before < 0 || SideOf(inPlaces[before]) == inOwn) inside = inOwn;
            }
            foreach (var bracket in (ReadOnlySpan<int>)[opening, closing])
            {
                kinds[inPlaces[bracket]] = inside;
                // W1 has made the marks on a bracket brackets, too.
                for (var n = bracket + 1; n < inPlaces.Count && kinds[inPlaces[n]] == Kind.Bracket && KindOf(text, inPlaces[n]) == Kind.Mark; n++) kinds[inPlaces[n]] = inside;
            }
        }
    }

    // N1 and N2: neutral characters between two parts of the same direction belong to them, all others to the text around them.
    void ResolveNeutrals(List<int> inPlaces, Kind inOwn)
    {
        var before = inOwn;
        for (var n = 0; n < inPlaces.Count; n++)
        {
            var from = n;
            while (n < inPlaces.Count && SideOf(inPlaces[n]) == Kind.Neutral) n++;
            // Both ends of the list count as text in the surrounding direction. In an Arabic text,
            // the blank in "a b" thus runs from the left, but one after the last "b" from the
            // right.
            var after = n < inPlaces.Count ? SideOf(inPlaces[n]) : inOwn;
            for (var i = from; i < n; i++) kinds[inPlaces[i]] = before == after ? before : inOwn;
            before = after;
        }
    }

    // For neutral characters, numbers count as text from the right.
    Kind SideOf(int inPlace) => kinds[inPlace] switch
    {
        Kind.Left => Kind.Left,
        Kind.Bracket or Kind.Neutral => Kind.Neutral,
        _ => Kind.Right,
    };

    /// <summary>
    /// Relies on the closing bracket following its opening one in Unicode, with one character
    /// between them for square and curly brackets. Returns null for anything that opens no bracket.
    /// </summary>
    static char? ClosingOf(char inLetter) =>
        char.GetUnicodeCategory(inLetter) != UnicodeCategory.OpenPunctuation ? null : (char)(inLetter + (inLetter is '[' or '{' ? 2 : 1));

    static Kind KindOf(string inText, int inPlace)
    {
        var letter = char.IsSurrogatePair(inText, inPlace) ? char.ConvertToUtf32(inText, inPlace) : inText[inPlace];
        switch (letter)
        {
            // The digits U+06F0 to U+06F9 belong here, unlike U+0660 to U+0669 below. These cases
            // come before the categories, which would put such characters elsewhere.
            case >= '0' and <= '9' or '²' or '³' or '¹' or >= 0x06F0 and <= 0x06F9 or 0x2070 or >= 0x2074 and <= 0x2079 or >= 0x2080 and <= 0x2089:
                return Kind.Number;
            case >= 0x0660 and <= 0x0669 or 0x066B or 0x066C or 0x06DD or >= 0x0600 and <= 0x0605: return Kind.ArabicNumber;
            case '+' or '-' or '−' or 0x207A or 0x207B or 0x208A or 0x208B: return Kind.Sign;
            case ',' or '.' or '/' or ':' or 0x00A0 or '،' or 0x202F or 0x2044: return Kind.Separator;
            case '#' or '%' or '°' or '±' or '٪' or 0x0609 or 0x060A or >= 0x2030 and <= 0x2034 or 0x212E or 0x2213: return Kind.Unit;
            case ArabicText.FromLeft: return Kind.Left;
            case ArabicText.FromRight: return Kind.Right;
            case 0x061C: return Kind.Arabic;
            case 0x0606 or 0x0607 or 0x060E or 0x060F or 0x06DE or 0x06E9 or >= 0xFD3E and <= 0xFD4F: return Kind.Neutral;
        }
        // The order of the cases matters: vowel marks lie within the Arabic range and must be
        // recognized as marks first. U+060B is a currency sign but is let through to count as
        // Arabic.
        var category = CharUnicodeInfo.GetUnicodeCategory(inText, inPlace);
        return category switch
        {
            UnicodeCategory.NonSpacingMark or UnicodeCategory.EnclosingMark => Kind.Mark,
            UnicodeCategory.CurrencySymbol when letter is not 0x060B => Kind.Unit,
            UnicodeCategory.Format => letter is >= 0x2066 and <= 0x2069 ? Kind.Neutral : Kind.LeftOut,
            UnicodeCategory.Control => letter is '\t' or 0x0B or '\f' or >= 0x1C and <= 0x1F or 0x85 ? Kind.Neutral : Kind.LeftOut,
            _ when letter is >= 0x0600 and <= 0x07BF or >= 0x0860 and <= 0x08FF or >= 0xFB50 and <= 0xFDFF or >= 0xFE70 and <= 0xFEFC or >= 0x1EE00 and <= 0x1EEFF => Kind.Arabic,
            _ when letter is >= 0x0590 and <= 0x085F or >= 0xFB1D and <= 0xFB4F or >= 0x10800 and <= 0x10FFF or >= 0x1E800 and <= 0x1EFFF => Kind.Right,
            UnicodeCategory.OpenPunctuation or UnicodeCategory.ClosePunctuation => Kind.Bracket,
            UnicodeCategory.UppercaseLetter or UnicodeCategory.LowercaseLetter or UnicodeCategory.TitlecaseLetter or UnicodeCategory.ModifierLetter
                or UnicodeCategory.OtherLetter or UnicodeCategory.LetterNumber or UnicodeCategory.SpacingCombiningMark or UnicodeCategory.DecimalDigitNumber => Kind.Left,
            _ => Kind.Neutral,
        };
    }
}
