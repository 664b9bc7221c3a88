using System.Numerics;
using Norvel.App;
using Norvel.Presentation;
using Norvel.Ui;
using Norvel.Ui.Scenery;
using SkiaSharp;

namespace Norvel.Exercises.Pieces;

/// <summary>
/// A card that forms a pair with another one. A card that is played face down shows its content only while it is chosen. Its voice is played when it
/// is chosen.
/// </summary>
public sealed class SelectableCardBlock : SelectableBlock
{
    const float Edge = 8, TextEdge = 10, PicturePart = 0.56f, SharedPart = 0.46f, Pale = 0.14f;

    Image picture = null!;
    MultiStyleText text = null!;
    Lamp back = null!;
    SceneObject content = null!;
    bool isHidden;
    SKColor? pairColor;
    IReadOnlyList<SelectableCardBlock> all = [];
    int place;

    public CardType cardType;

    public SelectableCardBlock? Partner { get; private set; }
    /// <summary>Whether the card is played face down.</summary>
    public bool CanHide { get; private set; }

    /// <summary>Only a pair of cards is right or wrong.</summary>
    public override bool IsToggle => false;

    (string text, int icon) Shown => SideOf(cardType);
    (string text, int icon) Wanted => SideOf(cardType == CardType.Origin ? CardType.Target : CardType.Origin);
    (string text, int icon) SideOf(CardType inType) => inType == CardType.Origin ? (Model!.SignA, Model.iconA) : (Model!.SignB, Model.iconB);
    int Voice => cardType == CardType.Origin ? Model!.textAVocal : Model!.textBVocal;

    public static SelectableCardBlock Build(Builder inParent)
    {
        var button = inParent.Button("Card", Look.Paper, 32).Size(323, 226);
        var card = button.Object.Add<SelectableCardBlock>();
        var face = button.Inside().Group("Above the lip");
        card.Dress = button.Get<Box>()!.AsPiece();
        card.Dress.Content = face;
        card.Dress.MarkOnCorner = true;
        card.Dress.MarkSize = 44;
        var group = face.Inside().Group("Content").Fill(Edge, Edge, Edge, Edge);
        card.content = group.Object;
        card.audioAnimations = group.Object.Add(new AudioAnimation { tweenValue = new(1.06f) });
        card.Object.Add(new StillTells { Press = card.PlayAudio });
        card.picture = group.Inside().Image("Picture").Untouchable();
        var label = group.Inside().Text("Text", "", 52, 700, Look.Ink);
        label.Overflow = TextOverflow.Shrink;
        card.text = label.Object.Add<MultiStyleText>();
        card.back = face.Inside().Add<Lamp>("Back").Size(50, 50).At(Anchor.Center);
        card.back.Style = LampLook.Card;
        card.back.Cap = LampLook.Card.Glass;
        return card;
    }

    /// <param name="inAll">The list of all cards of the question. During this call it contains only the cards before this one.</param>
    public void Assign(QuizFieldModel inField, CardType inType, LayoutType inLayout, bool hasMathExpression, IReadOnlyList<SelectableCardBlock> inAll)
    {
        (all, place) = (inAll, inAll.Count);
        cardType = inType;
        CanHide = isHidden = false;
        pairColor = null;
        Partner = null;
        Initialize(inField);
        var words = inType == CardType.Origin ? inField.textA : inField.textB;
        text.SetText(words, MultiStyleText.KindFor(inLayout, hasMathExpression), inLayout);
        text.Object.Active = !string.IsNullOrWhiteSpace(words);
        var isSpoken = words != Shown.text;
        picture.Picture = isSpoken ? Host.Pictures.Glyph("sound", Look.Lagoon) : Shown.icon > 0 ? Application.GetChapterIcon(Shown.icon) : null;
        picture.Mirrored = isSpoken && inLayout == LayoutType.RTL;
        picture.Object.Active = picture.Picture.IsAlive();
    }

    /// <summary>
    /// The letter size at which the text is drawn. Cards without a text have the largest possible value, because they are never too small.
    /// </summary>
    public float TextSize => text.Object.Active ? text.Renderer.Layout.Size : float.MaxValue;

    public void Resize(Vector2 inSize)
    {
        Rect.Size = inSize;
        // Without a text, the picture keeps a distance from the frame.
        var side = MathF.Min((text.Object.Active ? SharedPart : PicturePart) * inSize.Y, inSize.X - 2 * Edge);
        picture.Size(side, side).At(text.Object.Active ? Anchor.Top : Anchor.Center, 0, text.Object.Active ? -Edge : 0);
        text.Fill(TextEdge, picture.Object.Active ? side : 0, TextEdge);
    }

    /// <summary>Shows the card face up, for the seconds in which pupils can look at the cards but not choose any.</summary>
    public void ShowCard()
    {
        CanHide = isHidden = false;
        Show(PieceState.Given);
    }

    public void HideCard()
    {
        CanHide = true;
        Unselect();
    }

    /// <summary>Turns the card face up and plays its voice.</summary>
    public override void Select()
    {
        isHidden = false;
        base.Select();
        PlayAudio();
    }

    public override void PlayAudio()
    {
        if (Voice > 0 && !isHidden) PlayAudioWithId(Voice);
    }

    /// <summary>Clears the choice of the card and of its partner. Cards that are played face down are turned over again.</summary>
    public override void Unselect()
    {
        isHidden = CanHide;
        pairColor = null;
        base.Unselect();
        if (Partner is not { } partner) return;
        Partner = partner.Partner = null;
        partner.Unselect();
    }

    public void Connect(SelectableCardBlock inTarget, SKColor inColor)
    {
        (Partner, inTarget.Partner) = (inTarget, this);
        pairColor = inTarget.pairColor = inColor;
        Show(PieceState.Chosen);
        inTarget.Show(PieceState.Chosen);
    }

    public SKColor? PairColor => pairColor;

    /// <summary>A pair is judged once, for the card that was created first. The other card gets the same result.</summary>
    public override bool IsCorrect() => Partner?.place < place ? Partner.IsCorrect()
        : this.IsRight(all, static card => card.Partner?.place > card.place ? Pair(card.Shown, card.Partner.Shown) : null,
            all.Select(static card => card.cardType == CardType.Origin ? Pair(card.Shown, card.Wanted) : null));

    /// <summary>Returns what both cards show, always in the same order, so that it doesn't matter which card was chosen first.</summary>
    static ((string, int), (string, int))? Pair((string text, int icon) inOne, (string text, int icon) inOther) =>
        string.CompareOrdinal(inOne.text, inOther.text) is var order && (order < 0 || order == 0 && inOne.icon < inOther.icon) ? (inOne, inOther) : (inOther, inOne);

    /// <summary>Shows the card face up with a tick, in the colour of its pair.</summary>
    public void ShowAnswer()
    {
        isHidden = false;
        Show(PieceState.Right);
        Dress.Own = Paired(pairColor!.Value);
    }

    protected override void Show(PieceState inState)
    {
        base.Show(inState);
        content.Active = !isHidden;
        back.Object.Active = isHidden;
        Dress.Own = inState switch
        {
            PieceState.ToUse when isHidden => new(PlayLanguage.Subject.Face, PlayLanguage.Subject.Lip, SKColors.Transparent, SKColors.White, true),
            PieceState.Given => new(Look.Paper, Look.Paper, Look.Line, Look.Ink, false),
            PieceState.Chosen when pairColor is { } color => Paired(color),
            _ => null,
        };
    }

    static PieceDress.Colours Paired(SKColor inColor) => new(Look.Mix(Look.Paper, inColor, Pale), Look.Paper, inColor, Look.Ink, false);

    public override void ResetBlock()
    {
        CanHide = false;
        all = [];
        base.ResetBlock();
    }
}
