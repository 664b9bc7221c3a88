using System.Globalization;
using Norvel.App;
using Norvel.Ui;
using SkiaSharp;

namespace Norvel.Pages;

/// <summary>Shows a page in the program's own design. A short paragraph "Name: value" is shown as a small card. In a table, a percentage gets a bar, and a highlighted text a plate.</summary>
public sealed class PageView : Component
{
    const float BarRoom = 40, Gap = 24, Plate = 128, LeastRow = 66, MostRow = 84, Inside = 40;
    /// <summary>The size of the plate with a subject's picture, the width that it takes from the subject's name, and the space beside a highlighted text.</summary>
    const float SubjectPlate = 60, SubjectRoom = SubjectPlate + 20, MarkRoom = 16;
    /// <summary>The narrowest and widest column, the widest one with a highlighted text, the width of a column with bars, and the part of it for the number.</summary>
    const float NarrowestColumn = 112, WidestColumn = 300, WidestMark = 460, BarColumn = 190, Number = 76;
    /// <summary>A bar is never shorter than high, so it must be low to show small percentages.</summary>
    const float BarHeight = 8;
    const int PlatesInRow = 3, LongestName = 40, LongestValue = 24;
    static readonly TextStyle Head = new(28, 600) { Color = Look.InkSoft, Overflow = TextOverflow.Shrink }, Cell = new(30, 700) { Color = Look.Ink, Overflow = TextOverflow.Shrink };

    ScrollView view = null!;
    Page? page;
    Reading reading;
    float top, rowHeight;

    Builder Content => view.Content.Object.Inside();
    float Width => view.Content.Width;

    public static PageView Build(Builder inInside, string inName)
    {
        var view = inInside.Scroll(inName);
        view.VerticalBar!.AddKeys();
        return view.Object.Add(new PageView { view = view });
    }

    protected override void OnCreated() => Host.Display.OnResized += Arrange;
    protected override void OnDestroyed() => Host.Display.OnResized -= Arrange;

    void Arrange()
    {
        if (page != null) Show(page);
    }

    public void Show(Page inPage)
    {
        page = inPage;
        reading = new Reading(inPage.FromRight);
        var free = view.Rect.Height - Lay(inPage, 0, LeastRow);
        // Only a page that is too long needs room for the scroll bar. On a shorter one, the tables fill the page.
        if (free < 0) Lay(inPage, BarRoom, LeastRow);
        else if (inPage.Blocks.OfType<PageTable>().Sum(static table => table.Rows.Count) is > 0 and var rows) Lay(inPage, 0, MathF.Min(MostRow, LeastRow + free / rows));
        view.StayInside();
        view.VerticalPosition = 1;
    }

    /// <returns>The height of the page.</returns>
    float Lay(Page inPage, float inBarRoom, float inRow)
    {
        foreach (var old in view.Content.Object.Children.ToArray()) old.Destroy();
        view.Turn(reading, inBarRoom);
        (top, rowHeight) = (0, inRow);
        List<(string name, string value)> plates = [];
        foreach (var block in inPage.Blocks)
        {
            if (block is PageText { Level: 0 } text && text.Words.Split(": ", 2) is [{ Length: <= LongestName } name, { Length: > 0 and <= LongestValue } value])
            {
                plates.Add((name, value));
                continue;
            }
            AddPlates(plates);
            if (block is PageText words) Add(words);
            else if (block is PageTable table) Add(table);
        }
        AddPlates(plates);
        return view.Content.Height = MathF.Max(0, top - Gap);
    }

    void Add(PageText inText)
    {
        var (size, weight) = inText.Level switch { 0 => (34, 500), 1 => (56, 800), 2 => (44, 800), _ => (36, 800) };
        var text = Content.Text(inText.Level == 0 ? "Paragraph" : "Heading", inText.Words, size, weight, inText.Level == 0 ? Look.InkSoft : Look.Ink, reading.Of(TextAnchor.UpperLeft));
        text.Edge(Anchor.Top, size, inDistance: top);
        text.Edge(Anchor.Top, text.PreferredHeight, inDistance: top);
        top += text.Rect.Height + Gap;
    }

    void AddPlates(List<(string name, string value)> inPlates)
    {
        foreach (var row in inPlates.Chunk(PlatesInRow))
        {
            var width = (Width - Gap * (row.Length - 1)) / row.Length;
            for (var i = 0; i < row.Length; i++)
            {
                var plate = Content.Card("Plate", 28).Size(width, Plate).At(reading, Anchor.UpperLeft, i * (width + Gap), -top).Inside();
                plate.Text("Value", row[i].value, 44, 800, Look.Ink, reading.Start).Edge(Anchor.Top, 60, 36, 36, 16).Overflow = TextOverflow.Shrink;
                plate.Text("Name", row[i].name, 28, 600, Look.InkSoft, reading.Start).Edge(Anchor.Top, 40, 36, 36, 74).Overflow = TextOverflow.Shrink;
            }
            top += Plate + Gap;
        }
        inPlates.Clear();
    }

    void Add(PageTable inTable)
    {
        var card = Content.Card("Table", 28).Edge(Anchor.Top, inTable.Rows.Count * rowHeight + 32, inDistance: top).Inside();
        var subjects = inTable.Rows.Select(static row => row is [var title, ..] ? SubjectNamed(title.Words) : null).ToList();
        var widths = WidthsOf(inTable, subjects.Exists(static subject => subject != null));
        for (var row = 0; row < inTable.Rows.Count; row++)
        {
            var look = subjects[row] is { } subject ? Look.Subject(subject.id, NameOfPicture(subject)) : null;
            for (var (column, start) = (0, Inside); column < inTable.Rows[row].Count; start += widths[column++] + Gap)
            {
                var cell = card.Group("Cell").Size(widths[column], rowHeight).At(reading, Anchor.UpperLeft, start, -16 - row * rowHeight).Inside();
                var text = Fill(cell, inTable.Rows[row][column], inTable.HasHead && row == 0, look?.Face ?? Look.Lagoon);
                if (column > 0 || look == null) continue;
                text.Fill(reading, SubjectRoom, 0, 0, 0);
                var plate = cell.Box("Subject", look.Pale, 16).Size(SubjectPlate, SubjectPlate).At(reading, Anchor.Left).Untouchable();
                plate.Inside().Image("Picture", PictureOf(subjects[row]!, look)).Size(44, 44).Untouchable();
            }
        }
        top += inTable.Rows.Count * rowHeight + 32 + Gap;
    }

    /// <summary>Returns the widths of the columns. They share the table in the proportion that their longest texts need.</summary>
    float[] WidthsOf(PageTable inTable, bool inHasSubjects)
    {
        var widths = new float[inTable.Rows.Max(static row => row.Count)];
        foreach (var row in inTable.Rows)
            for (var column = 0; column < row.Count; column++)
            {
                var isHead = inTable.HasHead && row == inTable.Rows[0];
                var width = PercentIn(row[column]) != null ? BarColumn : WidthOf(row[column], isHead ? Head : Cell) + (inHasSubjects && column == 0 && !isHead ? SubjectRoom : 0);
                widths[column] = MathF.Max(widths[column], Math.Clamp(width, NarrowestColumn, row[column].IsMarked ? WidestMark : WidestColumn));
            }
        var room = Width - 2 * Inside - Gap * (widths.Length - 1);
        // When there is too little room, only the wider columns shrink, so that all numbers have the same size.
        var least = widths.Sum() > room ? MathF.Min(NarrowestColumn, room / widths.Length) : 0;
        var share = (room - least * widths.Length) / widths.Sum(width => width - least);
        return [.. widths.Select(width => least + (width - least) * share)];
    }

    static float WidthOf(PageCell inCell, TextStyle inStyle) => TextLayout.Measure(inCell.Words, inStyle, TextMode.Plain).width + (inCell.IsMarked ? 2 * MarkRoom : 0);

    static float? PercentIn(PageCell inCell) =>
        inCell.Words.EndsWith('%') && float.TryParse(inCell.Words.TrimEnd('%', ' '), NumberStyles.Float, CultureInfo.InvariantCulture, out var percent) ? percent : null;

    /// <summary>Returns the subject of the pupil's year with this name. The page itself contains only texts.</summary>
    static SubjectModel? SubjectNamed(string inTitle) => Application.GetPlayerModel()?.selectedLevel?.Subjects.Find(subject => subject.title == inTitle);

    static string? NameOfPicture(SubjectModel inSubject) => Application.GetPlayerModel()!.levelIconsHolder.Icons.Find(icon => icon.id == inSubject.iconId)?.name;

    Picture? PictureOf(SubjectModel inSubject, SubjectLook inLook) => inSubject.iconId > 0 ? Application.GetLevelIcon(inSubject.iconId) : Host.Pictures.Get(inLook.Picture);

    Text Fill(Builder inPlace, PageCell inCell, bool inIsHead, SKColor inColour)
    {
        var (style, room) = ((inIsHead ? Head : Cell) with { Anchor = reading.Start }, inPlace.Object!.Rect.Width);
        if (inCell.IsMarked)
        {
            var plate = inPlace.Box("Mark", Look.LagoonPale, 16).Size(MathF.Min(room, WidthOf(inCell, style)), SubjectPlate).At(reading, Anchor.Left).Untouchable();
            return plate.Inside().Text("Text", inCell.Words, style).Fill(MarkRoom, 0, MarkRoom, 0);
        }
        var text = inPlace.Text("Text", inCell.Words, style).Fill();
        if (PercentIn(inCell) is not { } percent) return text;
        text.Anchor = reading.End;
        text.Edge(reading.Of(Anchor.Right), Number);
        var bar = inPlace.Progress("Bar", inColour).Size(room - Number - 16, BarHeight).At(reading, Anchor.Left);
        bar.FromRight = reading.FromRight;
        bar.Value = percent / 100;
        return text;
    }
}
