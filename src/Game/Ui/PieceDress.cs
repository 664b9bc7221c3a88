using SkiaSharp;

namespace Norvel.Ui;

/// <summary>The current state of a piece in an exercise.</summary>
public enum PieceState
{
    /// <summary>Can be pressed or dragged.</summary>
    ToUse,
    Chosen,
    /// <summary>The pupil has placed or typed it.</summary>
    Placed,
    /// <summary>Has the keyboard focus.</summary>
    Typing,
    /// <summary>Belongs to the question from the beginning.</summary>
    Given,
    Right,
    Wrong,
    /// <summary>An empty place for a piece.</summary>
    Gap,
    /// <summary>The place where the dragged piece will land.</summary>
    Target,
    /// <summary>Is being dragged.</summary>
    Held
}

/// <summary>
/// The common look of all pieces in all exercises: the face, its frame, the lip
/// (the edge below the face) and, once the answer is checked, a tick or cross.
/// </summary>
public sealed class PieceDress : Component
{
    public sealed record Colours(SKColor Face, SKColor Lip, SKColor Frame, SKColor Text, bool HasLip);

    static readonly Dictionary<PieceState, Colours> looks = new()
    {
        [PieceState.ToUse] = new(Look.Paper, Look.PaperLip, Look.Line, Look.Ink, true),
        [PieceState.Held] = new(Look.Paper, Look.PaperLip, Look.Line, Look.Ink, true),
        [PieceState.Chosen] = new(Look.LagoonPale, Look.LagoonPaleLip, Look.Lagoon, Look.Ink, true),
        [PieceState.Placed] = new(Look.LagoonPale, Look.LagoonPaleLip, Look.LagoonFrame, Look.Ink, false),
        [PieceState.Typing] = new(Look.Paper, Look.Paper, Look.Lagoon, Look.Ink, false),
        [PieceState.Given] = new(Look.Sand, Look.Sand, SKColors.Transparent, Look.Ink, false),
        [PieceState.Right] = new(Look.LeafPale, Look.LeafPaleLip, Look.Leaf, Look.LeafLip, true),
        [PieceState.Wrong] = new(Look.CoralPale, Look.CoralPaleLip, Look.Coral, Look.CoralLip, true),
        [PieceState.Gap] = new(new SKColor(0xFFF7F1E4), Look.Sand, new SKColor(0xFFD8CBAF), Look.InkSoft, false),
        [PieceState.Target] = new(Look.SunPale, Look.SunPale, Look.Sun, Look.Ink, false)
    };

    /// <summary>The distance that vowel marks keep from the upper and lower edge of a low piece, so that they don't touch its frame.</summary>
    public const float Frame = 6;
    const float MarkPart = 0.74f, SmallestMark = 38;

    // The words of a text have no frames, so that it still looks like a text.
    static readonly Colours inText = new(new SKColor(0xFFFAF6EC), new SKColor(0xFFEBE2D0), new SKColor(0xFFFAF6EC), Look.Ink, true);

    // The colour of the lip in the state ToUse. Pieces with LiesFlatWhenJudged keep the darker one from the table above.
    static readonly SKColor inFrame = new(0xFFF1E8D5);

    PieceState state;
    Colours? own;
    Box? mark;
    Image? markGlyph;
    float startRoom;
    bool isPressed;

    public Box Face { get; internal set; } = null!;
    public Text? Label { get; set; }
    /// <summary>The height of the lip inside the frame; 0 for a piece that is always flat.</summary>
    public float Lip { get; set; } = 8;
    /// <summary>Whether the piece stays flat after the answer was checked, as it was when the pupil had placed it.</summary>
    public bool LiesFlatWhenJudged { get; set; }
    /// <summary>True for a word in a running text: the pupil first reads the text, then taps words in it.</summary>
    public bool IsPartOfText { get; set; }
    /// <summary>The size of the tick or cross; 0 for none.</summary>
    public float MarkSize { get; set; } = 50;
    /// <summary>Whether the mark is on the upper corner, as on small pieces, or inside at the end, as on large ones.</summary>
    public bool MarkOnCorner { get; set; }
    /// <summary>How far a mark on the corner extends beyond the edge. Below 0, the mark is inside the edge, and a chosen piece gets a tick, too.</summary>
    public float MarkReach { get; set; } = 14;
    /// <summary>The distance between the edge and the text.</summary>
    public float Margin { get; set; } = 32;
    /// <summary>The space before the text for a voice button.</summary>
    public float StartRoom
    {
        get => startRoom;
        set { startRoom = value; Show(); }
    }
    /// <summary>The part of the piece that becomes narrower to make room for the mark. If this is null, the label does.</summary>
    public Component? Content { get; set; }

    /// <summary>The width that a piece needs in addition to its content.</summary>
    public float AroundContent => 2 * Margin + StartRoom + (HasMarkInside ? MarkRoom : 0);
    /// <summary>The additional width that a piece needs for a mark inside it.</summary>
    public float MarkRoom => MarkSize + 10;
    bool HasMarkInside => !MarkOnCorner && mark.IsAlive() && mark.Object.Active;

    /// <summary>True for an area on a picture. The area is half transparent, and invisible in the state <see cref="PieceState.ToUse"/>.</summary>
    public bool IsOnPicture { get; set; }

    /// <summary>Whether the piece is being pressed. Like a button, it then moves down.</summary>
    public bool IsPressed
    {
        get => isPressed;
        set
        {
            if (isPressed == value) return;
            isPressed = value;
            Show();
        }
    }

    /// <summary>Colours in place of those of the state, for pieces that are distinguished by their colours. The mark keeps its own.</summary>
    public Colours? Own
    {
        get => own;
        set { own = value; Show(); }
    }

    public PieceState State
    {
        get => state;
        set
        {
            state = value;
            Show();
            OnStateChanged?.Invoke(value);
        }
    }

    /// <summary>Raised when the state changes, for pieces that show more than their frame.</summary>
    public event Action<PieceState>? OnStateChanged;

    void Show()
    {
        var reading = Reading.At(Object);
        var isInText = IsPartOfText && state == PieceState.ToUse;
        var look = own ?? (isInText ? inText : looks[state]);
        Face.Color = look.Face;
        Face.LipColor = own == null && state == PieceState.ToUse && !LiesFlatWhenJudged && !isInText ? inFrame : look.Lip;
        var flat = !look.HasLip || Lip <= 0 || LiesFlatWhenJudged && state is (PieceState.Right or PieceState.Wrong);
        Face.Lip = flat ? 0 : Lip + Face.Border;
        // A pressed piece moves down, but two units of the edge below its face stay visible.
        Face.Press = isPressed && !flat ? Lip - 2 : 0;
        Face.BorderColor = look.Frame;
        Face.Dash = state == PieceState.Gap ? 10 : 0;
        Face.Shadow = state == PieceState.Held ? Look.Lifted : default;
        if (IsOnPicture) LetThrough();
        if (Label != null) Label.Color = look.Text;
        ShowMark(reading);
        if (MarkOnCorner && StartRoom == 0)
        {
            Content?.Fill(0, Face.Press, 0, Raised - Face.Press);
            return;
        }
        if ((Content ?? Label) is not { } content) return;
        // The mark takes its space from the text.
        var (start, end) = (Margin + StartRoom, HasMarkInside ? Margin + MarkRoom : Margin);
        content.Fill(reading, start, Face.Press, end, Raised - Face.Press);
    }

    void LetThrough()
    {
        var isUnseen = state == PieceState.ToUse;
        Face.Color = isUnseen ? SKColors.Transparent : SKColors.White.WithAlpha(107);
        if (isUnseen) Face.BorderColor = SKColors.Transparent;
        else if (state == PieceState.Gap) Face.BorderColor = SKColors.White;
        Face.Lip = Face.Press = 0;
    }

    /// <summary>The part of the lower edge that is inside the frame. Text and mark are centred on the face above it.</summary>
    float Raised => Face.Lip > 0 ? Face.Lip - Face.Border : 0;

    void ShowMark(Reading inReading)
    {
        var glyph = state switch
        {
            PieceState.Right => "check",
            PieceState.Wrong => "close",
            PieceState.Chosen when !MarkOnCorner || MarkReach < 0 || IsOnPicture => "check",
            _ => null
        };
        if (glyph == null || MarkSize <= 0)
        {
            if (mark.IsAlive()) mark.Object.Active = false;
            return;
        }
        if (!mark.IsAlive())
        {
            mark = Host.Build(Object, static b => b.Box("Mark", default).Untouchable());
            markGlyph = Host.Build(mark.Object, static b => b.Image("Glyph").Untouchable());
        }
        mark.Object.Active = true;
        mark.Color = looks[state].Frame;
        // On a low piece the mark is smaller, so that the piece stays visible beside it.
        var side = MarkOnCorner ? MathF.Min(MarkSize, MathF.Max(SmallestMark, Face.Rect.Height / 2)) : MarkSize;
        mark.Corner = side / 2;
        markGlyph!.Picture = Host.Pictures.Glyph(glyph, SKColors.White);
        markGlyph.Size(side * MarkPart, side * MarkPart);
        mark.Border = MarkOnCorner ? 4 : 0;
        mark.BorderColor = SKColors.White;
        if (MarkOnCorner) mark.At(inReading, Anchor.UpperRight, MarkReach, MarkReach).Size(side, side);
        else mark.At(inReading, Anchor.Right, -24, Raised / 2).Size(side, side);
    }

    protected override void OnCreated()
    {
        if (Get<Control>() is { } control) control.OnStateChanged += state => IsPressed = state.HasFlag(ControlState.Pressed);
        Show();
    }
}
