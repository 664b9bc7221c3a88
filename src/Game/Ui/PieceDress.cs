using SkiaSharp;

namespace Norvel.Ui;

/// <summary>What a piece of an exercise is to the pupil at this moment.</summary>
public enum PieceState
{
    /// <summary>Can be pressed or dragged.</summary>
    ToUse,
    Chosen,
    /// <summary>Lies where the pupil put it, or was typed.</summary>
    Placed,
    /// <summary>Has the keyboard.</summary>
    Typing,
    /// <summary>Was there from the beginning.</summary>
    Given,
    Right,
    Wrong,
    /// <summary>An empty place.</summary>
    Gap,
    /// <summary>The place where the held piece will land.</summary>
    Target,
    /// <summary>Follows the pointer.</summary>
    Held
}

/// <summary>One look for all pieces of all exercises: ground, frame, lip and, after validation, a tick or cross.</summary>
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

    /// <summary>So far marks above and below letters stay from the edge of a low piece: they don't touch its frame.</summary>
    public const float Frame = 6;
    const float MarkPart = 0.74f, SmallestMark = 38;

    // A text stays a text: its words have no frames.
    static readonly Colours inText = new(new SKColor(0xFFFAF6EC), new SKColor(0xFFEBE2D0), new SKColor(0xFFFAF6EC), Look.Ink, true);

    // Inside a frame the lip is paler than on a piece that can be taken away.
    static readonly SKColor inFrame = new(0xFFF1E8D5);

    PieceState state;
    Colours? own;
    Box? mark;
    Image? markGlyph;
    float startRoom;
    bool isPressed;

    public Box Face { get; internal set; } = null!;
    public Text? Label { get; set; }
    /// <summary>Height of the lip inside the frame, where the piece has one; 0 for pieces that always lie flat.</summary>
    public float Lip { get; set; } = 8;
    /// <summary>Pieces that were put somewhere lie flat there, also once they are judged.</summary>
    public bool LiesFlatWhenJudged { get; set; }
    /// <summary>A word of a text that is read first and tapped afterwards.</summary>
    public bool IsPartOfText { get; set; }
    /// <summary>Side of the tick or cross; 0 for none.</summary>
    public float MarkSize { get; set; } = 50;
    /// <summary>Small pieces carry the mark over their upper end corner, large ones inside at their end.</summary>
    public bool MarkOnCorner { get; set; }
    /// <summary>How far a mark on the corner stands over the edge. Below 0 it lies inside, and the chosen piece has one too.</summary>
    public float MarkReach { get; set; } = 14;
    /// <summary>Between the edge and the text.</summary>
    public float Margin { get; set; } = 32;
    /// <summary>Kept free before the text, for a voice button.</summary>
    public float StartRoom
    {
        get => startRoom;
        set { startRoom = value; Show(); }
    }
    /// <summary>What gives way to the mark; the label, unless there is more than that.</summary>
    public Component? Content { get; set; }

    /// <summary>What a piece needs beside the width of its content.</summary>
    public float AroundContent => 2 * Margin + StartRoom + (HasMarkInside ? MarkRoom : 0);
    /// <summary>What a mark inside takes from the content.</summary>
    public float MarkRoom => MarkSize + 10;
    bool HasMarkInside => !MarkOnCorner && mark.IsAlive() && mark.Object.Active;

    /// <summary>For places on a picture, which shows through them: those that can only be tapped aren't seen at all.</summary>
    public bool IsOnPicture { get; set; }

    /// <summary>Goes down under the finger, as buttons do.</summary>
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

    /// <summary>Colours in place of those of the state, for pieces that are told apart by them. The mark stays.</summary>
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

    /// <summary>For what a piece shows beyond its frame.</summary>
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
        // Two units of the lip stay to be seen.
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
        // The mark takes its place from the text.
        var (start, end) = (Margin + StartRoom, HasMarkInside ? Margin + MarkSize : Margin);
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

    /// <summary>What of the lip lies inside the frame: the face above it is the middle for text and mark.</summary>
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
        // A low piece is still seen beside its mark.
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
