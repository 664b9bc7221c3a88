using Norvel.App;
using Norvel.Presentation;

namespace Norvel.Ui;

/// <summary>
/// From which side people read. Layout methods give every place as it is for reading from the left; with a reading, it lies
/// on the other side in Arabic. Ask for it whenever a screen is arranged and don't keep it: the language may change under an open screen.
/// </summary>
public readonly record struct Reading(bool FromRight)
{
    public Reading(LayoutType inLayout) : this(inLayout == LayoutType.RTL) { }
    public Reading(ContentLanguage inLanguage) : this(inLanguage.GetLayout()) { }

    /// <summary>That of the program itself.</summary>
    public static Reading Program => new(UiTexts.IsRightToLeft);

    /// <summary>That of the chapter, which exercises and all around them follow, whatever the program speaks.</summary>
    public static Reading Chapter => new(PermanentController.GetSystem<MLSystem>()?.CurrentLanguage?.layout == LayoutType.RTL);

    /// <summary>That of the place where something stands, for texts that nobody tells.</summary>
    public static Reading At(SceneObject inPlace) => inPlace.GetUpwards<IReadsWithChapter>() == null ? Program : Chapter;

    /// <summary>Where a line of text begins.</summary>
    public TextAnchor Start => Of(TextAnchor.MiddleLeft);
    public TextAnchor End => Of(TextAnchor.MiddleRight);

    /// <summary>1 where reading goes to the right, else -1: for a shift or a turn.</summary>
    public int Way => FromRight ? -1 : 1;
    public LayoutType Layout => FromRight ? LayoutType.RTL : LayoutType.LTR;

    /// <summary>The glyph that points on, and the one that points back.</summary>
    public string Onward => FromRight ? "back" : "next";
    public string Back => FromRight ? "next" : "back";

    // All three kinds of places are numbered row by row, with three columns each.
    public Anchor Of(Anchor inAnchor) => (Anchor)Column((int)inAnchor);
    public TextAnchor Of(TextAnchor inAnchor) => (TextAnchor)Column((int)inAnchor);
    public Alignment Of(Alignment inAlignment) => (Alignment)Column((int)inAlignment);
    int Column(int inPlace) => FromRight ? inPlace + 2 - 2 * (inPlace % 3) : inPlace;
}

/// <summary>An exercise, or what stands around it in play.</summary>
public interface IReadsWithChapter;

/// <summary>The verbs of <see cref="Layout"/> that know left and right, with a reading before their places.</summary>
public static class ReadingVerbs
{
    public static T At<T>(this T inThing, Reading inReading, Anchor inAnchor, float inX = 0, float inY = 0) where T : Component =>
        inThing.At(inReading.Of(inAnchor), inReading.Way * inX, inY);

    public static T Fill<T>(this T inThing, Reading inReading, float inStart, float inTop, float inEnd, float inBottom) where T : Component =>
        inReading.FromRight ? inThing.Fill(inEnd, inTop, inStart, inBottom) : inThing.Fill(inStart, inTop, inEnd, inBottom);

    /// <summary>Along the top or the bottom, less the given ends.</summary>
    public static T Edge<T>(this T inThing, Reading inReading, Anchor inEdge, float inThickness, float inStart, float inEnd, float inDistance = 0) where T : Component =>
        inReading.FromRight ? inThing.Edge(inEdge, inThickness, inEnd, inStart, inDistance) : inThing.Edge(inEdge, inThickness, inStart, inEnd, inDistance);

    /// <summary>The bar stands where lines end.</summary>
    /// <param name="inBarRoom">What the content keeps clear there.</param>
    public static void Turn(this ScrollView inView, Reading inReading, float inBarRoom)
    {
        inView.VerticalBar!.Edge(inReading.Of(Anchor.Right), 14);
        // What is narrower than its window rests on this side.
        inView.Content.Pivot = inView.Content.Pivot with { X = inReading.FromRight ? 1 : 0 };
        inView.Content.SetLeft(inReading.FromRight ? inBarRoom : 0);
        inView.Content.SetRight(inReading.FromRight ? 0 : inBarRoom);
    }

    /// <summary>For texts that are only read, and pieces that may be scrolled away: the keyboard moves them, too.</summary>
    public static void AddKeys(this ScrollBar inBar) => inBar.Object.Add<ScrollKeys>();
}
