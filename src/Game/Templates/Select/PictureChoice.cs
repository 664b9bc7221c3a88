using Norvel.Exercises;
using Norvel.Exercises.Pieces;
using Norvel.Ui;

namespace Norvel.Templates;

/// <summary>Pictures of which one is right, or several. For another try they lie elsewhere, so that nobody learns places.</summary>
public abstract class PictureChoice : ChoiceTemplate<SelectableImageBlock>
{
    public CustomGridLayout imagesHolder = null!;

    protected bool HasCaptions => Options.Exists(static option => option.Model!.HasTextA);
    protected override bool AsksForSeveral => true;

    /// <summary>Fields without a picture are no options.</summary>
    protected static IEnumerable<QuizFieldModel> PicturesIn(IEnumerable<QuizFieldModel> inFields, QuizFieldsType inType) => inFields.Where(field => field.QFType == inType && field.HasIconA);

    /// <summary>Their voices are not heard without a tap: one of them is the answer.</summary>
    protected void OfferPictures(IEnumerable<QuizFieldModel> inPictures)
    {
        foreach (var field in inPictures)
        {
            var picture = Take<SelectableImageBlock>(BlockName.SelectableImage, imagesHolder);
            picture.Initialize(field);
            Offer(picture);
        }
    }

    public override void GenerateCompleted()
    {
        imagesHolder.layout = Direction;
        Arrange();
    }

    protected abstract void Arrange();

    public override void RestartTemplate()
    {
        base.RestartTemplate();
        imagesHolder.Glide(imagesHolder.ShuffleLayout);
    }
}
