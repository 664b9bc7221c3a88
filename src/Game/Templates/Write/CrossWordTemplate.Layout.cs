using System.Numerics;
using System.Text.RegularExpressions;
using Norvel.Exercises;
using Norvel.Ui;
using SkiaSharp;

namespace Norvel.Templates;

// The board stands where reading begins, the clues beside it.
partial class CrossWordTemplate
{
    const float LargestCell = 117, GapPart = 0.095f, Edge = 14, SideEdge = 56, Beside = 64, UsualBoard = 640, WidestBoard = 1000, CellToRead = 50, BetweenClues = 28;

    Box ground = null!;
    ScrollView clues = null!;

    public static CrossWordTemplate Build(Builder inParent)
    {
        var template = inParent.Template<CrossWordTemplate>();
        var area = template.Area.Inside();
        template.ground = area.Box("Board", default, 28).Untouchable();
        template.gridLayout = template.ground.Inside().Add<CustomGridLayout>("Cells");
        template.clues = area.Scroll("Clues");
        template.horizontalWords = Clues(template.clues, "Across");
        template.verticalWords = Clues(template.clues, "Down");
        return template;
    }

    static Text Clues(ScrollView inView, string inName)
    {
        var text = inView.Content.Object.Inside().Text(inName, "", 36, 500, Look.Ink);
        text.Mode = TextMode.Rich;
        text.LineSpacing = 1.2f;
        return text;
    }

    void ShowClues(string inAcross, string inDown)
    {
        horizontalWords.Value = Listed("PlayAcross", inAcross);
        verticalWords.Value = Listed("PlayDown", inDown);
    }

    /// <summary>Every number with a point begins a line.</summary>
    static string Listed(string inHeadingId, string inClues)
    {
        if (string.IsNullOrWhiteSpace(inClues)) return "";
        var lines = ClueNumber().Replace(inClues.Trim(), "\n<b>$1</b>  ").Trim('\n');
        return $"<color={PlayLanguage.Subject.Lip.ToString().Replace("#ff", "#")}><b>{PlayLanguage.Text(inHeadingId)}</b></color>\n{lines}";
    }

    public override void GenerateCompleted()
    {
        var (reading, subject, room) = (Reading.Chapter, PlayLanguage.Subject, Area.Rect.Size);
        ground.Color = Look.Mix(subject.Pale, SKColors.White, 0.5f);
        // With the gaps a row of n cells is n + (n - 1) * part cells long.
        float Long(int inCells) => inCells + (inCells - 1) * GapPart;
        var widest = Math.Clamp(Long(columns) * CellToRead, UsualBoard, WidestBoard);
        var side = MathF.Min(LargestCell, MathF.Min(widest / Long(columns), (room.Y - 2 * Edge) / Long(rows)));
        foreach (var cell in cells.Values) cell.Resize(side);
        foreach (var block in blocked) block.Resize(side, subject.Pale);
        var board = new Vector2(Long(columns), Long(rows)) * side;
        ground.Edge(reading.Of(Anchor.Left), board.X + 2 * SideEdge);
        gridLayout.Size(board.X + 1, board.Y);
        gridLayout.layout = reading.Layout;
        gridLayout.alignment = reading.Of(Alignment.UpperLeft);
        gridLayout.spacing = new Vector2(side * GapPart);
        gridLayout.UpdateLayout();
        ArrangeClues(reading, board.X + 2 * SideEdge + Beside);
    }

    void ArrangeClues(Reading inReading, float inStart)
    {
        clues.Fill(inReading, inStart, 0, 0, 0);
        clues.Content.Width = clues.Rect.Width - 30;
        clues.Content.AnchoredPosition = new Vector2(inReading.FromRight ? 30 : 0, 0);
        clues.VerticalBar!.Edge(inReading.Of(Anchor.Right), 14);
        var top = 0f;
        foreach (var text in new[] { horizontalWords, verticalWords })
        {
            text.Object.Active = text.Value.Length > 0;
            if (!text.Object.Active) continue;
            text.Anchor = inReading.Of(TextAnchor.UpperLeft);
            text.RightToLeft = inReading.FromRight;
            text.Edge(Anchor.Top, 100, inDistance: top);
            text.Rect.Height = text.PreferredHeight;
            text.Edge(Anchor.Top, text.Rect.Height, inDistance: top);
            top += text.Rect.Height + BetweenClues;
        }
        var needed = top - BetweenClues;
        clues.Enabled = needed > clues.Rect.Height;
        // Short clues stand in the middle, like the board.
        if (!clues.Enabled) clues.Content.AnchoredPosition += new Vector2(0, -(clues.Rect.Height - needed) / 2);
        clues.Content.Height = needed;
        if (clues.Enabled) clues.VerticalPosition = 1;
    }

    [GeneratedRegex(@"\s*(?<![\d.,])(\d+)\.(?!\d)\s*")]
    private static partial Regex ClueNumber();
}
