using SkiaSharp;

namespace Norvel.Ui.Scenery;

/// <summary>Adds backgrounds and animations, each with one call.</summary>
public static class SceneryVerbs
{
    /// <summary>Adds a background that fills the parent object. It must be added first.</summary>
    /// <param name="inSubject">The subject whose colours the background of play gets.</param>
    public static Backdrop Scenery(this Builder inInside, SceneryKind inKind, SubjectLook? inSubject = null, bool inRightToLeft = false) =>
        inInside.Whole(inside => Backdrop.Build(inside, inKind, inSubject, inRightToLeft));

    public static PetRoom PetRoom(this Builder inInside, bool inRightToLeft = false) => inInside.Whole(inside => Ui.Scenery.PetRoom.Build(inside, inRightToLeft));

    /// <summary>
    /// Places an object that was created with <see cref="Backdrop.OnGround"/>: the middle
    /// of its lower edge and its size, in units of the drawing, with y pointing down.
    /// </summary>
    public static T Standing<T>(this T inThing, float inX, float inY, float inWidth, float inHeight) where T : Component =>
        inThing.Lay(Page.Scene, SKRect.Create(inX - inWidth / 2, inY - inHeight, inWidth, inHeight));

    public static Wordmark Wordmark(this Builder inInside, float inSize = 120) => Ui.Scenery.Wordmark.Build(inInside, inSize);

    /// <param name="inArch">How much higher the middle lamp is.</param>
    public static BusyLamps BusyLamps(this Builder inInside, LampLook? inLook = null, float inRadius = 30, float inArch = 0) =>
        Ui.Scenery.BusyLamps.Build(inInside, inLook ?? LampLook.Waiting, inRadius, inArch);

    /// <summary>Adds a cover to a form that will wait for a response. It must be added last, and is hidden until it is needed.</summary>
    /// <param name="inPage">The colour behind the form.</param>
    public static BusyCover BusyCover(this Builder inInside, string inText, SKColor? inPage = null) => Ui.Scenery.BusyCover.Build(inInside, inText, inPage ?? Look.Cream);

    /// <summary>Adds the lamps around the pet after a right answer. Place the middle of their lower edge at the pet's belly.</summary>
    public static Garland Garland(this Builder inInside) => Ui.Scenery.Garland.Build(inInside);

    public static Confetti Confetti(this Builder inInside) => Ui.Scenery.Confetti.Build(inInside);

    /// <summary>Darkens the edges of its parent.</summary>
    public static Shine Vignette(this Builder inInside, SKColor inColour)
    {
        var shine = new Shine { IsVignette = true, Color = inColour };
        inInside.Child("vignette").Add(shine);
        return shine.Fill();
    }
}
