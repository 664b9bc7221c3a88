using System.Globalization;
using System.Numerics;
using Norvel.Exercises;
using Norvel.Presentation;
using Norvel.Ui;

namespace Norvel.Templates;

partial class MatchCardsTemplate
{
    const int MostInOneRow = 4, MostRows = 4;
    const float WidestCard = 323, BetweenRows = 32, NarrowestGap = 24, WidestGap = 64;

    int columns;
    Box clock = null!;
    Image glyph = null!;

    public CustomGridLayout cardsHolder = null!;
    public Text timerTxt = null!;

    public static MatchCardsTemplate Build(Builder inParent)
    {
        var template = inParent.Template<MatchCardsTemplate>();
        template.cardsHolder = template.Area.Inside().Add<CustomGridLayout>("Cards").Fill();
        // The clock stands beside the question, outside the area for the cards.
        template.clock = template.Inside().Box("Seconds", Look.SunPale, 43).Size(183, 86).Untouchable().Hidden();
        template.glyph = template.clock.Inside().Image("Glyph", inParent.Host.Pictures.Glyph("clock", Look.Ink)).Size(50, 50).Untouchable();
        template.timerTxt = template.clock.Inside().Text("Time", "", 46, 800, Look.Ink);
        return template;
    }

    void ShowTime(float? inSeconds)
    {
        clock.Object.Active = inSeconds != null;
        var reading = Reading.Chapter;
        clock.At(reading, Anchor.UpperRight, -48, -37);
        glyph.At(reading, Anchor.Left, 28);
        timerTxt.Fill(reading, 84, 0, 28, 0);
        timerTxt.Value = inSeconds?.ToString("00", CultureInfo.InvariantCulture) ?? "";
    }

    /// <summary>Arranges a few cards in one row, and more cards in as many rows as give the largest texts.</summary>
    void Arrange()
    {
        if (SecondsToSee > 0) Object.GetUpwards<QuestionCard>()?.LeaveRoom(clock.Rect.Width + 24);
        var rows = cards.Count <= MostInOneRow ? 1 : Enumerable.Range(2, MostRows - 1).Where(KeepsPairs).MaxBy(Resize);
        Resize(rows);
        columns = ColumnsIn(rows);
        cardsHolder.layout = Direction;
        cardsHolder.Rect.ShuffleSiblingIndexes();
        cardsHolder.Fit(Area.Rect.Size, columns, inApart: new(WidestGap, BetweenRows));
    }

    int ColumnsIn(int inRows) => (cards.Count + inRows - 1) / inRows;
    // Whether the right answer can show partners side by side or, with two rows, below each other.
    bool KeepsPairs(int inRows) => inRows == 2 || ColumnsIn(inRows) % 2 == 0;

    /// <returns>The size of the smallest text.</returns>
    float Resize(int inRows)
    {
        var (room, across, down) = (Area.Rect.Size, ColumnsIn(inRows), Math.Max(2, inRows));
        var gap = inRows > 2 ? BetweenRows / 2 : BetweenRows;
        var size = new Vector2(MathF.Min(WidestCard, (room.X - (across - 1) * NarrowestGap) / across), (room.Y - (down - 1) * gap) / down);
        foreach (var card in cards) card.Resize(size);
        return cards.Min(static card => card.TextSize);
    }
}
