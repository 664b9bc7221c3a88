using System.Numerics;
using Norvel.Ui;
using SkiaSharp;

namespace Norvel.Exercises.Pieces;

/// <summary>
/// One of two pieces that pupils join by a line. Lines begin at origins, which have a filled socket, and end at targets. A piece has at most one
/// partner.
/// </summary>
public abstract class JoinableBlock : BlockBase
{
    const float FullSocket = 46, JoinedSocket = 40, HollowSocket = 42, Reach = 92;

    static readonly SKColor hollowFrame = new(0xFFD8CBAF);

    Box socket = null!, reach = null!;
    CurvedLineRenderer? line;
    JoinableBlock? home;
    IReadOnlyList<JoinableBlock> origins = [];

    public LineStart Start { get; private set; } = null!;
    public ConnectType Type { get; private set; }
    public JoinableBlock? Partner { get; private set; }
    public bool IsConnected => Partner != null;
    public int FieldId => Model?.id ?? 0;
    /// <summary>The socket, where the line meets the piece.</summary>
    public RectTransform Slot => socket.Rect;

    /// <summary>Creates a piece and the button that covers it. The caller defines how the button looks.</summary>
    protected static T Make<T>(Builder inParent, string inName, float inCorner, out Button outFace) where T : JoinableBlock, new()
    {
        var piece = inParent.Add<T>(inName);
        piece.Start = piece.Object.Add<LineStart>();
        // Half of the socket lies outside the piece. The invisible box extends the touch area around it.
        piece.reach = piece.Inside().Box("Reach", default).Size(Reach, Reach);
        outFace = piece.Inside().Button("Face", Look.Paper, inCorner).Fill();
        outFace.TakesFocus = false;
        piece.socket = piece.Inside().Box("Socket", Look.Sun).Untouchable();
        return piece;
    }

    /// <param name="inLine">The line that begins at this piece; null for targets.</param>
    public void Assign(QuizFieldModel inField, ConnectType inType, CurvedLineRenderer? inLine)
    {
        Initialize(inField);
        (Type, line) = (inType, inLine);
        Start.Enabled = reach.Hittable = inType == ConnectType.Origin;
        Release();
    }

    /// <param name="inPlace">The middle of one edge of the piece, as a fraction of its size from the lower left corner. The line leaves that edge at
    /// a right angle.</param>
    protected void PlaceSocket(Vector2 inPlace)
    {
        line?.axis = inPlace.X == 0.5f ? Axis.Horizontal : Axis.Vertical;
        foreach (var rect in (ReadOnlySpan<RectTransform>)[Slot, reach.Rect])
        {
            rect.AnchorMin = rect.AnchorMax = inPlace;
            rect.AnchoredPosition = Vector2.Zero;
        }
    }

    /// <param name="inHome">The target with which this piece belongs.</param>
    /// <param name="inOrigins">The origins of all pairs.</param>
    public void BelongsTo(JoinableBlock inHome, IReadOnlyList<JoinableBlock> inOrigins) => (home, origins) = (inHome, inOrigins);

    /// <summary>What the piece shows. Pieces with equal values are interchangeable.</summary>
    protected (int icon, string text) Shown { get; set; }

    public void Connect(JoinableBlock inTarget)
    {
        Disconnect();
        inTarget.Disconnect();
        (Partner, inTarget.Partner) = (inTarget, this);
        EndLineAt(inTarget.Slot);
        Show(PieceState.Placed);
    }

    public void Disconnect()
    {
        if (Partner is not { } partner) return;
        Partner = partner.Partner = null;
        Release();
        partner.Release();
    }

    void Release()
    {
        line?.SetVisibility(false);
        Dye(PieceState.ToUse);
    }

    /// <summary>Shows the line from this piece to another rectangle, whose movements it follows.</summary>
    public void EndLineAt(RectTransform inEnd)
    {
        if (line == null) return;
        line.SetTargets(Slot, inEnd);
        line.SetVisibility(true);
        line.DrawLine();
    }

    /// <summary>Moves the line in front of the pieces while the pupil draws it.</summary>
    public void DrawLineIn(Component inHolder, RectTransform inEnd)
    {
        line?.Object.SetParent(inHolder.Object);
        EndLineAt(inEnd);
    }

    /// <summary>Ends the drawing of the line: it connects the piece with its partner, or is hidden if there is none.</summary>
    public void RestLine(Component inHolder)
    {
        line?.Object.SetParent(inHolder.Object);
        if (Partner != null) EndLineAt(Partner.Slot);
        else line?.SetVisibility(false);
    }

    /// <summary>Highlights the piece while a line that is being drawn would end here.</summary>
    public void ShowTarget(bool inIsTarget) => Dye(inIsTarget ? PieceState.Target : IsConnected ? PieceState.Placed : PieceState.ToUse);

    /// <summary>Judges an origin together with its partner. For targets, the result is always false.</summary>
    public override bool IsCorrect() => this.IsRight(origins, static origin => origin.With(origin.Partner), origins.Select(static origin => origin.With(origin.home)));

    ((int, string) origin, (int, string) target)? With(JoinableBlock? inTarget) => inTarget == null ? null : (Shown, inTarget.Shown);

    public override void SetColor() => Show(IsCorrect() ? PieceState.Right : PieceState.Wrong);

    void Show(PieceState inState)
    {
        Dye(inState);
        Partner?.Dye(inState);
    }

    void Dye(PieceState inState)
    {
        Dress.State = inState;
        var colour = inState switch
        {
            PieceState.Placed => Look.Lagoon,
            PieceState.Right => Look.Leaf,
            PieceState.Wrong => Look.Coral,
            _ => Look.Sun
        };
        line?.SetLineColor(colour);
        var isHollow = Type == ConnectType.Target && inState is PieceState.ToUse or PieceState.Target;
        var side = isHollow ? HollowSocket : inState == PieceState.ToUse ? FullSocket : JoinedSocket;
        Slot.SizeDelta = new Vector2(side);
        socket.Corner = side / 2;
        socket.Color = isHollow ? SKColors.White : colour;
        socket.Border = isHollow ? 6 : 5;
        socket.BorderColor = isHollow ? hollowFrame : SKColors.White;
    }

    public override void ResetBlock()
    {
        Partner = home = null;
        line = null;
        origins = [];
        Start.ClearListeners();
    }
}
