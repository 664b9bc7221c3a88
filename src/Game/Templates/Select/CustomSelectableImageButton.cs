/*
 * Builds a square button with a picture and an optional text below it. Initialize shows or hides
 * the text, and UpdateSide then divides the square according to that, so Initialize must come
 * first. The caller chooses the side and the font size, which lets several buttons share the same
 * measures.
 */
using Norvel.Exercises;
using Norvel.Exercises.Pieces;
using Norvel.Presentation;
using Norvel.Ui;

namespace Norvel.Templates;

/// <summary>One of two answers, shown as a thumb that points up or down. Its voice is played when it is chosen.</summary>
public sealed class CustomSelectableImageButton : SelectableBlock
{
    const float PicturePart = 0.5f, TextPart = 0.32f, Edge = 12;

    public Image image = null!;
    public MultiStyleText text = null!;

    public event Action<CustomSelectableImageButton>? OnClick;

    public static CustomSelectableImageButton Build(Builder inInside, string inPicture)
    {
        var button = inInside.Button(inPicture, Look.Paper, 38);
        var piece = button.Object.Add<CustomSelectableImageButton>();
        piece.image = button.Inside().Image("Image", inInside.Host.Pictures.Get(inPicture)).Untouchable();
        var words = button.Inside().Text("Text", "", 50, 700, Look.Ink);
        words.Overflow = TextOverflow.Shrink;
        piece.text = words.Object.Add<MultiStyleText>();
        piece.Dress = button.Get<Box>()!.AsPiece(words);
        piece.Dress.MarkOnCorner = true;
        piece.Dress.MarkSize = 56;
        piece.Dress.MarkReach = -10;
        piece.Object.Add(new StillTells { Press = piece.PlayAudio });
        // The picture is the target of the voice animation, so it moves while the button and its
        // text keep their size.
        piece.audioAnimations = button.Object.Add(new AudioAnimation { tweenTarget = piece.image.Rect, tweenValue = new(1.15f) });
        return piece;
    }

    public override void Initialize(QuizFieldModel inQuizFieldModel)
    {
        base.Initialize(inQuizFieldModel);
        // UpdateSide reads this state to choose between the layout with a text and the one
        // without.
        text.Object.Active = inQuizFieldModel.HasTextA;
        text.Show(inQuizFieldModel, Reading.Chapter.Layout);
    }

    /// <param name="inTextWidth">The largest width of the text.</param>
    public void UpdateSide(float inSide, float inTextWidth, float inFontSize)
    {
        this.Size(inSide, inSide);
        var hasText = text.Object.Active;
        // With a side of 200 and a text, the picture is 100 wide and raised by 32, half the height
        // of the text strip of 64. Without a text it is 148 wide and stays in the middle, apart
        // from the lip.
        var picture = inSide * (hasText ? PicturePart : 0.74f);
        image.Size(picture, picture).At(Anchor.Center, 0, hasText ? inSide * TextPart / 2 : Dress.Lip / 2);
        text.SetFontSize(Math.Clamp(inFontSize, 26, 70));
        // The text may be narrower than the button but never wider, and keeps 12 free on both
        // sides.
        text.Size(MathF.Min(inTextWidth, inSide) - 2 * Edge, inSide * TextPart).At(Anchor.Bottom, 0, Edge + Dress.Lip / 2);
    }

    public override void Select()
    {
        base.Select();
        PlayAudio();
    }

    protected override void RaiseTap() => OnClick?.Invoke(this);
    protected override void ForgetListeners() => OnClick = null;
}
