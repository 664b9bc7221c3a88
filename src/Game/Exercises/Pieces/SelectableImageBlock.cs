using System.Numerics;
using Norvel.App;
using Norvel.Data;
using Norvel.Engine;
using Norvel.Ui;
using SkiaSharp;

namespace Norvel.Exercises.Pieces;

/// <summary>A picture to choose, with a caption when its field has one.</summary>
public sealed class SelectableImageBlock : SelectableBlock
{
    const float PlateEdge = 17, CaptionHeight = 76, PicturePart = 0.74f;

    static readonly SKColor Plate = new(0xFFF4F6FB);

    Box plate = null!;

    public Vector2 defaultSize = new(350);
    public Image targetImage = null!;
    public Text imageText = null!;

    public event Action<SelectableImageBlock>? OnSelect;

    public static SelectableImageBlock Build(Builder inParent)
    {
        var button = inParent.Button("Picture", Look.Paper, 38).Size(350, 350);
        var piece = button.Object.Add<SelectableImageBlock>();
        piece.plate = button.Inside().Box("Plate", Plate, 38 - PlateEdge).Untouchable();
        piece.targetImage = piece.plate.Inside().Image("Image").Untouchable();
        piece.imageText = button.Inside().Text("Caption", "", 46, 700, Look.Ink).Edge(Anchor.Bottom, CaptionHeight, PlateEdge, PlateEdge, 12);
        piece.imageText.Overflow = TextOverflow.Shrink;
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

    void Arrange()
    {
        plate.Fill(PlateEdge, PlateEdge, PlateEdge, imageText.Object.Active ? CaptionHeight + 12 : PlateEdge + Dress.Lip);
        UpdateIconSize(MathF.Min(plate.Rect.Width, plate.Rect.Height) * PicturePart);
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

    public void UpdateIconSize(float inSide) => targetImage.Size(inSide, inSide);
    public void UpdateTextFontSize(int inSize) => imageText.Size = inSize;

    protected override void Show(PieceState inState)
    {
        base.Show(inState);
        plate.Color = inState == PieceState.ToUse ? Plate : Look.Paper;
    }
}
