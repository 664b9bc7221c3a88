using Norvel.App;
using Norvel.Presentation;

namespace Norvel.Ui;

/// <summary>
/// The reading direction. Layout methods give all positions for reading from the left; with a reading direction, they are mirrored
/// for Arabic. Don't store it where the language can change: in the settings, and in exercises and everything around them.
/// </summary>
public readonly record struct Reading(bool FromRight)
{
    public Reading(LayoutType inLayout) : this(inLayout == LayoutType.RTL) { }
    public Reading(ContentLanguage inLanguage) : this(inLanguage.GetLayout()) { }

    /// <summary>The reading direction of the program's own screens.</summary>
    public static Reading Program => new(UiTexts.IsRightToLeft);

    /// <summary>The reading direction of the chapter. Exercises and everything around them follow it, whatever the program's language is.</summary>
    public static Reading Chapter => new(PermanentController.GetSystem<MLSystem>()?.CurrentLanguage?.layout == LayoutType.RTL);

    /// <summary>Returns the reading direction at an object, for texts that have none of their own: that of the chapter or of the program.</summary>
    public static Reading At(SceneObject inPlace) => inPlace.GetUpwards<IReadsWithChapter>() == null ? Program : Chapter;

    /// <summary>The side on which a line of text begins.</summary>
    public TextAnchor Start => Of(TextAnchor.MiddleLeft);
    public TextAnchor End => Of(TextAnchor.MiddleRight);

    /// <summary>1 when reading from the left, otherwise -1. A shift or a rotation is multiplied by it.</summary>
    public int Way => FromRight ? -1 : 1;
    public LayoutType Layout => FromRight ? LayoutType.RTL : LayoutType.LTR;

    /// <summary>The glyph that points forwards, and the one that points backwards.</summary>
    public string Onward => FromRight ? "back" : "next";
    public string Back => FromRight ? "next" : "back";

    // All three enums are numbered row by row, with three columns each.
    public Anchor Of(Anchor inAnchor) => (Anchor)Column((int)inAnchor);
    public TextAnchor Of(TextAnchor inAnchor) => (TextAnchor)Column((int)inAnchor);
    public Alignment Of(Alignment inAlignment) => (Alignment)Column((int)inAlignment);
    int Column(int inPlace) => FromRight ? inPlace + 2 - 2 * (inPlace % 3) : inPlace;
}

/// <summary>Marks an exercise, or something around it in play. Its texts are read in the chapter's direction.</summary>
public interface IReadsWithChapter;

/// <summary>The methods of <see cref="Layout"/> that depend on left and right, with a reading direction for their positions.</summary>
public static class ReadingVerbs
{
    public static T At<T>(this T inThing, Reading inReading, Anchor inAnchor, float inX = 0, float inY = 0) where T : Component =>
        inThing.At(inReading.Of(inAnchor), inReading.Way * inX, inY);

    public static T Fill<T>(this T inThing, Reading inReading, float inStart, float inTop, float inEnd, float inBottom) where T : Component =>
        inReading.FromRight ? inThing.Fill(inEnd, inTop, inStart, inBottom) : inThing.Fill(inStart, inTop, inEnd, inBottom);

    /// <summary>Stretches an object along the upper or lower edge, with these distances at its start and end.</summary>
    public static T Edge<T>(this T inThing, Reading inReading, Anchor inEdge, float inThickness, float inStart, float inEnd, float inDistance = 0) where T : Component =>
        inReading.FromRight ? inThing.Edge(inEdge, inThickness, inEnd, inStart, inDistance) : inThing.Edge(inEdge, inThickness, inStart, inEnd, inDistance);

    /// <summary>Arranges a scrolled area for this reading direction, with the scroll bar where lines end.</summary>
    /// <param name="inBarRoom">The space that the content leaves free for the bar.</param>
    public static void Turn(this ScrollView inView, Reading inReading, float inBarRoom)
    {
        inView.VerticalBar!.Edge(inReading.Of(Anchor.Right), 14);
        // Content that is narrower than the visible area is aligned to this side.
        inView.Content.Pivot = inView.Content.Pivot with { X = inReading.FromRight ? 1 : 0 };
        inView.Content.SetLeft(inReading.FromRight ? inBarRoom : 0);
        inView.Content.SetRight(inReading.FromRight ? 0 : inBarRoom);
    }

    /// <summary>Lets the keyboard move the scroll bar, too. For texts that are only read, and for pieces that may be scrolled out of sight.</summary>
    public static void AddKeys(this ScrollBar inBar) => inBar.Object.Add<ScrollKeys>();
}
