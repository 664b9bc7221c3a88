/*
 * Builds the figure from cut-out parts and turns its current pose into their positions, angles,
 * scales and visibility. Build first assembles the parts, then sets the variant, which gives each
 * of them its drawing, and at last starts the idle state. Show does the rest: it fits the frame,
 * works out the pose from the mood and the time, and applies it to body, face, hands, shadow and
 * marks. A new variant and new clothes also end in Show, so they are visible at once.
 */
using System.Numerics;
using Norvel.Ui.Scenery;
using SkiaSharp;

namespace Norvel.Figure;

partial class TumboFigure
{
    const float PageWidth = 400, PageHeight = 420;
    /// <summary>
    /// The page begins at y = -10, so its lower edge is at 410 in the coordinates of the drawing.
    /// </summary>
    static readonly SKRect page = SKRect.Create(0, -10, PageWidth, PageHeight);

    /// <summary>The parts in drawing order, with the slots for clothes among them.</summary>
    static readonly string[] partsOfBody =
    [
        "ear-left", "ear-right", "tuft", "leg-left", "leg-right", "hand-left", "hand-right", "body", "belly", "lamp", "slot-outfit", "cheeks",
        "eyes-open", "eyes-joy", "eyes-closed", "eyes-sad", "eyes-aside", "eyes-wide",
        "mouth-smile", "mouth-laugh", "mouth-frown", "mouth-bite", "mouth-oops", "mouth-snore",
        "slot-mask", "slot-hat", "slot-food", "hand-left-front", "hand-right-front",
    ];

    static readonly SKColor sun = new(0xFFFFC247);

    /// <summary>
    /// Holds the shadow and the slots as well. A new variant places every entry, so each id must
    /// also exist in the drawing.
    /// </summary>
    readonly Dictionary<string, Cutout> parts = [];
    readonly List<FigureMark> sparks = [], snores = [];
    /// <summary>
    /// Fits by the name of the slot's part. A missing entry equals the default fit: no shift, no
    /// rotation, usual size.
    /// </summary>
    readonly Dictionary<string, ClothesFit> fits = [];
    RectTransform frame = null!, whole = null!;
    Cutout shadow = null!, body = null!, lamp = null!, tuft = null!, eyes = null!, mouth = null!;
    Cutout leftEar = null!, rightEar = null!, leftLeg = null!, rightLeg = null!, leftHand = null!, rightHand = null!, leftFront = null!, rightFront = null!;
    Vector2 fitted;
    /// <summary>
    /// Canvas units for one unit of the drawing. Offsets taken from a pose must be multiplied by
    /// it.
    /// </summary>
    float unit = 1;
    /// <summary>
    /// Starts at 0, which is no known variant, so even the first assignment of 1 places the parts.
    /// </summary>
    int variant;

    public Cutout Hat { get; private set; } = null!;
    public Cutout Mask { get; private set; } = null!;
    public Cutout Outfit { get; private set; } = null!;
    /// <summary>What he is eating, drawn in front of his mouth.</summary>
    public Cutout Food { get; private set; } = null!;

    /// <summary>The variant from 1 to 6. Any other number sets the first one.</summary>
    public int Variant
    {
        get => variant;
        set
        {
            var known = TumboColours.Known(value);
            if (variant == known) return;
            variant = known;
            foreach (var (id, part) in parts) Place(part, id);
            Show();
        }
    }

    /// <summary>The factor for his size; 1 is the usual one. A still figure shows a change only after <see cref="Play"/> or <c>Wear</c>.</summary>
    public float Growth { get; set; } = 1;

    /// <summary>How much higher than usual he stands, in units of the drawing. A change is shown like one of <see cref="Growth"/>.</summary>
    public float Raise { get; set; }

    public TumboColours Colours => TumboColours.Get(variant);

    /// <summary>Puts on an item of the picture set; null takes it off.</summary>
    public void Wear(ClothesSlot inSlot, string? inPicture) => Wear(inSlot, inPicture == null ? null : Host.Pictures.Get(inPicture));

    /// <summary>
    /// The part is laid out anew only if the fit has changed, but Show always runs, because a hat
    /// also decides whether the tuft is visible.
    /// </summary>
    public void Wear(ClothesSlot inSlot, Picture? inPicture, ClothesFit inFit = default)
    {
        var part = PartOf(inSlot);
        part.Picture = inPicture;
        if (fits.GetValueOrDefault(part.Name) != inFit)
        {
            fits[part.Name] = inFit;
            Place(part, part.Name);
        }
        Show();
    }

    public Cutout PartOf(ClothesSlot inSlot) => inSlot switch { ClothesSlot.Hat => Hat, ClothesSlot.Mask => Mask, _ => Outfit };

    internal static TumboFigure Build(Builder inInside, string inName, int inVariant)
    {
        var figure = inInside.Add<TumboFigure>(inName).Size(PageWidth, PageHeight);
        figure.Assemble();
        figure.Variant = inVariant;
        figure.Play(TumboState.Idle);
        return figure;
    }

    void Assemble()
    {
        frame = this.Inside().Child("frame").Rect;
        frame.AnchorMin = frame.AnchorMax = frame.Pivot = new Vector2(0.5f, 0);
        shadow = AddPart(frame, "shadow");
        // Shadow and marks lie outside of this child, so they don't lean, stretch or rise with the
        // body.
        whole = frame.Object.Inside().Child("whole").Rect;
        whole.AnchorMin = Vector2.Zero;
        whole.AnchorMax = Vector2.One;
        whole.SizeDelta = Vector2.Zero;
        // He leans and stretches around this point in the middle, 18 units above the lower edge of
        // the page.
        whole.Pivot = Page.PointOf(page, 200, 392);
        foreach (var id in partsOfBody) AddPart(whole, id);

        (body, lamp, tuft) = (parts["body"], parts["lamp"], parts["tuft"]);
        (leftEar, rightEar, leftLeg, rightLeg) = (parts["ear-left"], parts["ear-right"], parts["leg-left"], parts["leg-right"]);
        (leftHand, rightHand, leftFront, rightFront) = (parts["hand-left"], parts["hand-right"], parts["hand-left-front"], parts["hand-right-front"]);
        (Hat, Mask, Outfit, Food) = (parts["slot-hat"], parts["slot-mask"], parts["slot-outfit"], parts["slot-food"]);
        (eyes, mouth) = (parts["eyes-open"], parts["mouth-smile"]);
        // From here on exactly one pair of eyes and one mouth are active. Exchange relies on this,
        // as it hides only the part shown before.
        foreach (var (id, part) in parts)
            if (part != eyes && part != mouth && (id.StartsWith("eyes", StringComparison.Ordinal) || id.StartsWith("mouth", StringComparison.Ordinal))) part.Hidden();

        sparks.AddRange([AddMark(42, 71, 46, sun), AddMark(365, 96, 34, sun), AddMark(328, 22, 26, SKColors.White)]);
        snores.AddRange([AddMark(327, 88, 24), AddMark(367, 51, 32)]);
    }

    /// <summary>
    /// Ids must be unique: a second part with the same id would replace the first one here, and
    /// Place would no longer reach that one.
    /// </summary>
    Cutout AddPart(RectTransform inParent, string inId)
    {
        var child = inParent.Object.Inside().Child(inId);
        var part = new Cutout { Owner = Rect };
        child.Add(part);
        return parts[inId] = part;
    }

    /// <summary>Adds a spark or, without a colour, the letter z for his sleep.</summary>
    FigureMark AddMark(float inX, float inY, float inSide, SKColor? inColour = null)
    {
        var mark = frame.Object.Inside().Add<FigureMark>(inColour == null ? "z" : "spark").Hidden();
        if (inColour is { } colour) mark.Color = colour;
        else mark.IsSnore = true;
        return mark.Lay(page, Page.Around(inX, inY, inSide / 2));
    }

    /// <summary>
    /// Body parts take picture and bounds from the drawing. A slot, known by its side above 0, gets
    /// only a square around its pivot and keeps the picture that was put on.
    /// </summary>
    void Place(Cutout inPart, string inId)
    {
        var isOwn = inId is "ear-left" or "ear-right" or "tuft";
        var drawn = TumboDrawing.Part(Host, variant, isOwn ? $"{inId}-{variant}" : inId);
        var isSlot = drawn.Side > 0;
        if (!isSlot)
        {
            inPart.Picture = drawn.Picture;
            inPart.Lay(page, drawn.Bounds, drawn.Pivot == default ? null : drawn.Pivot);
            return;
        }
        var fit = fits.GetValueOrDefault(inId);
        // The drawing's y runs downwards, so a positive fit.Y moves the item up. With a side of
        // 100 and a scale of 1.2, half the side is 60; a scale of 0, as in the default fit, counts
        // as 1.
        inPart.Lay(page, Page.Around(drawn.Pivot.X + fit.X, drawn.Pivot.Y - fit.Y, drawn.Side / 2 * (fit.Scale > 0 ? fit.Scale : 1)));
        inPart.Rect.Angle = fit.Angle;
    }

    /// <summary>Fits the drawing into the figure's rectangle. It keeps its proportions and stands on the lower edge.</summary>
    void Fit()
    {
        if (fitted == Rect.Size) return;
        fitted = Rect.Size;
        // The tighter side decides: a rectangle of 200 x 420 gives min(0.5, 1) = 0.5. A negative
        // size counts as 0.
        unit = Math.Max(0, Math.Min(fitted.X / PageWidth, fitted.Y / PageHeight));
        frame.SizeDelta = new Vector2(PageWidth, PageHeight) * unit;
    }

    protected override void OnStart() => Show();

    void ShowFace(string inEyes, string inMouth)
    {
        Exchange(ref eyes, parts[inEyes]);
        Exchange(ref mouth, parts[inMouth]);
    }

    static void Exchange(ref Cutout inShown, Cutout inNext)
    {
        if (inShown == inNext) return;
        inShown.Object.Active = false;
        inNext.Object.Active = true;
        inShown = inNext;
    }

    void Show()
    {
        // This comes first, because the offsets below need the present unit.
        Fit();
        var wanted = isStill ? mood.Pose : mood.Move(mood.Pose, time);
        var part = isStill ? 1 : Math.Min(1, time / PassSeconds);
        // Passes smoothly from the earlier pose to the wanted one, slow at both ends: after a
        // quarter of the time, about 0.16 of the way is done.
        pose = part >= 1 ? wanted : TumboPose.Mix(from, wanted, part * part * (3 - 2 * part));

        whole.AnchoredPosition = new Vector2(0, (pose.Lift + Raise) * unit);
        whole.Scale = new Vector2(pose.Width, pose.Height) * Growth;
        // Angles of the drawing run clockwise, those of the canvas counterclockwise.
        whole.Angle = -pose.Lean;
        leftEar.Rect.Angle = -pose.Ears;
        rightEar.Rect.Angle = pose.Ears;
        leftLeg.Rect.Angle = -pose.Legs;
        rightLeg.Rect.Angle = pose.Legs;
        mouth.Rect.Scale = new Vector2(1, pose.Mouth);
        // Without the clamp, a value outside 0 to 1 wouldn't fit into the byte.
        lamp.Color = SKColors.White.WithAlpha((byte)(Math.Clamp(pose.Lamp, 0, 1) * 255));
        tuft.Object.Active = !Hat.Picture.IsAlive();
        // The higher he hops, the smaller and paler the shadow: a lift of 40 gives scale 0.75 and
        // 60 % opacity. Raise has no influence on it.
        shadow.Rect.Scale = new Vector2(1 - Math.Clamp(pose.Lift / 160, 0, 0.5f));
        shadow.Color = SKColors.White.WithAlpha((byte)(255 * (1 - Math.Clamp(pose.Lift / 100, 0, 0.6f))));
        ShowHand(leftHand, leftFront, pose.LeftHand, -1);
        ShowHand(rightHand, rightFront, pose.RightHand, 1);
        ShowMarks();
    }

    /// <summary>
    /// A negative angle selects the hand in front of the body, any other the one behind it. The
    /// side, -1 for left and 1 for right, mirrors the angle, and HandsIn moves both hands towards
    /// the middle.
    /// </summary>
    void ShowHand(Cutout inBack, Cutout inFront, float inAngle, int inSide)
    {
        var isFront = inAngle < 0;
        inBack.Object.Active = !isFront;
        inFront.Object.Active = isFront;
        var hand = (isFront ? inFront : inBack).Rect;
        hand.Angle = inSide * inAngle;
        hand.AnchoredPosition = new Vector2(-inSide * pose.HandsIn * unit, 0);
    }

    void ShowMarks()
    {
        var hasFood = State == TumboState.Eating && Food.Picture.IsAlive();
        // Food shrinks to nothing over the length of the mood; a still figure keeps it whole.
        if (hasFood) Food.Rect.Scale = new Vector2(isStill ? 1 : Math.Clamp(1 - time / mood.Seconds, 0, 1));
        for (var i = 0; i < sparks.Count; i++)
        {
            // Each spark starts 0.08 seconds after the previous one and grows for 0.2 seconds; all
            // shrink together from 0.8 to 1.1. The third one has half its size at 0.26 seconds.
            var size = State != TumboState.RightAnswer ? 0 : isStill ? 1 : Math.Clamp(Math.Min((time - 0.08f * i) / 0.2f, (1.1f - time) / 0.3f), 0, 1);
            sparks[i].Object.Active = size > 0;
            sparks[i].Rect.Scale = new Vector2(size);
        }
        for (var i = 0; i < snores.Count; i++)
        {
            var sleeps = State == TumboState.Asleep;
            snores[i].Object.Active = sleeps;
            if (!sleeps) continue;
            // A rise takes four seconds, and the second z is 0.4 of a rise ahead of the first.
            var rise = isStill ? 0.5f : (time / 4 + 0.4f * i) % 1;
            snores[i].Rect.AnchoredPosition = new Vector2(14, 44) * (rise - 0.5f) * unit;
            // Fades in during the first third and out during the last, so the jump back to the
            // start isn't visible.
            snores[i].Color = snores[i].Color.WithAlpha((byte)(255 * Math.Clamp(3 * Math.Min(rise, 1 - rise), 0, 1)));
        }
    }
}
