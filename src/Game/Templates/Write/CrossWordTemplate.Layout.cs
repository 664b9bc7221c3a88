/*
 * Lays out the crossword screen, with the board on the side where reading begins and the clues
 * beside it. The static Build makes the controls, ShowClues fills the clue texts, and
 * GenerateCompleted then sizes and places everything, so it needs the cells, columns, rows and
 * answers of the current question. ArrangeClues measures the clues at falling letter sizes, and
 * the width they leave unused is split so that board and clues stand in the middle together.
 */
using System.Numerics;
using Norvel.Exercises;
using Norvel.Ui;
using SkiaSharp;

namespace Norvel.Templates;

// The board stands where reading begins, and the clues beside it. If the clues are short, both stand in the middle.
partial class CrossWordTemplate
{
    const float LargestCell = 117, GapPart = 0.095f, Edge = 14, SideEdge = 56, Beside = 64, UsualBoard = 640, WidestBoard = 1000,
        CellToRead = 50, BetweenClues = 28, Voice = 64, VoiceRoom = 80, BarRoom = 30;

    /// <summary>The letter sizes of the clues. The first one with which all of them are visible is used.</summary>
    static readonly float[] ClueSizes = [44, 40, 36];

    Box ground = null!;
    ScrollView clues = null!;

    public static CrossWordTemplate Build(Builder inParent)
    {
        var template = inParent.Template<CrossWordTemplate>();
        var area = template.Area.Inside();
        template.ground = area.Box("Board", default, 28).Untouchable();
        template.gridLayout = template.ground.Inside().Add<CustomGridLayout>("Cells");
        template.gridLayout.Object.Add<TextOrder>();
        template.clues = area.Scroll("Clues");
        // Short clues are centred vertically, like the board.
        template.clues.Content.Pivot = new Vector2(0, 0.5f);
        (template.horizontalWords, template.horizontalVoice) = Clues(template.clues, "Across");
        (template.verticalWords, template.verticalVoice) = Clues(template.clues, "Down");
        return template;
    }

    static (Text, Button) Clues(ScrollView inView, string inName)
    {
        var inside = inView.Content.Object.Inside();
        var text = inside.Text(inName, "", 36, 500, Look.Ink);
        text.Mode = TextMode.Rich;
        text.LineSpacing = 1.2f;
        return (text, inside.Voice(inName + " voice", Voice));
    }

    void ShowClues(Text inText, Button inVoice, string inHeadingId, QuizFieldModel? inClues)
    {
        // An empty text is the sign by which ArrangeClues hides this block and gives it no room.
        inText.Value = inClues is { SaysA: true } ? Listed(inHeadingId, inClues.textA) : "";
        BindVoice(inVoice, inClues?.textAVocal ?? 0);
    }

    /// <summary>Returns the heading and the clues, each clue on a line of its own.</summary>
    static string Listed(string inHeadingId, string inClues)
    {
        // Each clue number starts a new line, and Trim takes away the break that this puts before
        // the first clue.
        var lines = CrosswordClues.Number().Replace(inClues.Trim(), "\n<b>$1</b>  ").Trim('\n');
        var side = TextVerbs.RunsFromRight(inClues) ? ArabicText.FromRight : ArabicText.FromLeft;
        // SKColor prints as #aarrggbb, so an opaque #ff336699 becomes #336699 for the tag.
        return $"{side}<color={PlayLanguage.Subject.Lip.ToString().Replace("#ff", "#")}><b>{PlayLanguage.Text(inHeadingId)}</b></color>\n{lines}";
    }

    public override void GenerateCompleted()
    {
        var (reading, subject, room) = (Reading.Chapter, PlayLanguage.Subject, Area.Rect.Size);
        ground.Color = Look.Mix(subject.Pale, SKColors.White, 0.5f);
        // Returns the length of a row including its gaps, measured in cells.
        float Long(int inCells) => inCells + (inCells - 1) * GapPart;
        // Twelve columns are 12 + 11 × 0.095 = 13.045 cells long and ask for 652 at 50 a cell.
        // Eleven ask for only 597.5 and get 640. Once the limit of 1000 is reached, the cells
        // become smaller than 50.
        var widest = Math.Clamp(Long(columns) * CellToRead, UsualBoard, WidestBoard);
        var side = MathF.Min(LargestCell, MathF.Min(widest / Long(columns), (room.Y - 2 * Edge) / Long(rows)));
        var letters = TextVerbs.ReadingOfWord(answers.Select(static answer => answer.Expected));
        foreach (var cell in cells.Values) cell.Resize(side, letters);
        foreach (var block in blocked) block.Resize(side, subject.Pale);
        var board = new Vector2(Long(columns), Long(rows)) * side;
        gridLayout.Size(board.X + 1, board.Y);
        // Walk takes its sideways direction from this value, so it must match the way the letters
        // run.
        gridLayout.layout = letters.Layout;
        gridLayout.alignment = letters.Of(Alignment.UpperLeft);
        gridLayout.spacing = new Vector2(side * GapPart);
        gridLayout.UpdateLayout();
        var free = 0f;
        // The free width is still 0 here, so the clues get all their room for measuring.
        Place();
        foreach (var size in ClueSizes)
        {
            // If no size fits, the last one stays and the clues have to be scrolled.
            free = ArrangeClues(reading, size);
            if (clues.Content.Height <= clues.Rect.Height) break;
        }
        // With 200 free, the board and the clues both move in by 100, and 100 stays empty at the
        // far end.
        Place();
        clues.VerticalPosition = 1;

        void Place()
        {
            ground.Edge(reading.Of(Anchor.Left), board.X + 2 * SideEdge, inDistance: free / 2);
            clues.Fill(reading, free / 2 + board.X + 2 * SideEdge + Beside, 0, 0, 0);
            clues.Turn(reading, BarRoom);
        }
    }

    /// <returns>The width that the longest clue leaves.</returns>
    float ArrangeClues(Reading inReading, float inSize)
    {
        var (top, free) = (0f, clues.Content.Width);
        foreach (var (text, voice) in new[] { (horizontalWords, horizontalVoice), (verticalWords, verticalVoice) })
        {
            text.Object.Active = text.Value.Length > 0;
            if (!text.Object.Active) continue;
            text.Size = inSize;
            text.Anchor = inReading.Of(TextAnchor.UpperLeft);
            var start = voice.Object.Active ? VoiceRoom : 0;
            // The height of 100 is provisional. The text needs its width first, because the line
            // breaks decide PreferredHeight.
            text.Edge(inReading, Anchor.Top, 100, start, 0, top);
            free = MathF.Min(free, text.Rect.Width - text.PreferredWidth);
            text.Edge(inReading, Anchor.Top, text.PreferredHeight, start, 0, top);
            // The voice button stands beside the heading.
            voice.At(inReading, Anchor.UpperLeft, (Voice - voice.Rect.Width) / 2, (voice.Rect.Height - Voice) / 2 - top);
            top += MathF.Max(text.Rect.Height, voice.Object.Active ? Voice : 0) + BetweenClues;
        }
        // Takes off the gap after the last block: heights of 300 and 200 give 328, then 556, and a
        // content of 528. Without clues the result would be -28, hence the lower limit.
        clues.Content.Height = MathF.Max(0, top - BetweenClues);
        return MathF.Max(0, free);
    }
}
