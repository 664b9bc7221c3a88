using Norvel.Ui;
using Norvel.Ui.Staff;

namespace Norvel.Editor.Fields;

/// <summary>Shows the pieces of a field in their reading direction, on a background that grows with them.</summary>
abstract class PieceHolder(float inPieceHeight, float inGap, float inLineGap) : Component, IReadsWithChapter
{
    /// <summary>The name of the objects that <see cref="AddNote(Builder, string, bool, float)"/> builds.</summary>
    public const string Word = "Word about it";

    const float Inset = 20;

    CustomGridLayout layout = null!;
    float arrangedFor;

    protected float LineWidth => layout.Rect.Width;

    protected static T Build<T>(T inHolder, Builder inInside, string inName, float inEdge) where T : PieceHolder
    {
        var ground = inInside.Box(inName, StaffLook.Page.WithAlpha(150), StaffLook.Corner).Edge(Anchor.Top, 0, inEdge, inEdge);
        inHolder.layout = ground.Inside().Add<CustomGridLayout>("Pieces").Fill(Inset, Inset, Inset, Inset);
        return ground.Object.Add(inHolder);
    }

    /// <summary>Removes all pieces and returns the builder for new ones.</summary>
    protected Builder Begin()
    {
        layout.Object.DestroyChildren();
        layout.spacing = new(inGap, inLineGap);
        return layout.Inside();
    }

    protected void AddNote(string inText) => AddNote(layout.Inside(), inText, false, inPieceHeight);

    internal static Component AddNote(Builder inInside, string inText, bool inIsWarning, float inHeight)
    {
        const float Glyph = 34;
        var line = inInside.Group(Word).Size(0, inHeight);
        if (inIsWarning) line.Inside().Image("Glyph", inInside.Host.Pictures.Glyph("warn", Look.CoralLip)).At(Anchor.Left).Size(28, 28).Untouchable();
        var start = inIsWarning ? Glyph + 4 : 0;
        var text = line.Inside().Text("Text", inText, StaffLook.TextSize, inIsWarning ? 700 : 600, inIsWarning ? Look.CoralLip : Look.InkSoft, TextAnchor.MiddleLeft).Fill(start, 0, 0, 0);
        return line.Width(text.PreferredWidth + start + 2);
    }

    protected void Finish()
    {
        var reading = Reading.Chapter;
        layout.layout = reading.Layout;
        layout.alignment = reading.Of(Alignment.UpperLeft);
        Arrange();
    }

    void Arrange()
    {
        arrangedFor = Rect.Width;
        // The first layout gives the number of lines, the second one aligns the pieces in the final height.
        layout.UpdateLayout();
        Rect.Height = 2 * Inset + layout.LineCount * (inPieceHeight + inLineGap) - inLineGap;
        layout.UpdateLayout();
    }

    protected override void OnLateUpdate()
    {
        if (MathF.Abs(Rect.Width - arrangedFor) > 0.5f) Arrange();
    }
}
