using System.Globalization;
using Norvel.Ui;

namespace Norvel.Play.List;

/// <summary>One row of a result: a picture, a title and a value.</summary>
public sealed class ResultsFields : Component
{
    const float TextStart = 72, Gap = 12;

    Text title = null!, number = null!;

    public string Value
    {
        get => number.Value;
        set
        {
            number.Value = value;
            title.Width(Rect.Width - TextStart - Gap - number.PreferredWidth);
        }
    }

    /// <param name="inPicture">The name of the picture; null for a green tick.</param>
    public static ResultsFields Build(Builder inInside, string? inPicture, string inTextId)
    {
        var row = inInside.Group(inTextId);
        var (inside, pictures, reading) = (row.Inside(), inInside.Host.Pictures, Reading.Chapter);
        var icon = inside.Image("Picture", inPicture == null ? null : pictures.Get(inPicture)).Size(54, 54).At(reading, Anchor.Left).Untouchable();
        if (inPicture == null)
        {
            icon.Ground = Look.Leaf;
            icon.Corner = 27;
            inside.Image("Tick", pictures.Glyph("check", Look.Paper)).Size(38, 38).At(reading, Anchor.Left, 8).Untouchable();
        }
        var title = inside.Text("Title", PlayLanguage.Text(inTextId), 32, 600, Look.InkSoft, reading.Start).Size(220, 60).At(reading, Anchor.Left, TextStart);
        title.Overflow = TextOverflow.Shrink;
        return row.Object.Add(new ResultsFields { title = title, number = inside.Text("Value", "", 38, 800, Look.Ink, reading.End).Size(220, 60).At(reading, Anchor.Right) });
    }

    /// <summary>Formats a time as hours, minutes and seconds, which is how exams show it.</summary>
    public static string Clock(TimeSpan inTime) => string.Create(CultureInfo.InvariantCulture, $"{(int)inTime.TotalHours:00}:{inTime.Minutes:00}:{inTime.Seconds:00}");
}
