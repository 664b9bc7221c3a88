using System.Globalization;
using System.Numerics;
using Norvel.Exercises;
using Norvel.Presentation;
using Norvel.Ui;

namespace Norvel.Templates;

partial class MatchCardsTemplate
{
    const int MostInOneRow = 4;
    const float WidestCard = 323, BetweenRows = 32, NarrowestGap = 24, WidestGap = 64;

    Box clock = null!;
    Image glyph = null!;

    public CustomGridLayout cardsHolder = null!;
    public Text timerTxt = null!;

    public static MatchCardsTemplate Build(Builder inParent)
    {
        var template = inParent.Template<MatchCardsTemplate>();
        template.cardsHolder = template.Area.Inside().Add<CustomGridLayout>("Cards").Fill();
        // Beside the question: it is about the cards, not one of them.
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

    /// <summary>In two rows, unless there are only a few.</summary>
    void Arrange()
    {
        if (SecondsToSee > 0) Object.GetUpwards<QuestionCard>()?.LeaveRoom(clock.Rect.Width + 24);
        var columns = cards.Count > MostInOneRow ? (cards.Count + 1) / 2 : cards.Count;
        var room = Area.Rect.Size;
        var size = new Vector2(MathF.Min(WidestCard, (room.X - (columns - 1) * NarrowestGap) / columns), (room.Y - BetweenRows) / 2);
        foreach (var card in cards) card.Resize(size);
        cardsHolder.layout = Direction;
        cardsHolder.Rect.ShuffleSiblingIndexes();
        cardsHolder.Fit(room, columns, inApart: new(WidestGap, BetweenRows));
    }
}
