using System.Numerics;
using Norvel.App;
using Norvel.Ui;
using SkiaSharp;

namespace Norvel.Exercises.Pieces;

/// <summary>A picture that pupils can choose, with a caption if its field has one.</summary>
public sealed class SelectableImageBlock : SelectableBlock
{
    const float PlateEdge = 17, CaptionHeight = 76, PicturePart = 0.74f, SmallestSide = 100;

    static readonly SKColor plain = new(0xFFF4F6FB);

    Box plate = null!;
    SKColor ground = plain;

    public Vector2 defaultSize = new(350);
    public Image targetImage = null!;
    public Text imageText = null!;

    public event Action<SelectableImageBlock>? OnSelect;

    public static SelectableImageBlock Build(Builder inParent)
    {
        var button = inParent.Button("Picture", Look.Paper, 38).Size(350, 350);
        var piece = button.Object.Add<SelectableImageBlock>();
        piece.plate = button.Inside().Box("Plate", plain, 38 - PlateEdge).Untouchable();
        piece.targetImage = piece.plate.Inside().Image("Image").Untouchable();
        piece.imageText = button.Inside().Text("Caption", "", 46, 700, Look.Ink).Edge(Anchor.Bottom, CaptionHeight, 12, 12, 12);
        piece.imageText.Overflow = TextOverflow.Shrink;
        piece.imageText.Mode = TextMode.Math;
        piece.Dress = button.Get<Box>()!.AsPiece(piece.imageText);
        piece.Dress.MarkOnCorner = true;
        piece.Dress.MarkSize = 56;
        piece.Dress.MarkReach = -10;
        return piece;
    }

    public void SelectImageBlock() => OnSelect?.Invoke(this);
    protected override void RaiseTap() => SelectImageBlock();
    protected override void ForgetListeners() => OnSelect = null;

    public override void Initialize(QuizFieldModel inQuizFieldModel)
    {
        base.Initialize(inQuizFieldModel);
        imageText.Value = inQuizFieldModel.textA;
        imageText.Object.Active = inQuizFieldModel.HasTextA;
        targetImage.Picture = Application.GetChapterIcon(inQuizFieldModel.iconA);
        Rect.Size = defaultSize;
        Arrange();
    }

    /// <summary>Sets the colour behind the picture while it isn't chosen; null for the neutral colour.</summary>
    public void Dye(SKColor? inGround)
    {
        ground = inGround ?? plain;
        Show(Dress.State);
    }

    /// <summary>Sets the size of the square picture. If there are captions, the piece is higher to hold one.</summary>
    public void UpdateSide(float inSide, bool inHasCaptions, float inHighest = float.MaxValue)
    {
        var below = inHasCaptions ? CaptionHeight : Dress.Lip;
        var side = MathF.Max(MathF.Min(inSide, inHighest - below), SmallestSide);
        Rect.Size = new Vector2(side, side + below);
        Arrange();
    }

    void Arrange()
    {
        plate.Fill(PlateEdge, PlateEdge, PlateEdge, imageText.Object.Active ? CaptionHeight + 12 : PlateEdge + Dress.Lip);
        UpdateIconSize(PlateSide);
    }

    public void Resize(float inLess)
    {
        Rect.Size = defaultSize - new Vector2(inLess);
        Arrange();
    }

    public void UpdateWidth(float inWidth)
    {
        Rect.Width = inWidth;
        Arrange();
    }

    public void UpdateHeight(float inHeight)
    {
        Rect.Height = inHeight;
        Arrange();
    }

    float PlateSide => MathF.Min(plate.Rect.Width, plate.Rect.Height);

    /// <summary>Sets the size of the picture, but not of the ground behind it. The picture takes 74 % of the given length, at most the whole ground.</summary>
    public void UpdateIconSize(float inSide)
    {
        var side = MathF.Min(MathF.Max(inSide, SmallestSide) * PicturePart, PlateSide);
        targetImage.Size(side, side);
    }

    public void UpdateTextFontSize(int inSize) => imageText.Size = inSize;

    public override void ResetBlock()
    {
        base.ResetBlock();
        Dye(null);
    }

    protected override void Show(PieceState inState)
    {
        base.Show(inState);
        plate.Color = inState == PieceState.ToUse ? ground : Look.Paper;
    }
}
