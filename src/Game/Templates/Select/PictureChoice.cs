using Norvel.Exercises;
using Norvel.Exercises.Pieces;
using Norvel.Ui;

namespace Norvel.Templates;

/// <summary>
/// The base of exercises in which pupils choose one or more pictures. Another attempt shuffles the pictures, so that pupils can't just remember
/// positions.
/// </summary>
public abstract class PictureChoice : ChoiceTemplate<SelectableImageBlock>
{
    public CustomGridLayout imagesHolder = null!;

    protected bool HasCaptions => Options.Exists(static option => option.Model!.HasTextA);
    protected override bool AsksForSeveral => true;

    /// <summary>Returns the options. Fields without a picture are ignored.</summary>
    protected static IEnumerable<QuizFieldModel> PicturesIn(IEnumerable<QuizFieldModel> inFields, QuizFieldsType inType) => inFields.Where(field => field.QFType == inType && field.HasIconA);

    /// <summary>Creates the options. Their voices are not read aloud with the question, because they could give the answer away.</summary>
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
