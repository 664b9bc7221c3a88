using System.Numerics;
using Norvel.Exercises;
using Norvel.Exercises.Pieces;
using Norvel.Ui;

namespace Norvel.Templates;

/// <summary>
/// The base of exercises with options about a picture, which stands where reading begins. The options take the remaining space. The picture may be
/// missing.
/// </summary>
public abstract class ChoiceBesidePicture<T> : ChoiceTemplate<T> where T : SelectableBlock
{
    const float Between = 48, WidestPicture = 560;

    CanvasGroup rest = null!;

    public PictureFrame targetImage = null!;
    public CustomGridLayout optionsHolder = null!;

    protected static TTemplate Build<TTemplate>(Builder inParent) where TTemplate : ChoiceBesidePicture<T>, new()
    {
        var template = inParent.Template<TTemplate>();
        var area = template.Area.Inside();
        template.targetImage = PictureFrame.Build(area);
        template.rest = area.Group("Rest");
        template.optionsHolder = template.rest.Inside().Add<CustomGridLayout>("Options").Fill();
        return template;
    }

    public override void GenerateCompleted() => optionsHolder.layout = Direction;

    /// <returns>The space for the options.</returns>
    protected Vector2 PlacePicture(float inHeight, float inUp = 0)
    {
        var (reading, area) = (Reading.Chapter, Area.Rect.Size);
        var hasPicture = targetImage.Show(Question.GetFieldByType(QuizFieldsType.Image)?.iconA ?? 0, new Vector2(WidestPicture, Math.Clamp(inHeight, 100, area.Y)));
        var free = hasPicture ? MathF.Max(0, area.Y - targetImage.Rect.Height) / 2 : 0;
        targetImage.At(reading, Anchor.Left, 0, Math.Clamp(inUp, -free, free));
        rest.Fill(reading, hasPicture ? targetImage.Rect.Width + Between : 0, 0, 0, 0);
        return rest.Rect.Size;
    }
}
