/*
 * Joins the subtitles of a narration into one rich text and marks the spoken one with a box behind
 * each of its lines. Bind sets the list, and Show gets the position of the narration and rewrites
 * the text only if another subtitle is due. Text, fitted height, marks and scrolling depend on
 * each other in that order, so Show and Arrange keep to it. The field shown holds what was last
 * written and is what Show compares with.
 */
using System.Text;
using Norvel.App;
using Norvel.Ui;
using SkiaSharp;

namespace Norvel.Templates;

/// <summary>
/// Shows all subtitles of a narration as one text. The spoken one is highlighted, earlier ones are paler, and the page scrolls with them.
/// </summary>
public sealed class SubtitleText : SceneBehaviour
{
    const float AroundText = 8;

    static readonly SKColor Mark = new(0xFFFFEBB8);

    readonly StringBuilder all = new();
    Subtitles? subtitles;
    Marks marks = null!;
    // The index of the highlighted subtitle, or -1, and the number of subtitles before the current position.
    (int current, int before) shown = (-1, 0);
    // The range of the highlighted subtitle in the whole text.
    (int from, int to) spoken;

    public ScrollView scrollView = null!;
    public Text subtitleText = null!;

    /// <summary>The highlighted subtitle.</summary>
    public Subtitle Current => shown.current < 0 ? Subtitle.Empty : subtitles![shown.current];
    public bool HasText => subtitles is { Count: > 0 };

    public static SubtitleText Build(Builder inInside)
    {
        var view = inInside.Scroll("Subtitles");
        view.VerticalBar!.AddKeys();
        var inside = view.Content.Object.Inside();
        var text = view.Object.Add(new SubtitleText { scrollView = view });
        text.marks = inside.Add<Marks>("Marks").Untouchable();
        text.marks.Color = Mark;
        text.subtitleText = inside.Text("Text", "", new TextStyle(46, 600) { Color = Look.Ink, LineSpacing = 1.25f });
        text.subtitleText.Mode = TextMode.Rich;
        return text;
    }

    public void Bind(Subtitles? inSubtitles)
    {
        subtitles = inSubtitles;
        // Show never computes -1 for the number before, so its next call differs from this and
        // writes the new text.
        shown = (-1, -1);
        scrollView.VerticalPosition = 1;
    }

    /// <summary>
    /// Another size breaks the lines differently, so the height and the marks are measured again.
    /// The text itself isn't rewritten.
    /// </summary>
    public void Arrange(Reading inReading, float inSize)
    {
        scrollView.Turn(inReading, 30);
        subtitleText.Size = inSize;
        subtitleText.Anchor = inReading.Of(TextAnchor.UpperLeft);
        Fit();
        ShowMarks();
        Reveal();
    }

    void Reveal()
    {
        if (shown.current >= 0) scrollView.Reveal(marks.Rect, 24);
    }

    void Fit()
    {
        // The height of 100 is only provisional. This call sets the width, which PreferredHeight
        // needs for breaking the lines, and Fill then takes the final height from the content.
        subtitleText.Edge(Anchor.Top, 100, AroundText, AroundText);
        scrollView.Content.Height = subtitleText.PreferredHeight;
        subtitleText.Fill(AroundText, 0, AroundText, 0);
    }

    /// <summary>Highlights the subtitle that is spoken at this time.</summary>
    public void Show(float inSeconds)
    {
        if (!HasText) return;
        // In a pause GetSubtitleAt returns Empty, which isn't in the list, so the index is -1.
        var current = subtitles!.IndexOf(subtitles.GetSubtitleAt(inSeconds));
        var before = current;
        // Counts the subtitles that are over, so they stay pale during a pause. With intervals 0
        // to 2 and 3 to 5, second 2.5 gives (-1, 1) and second 4 gives (1, 1).
        if (current < 0) for (before = 0; before < subtitles.Count && subtitles[before].End < inSeconds;) before++;
        if (shown == (current, before)) return;
        shown = (current, before);
        Write();
        ShowMarks();
        Reveal();
    }

    void Write()
    {
        all.Clear();
        if (shown.before > 0) all.Append("<color=#5F6A89>");
        for (var i = 0; i < subtitles!.Count; i++)
        {
            if (i == shown.before && i > 0) all.Append("</color>");
            // Measured after the closing tag and before the space is added, so the highlighted
            // range contains neither. Positions count the characters of the string with its tags.
            var start = all.Length;
            all.Append(FixFormatting(subtitles[i].Text));
            if (i == shown.current) spoken = (start, all.Length);
            if (all.Length > start) all.Append(' ');
        }
        subtitleText.Value = all.ToString();
        Fit();
    }

    /// <summary>Replaces line breaks that some files write as a backslash and a letter.</summary>
    public static string FixFormatting(string inText) => inText.Replace("\\n", "\n").Replace("\\r", "\r");

    void ShowMarks()
    {
        marks.Object.Active = shown.current >= 0;
        if (shown.current < 0) return;
        var layout = subtitleText.Layout;
        var origin = layout.OriginIn(SKRect.Create(subtitleText.Rect.Width, subtitleText.Rect.Height));
        marks.Lines.Clear();
        // Joining with the empty rectangle would pull the corner at 0, 0 into the box, so the
        // first line replaces it.
        var around = SKRect.Empty;
        foreach (var line in layout.RangeRects(spoken.from, spoken.to))
        {
            line.Offset(origin);
            around = around.IsEmpty ? line : SKRect.Union(around, line);
            marks.Lines.Add(line);
        }
        // The lines become relative to the box around them, because Marks draws from its own
        // corner. Lines from 100 to 500 and from 0 to 200 give a box from -8 to 508, and become
        // 100 to 516 and 0 to 216 inside it.
        around.Inflate(AroundText, 0);
        for (var i = 0; i < marks.Lines.Count; i++)
        {
            var line = marks.Lines[i];
            line.Inflate(AroundText, 0);
            line.Offset(-around.Left, -around.Top);
            marks.Lines[i] = line;
        }
        // The text starts AroundText from the edge of the content, so that distance is added to
        // the left side.
        marks.Size(around.Width, around.Height).At(Anchor.UpperLeft, AroundText + around.Left, -around.Top);
        marks.Redraw();
    }

    public override void ReleaseReferences() => subtitles = null;

    sealed class Marks : Graphic
    {
        public List<SKRect> Lines { get; } = [];

        protected override void Draw(SKCanvas inCanvas, SKSize inSize, float inAlpha)
        {
            var paint = Host.Display.Paints.Fill(Color, inAlpha);
            foreach (var line in Lines) inCanvas.DrawRoundRect(line, 12, 12, paint);
        }
    }
}
