/*
 * Puts typing fields on a picture stage and connects them with the answer checks of
 * TypingTemplate. Subclasses create themselves through Make and call BuildFields from Build. The
 * blocks are kept here to follow the stage, while their answers go into the inherited list, which
 * finishing, judging and restarting use.
 */
using Norvel.Exercises;
using Norvel.Exercises.Pieces;
using Norvel.Exercises.Stage;

namespace Norvel.Templates;

/// <summary>The base of exercises with text fields on a picture or among several. Some fields are filled from the beginning.</summary>
public abstract class WritingOnStage : TypingTemplate
{
    readonly List<InputFieldBlock> blocks = [];

    public PictureStage stage = null!;

    protected override float WritingSpeed => 0.6f;

    protected static T Make<T>(Builder inParent) where T : WritingOnStage, new()
    {
        var template = inParent.Template<T>();
        // Layout is read here, so a subclass must have it ready when its constructor ends.
        template.stage = PictureStage.Build(template.Area.Inside(), template.Layout);
        template.stage.OnFitted += template.FollowStage;
        return template;
    }

    static IEnumerable<QuizFieldModel> PlacesOf(QuestionModel inQuestion, QuizFieldsType inType) => inQuestion.GetFieldsByType(inType).Where(static field => field.HasTextA);

    /// <summary>
    /// At least one place must be left to the pupil and have text that can be typed. A question
    /// with only given places gets the message.
    /// </summary>
    protected static string? Missing(QuestionModel inQuestion, QuizFieldsType inType) =>
        !PlacesOf(inQuestion, inType).Any(static place => !place.toggleA && TypedText.CanBeTyped(place.textA)) ? "Nothing is left to write yet: add a place that isn’t “Given”." : null;

    protected void BuildFields(QuizFieldsType inType)
    {
        blocks.Clear();
        // Without a Toggle field the type is None; otherwise toggleA decides between Number and
        // Text.
        var type = Question.GetFieldByType(QuizFieldsType.Toggle) is not { } kind ? InputFieldBlockType.None : kind.toggleA ? InputFieldBlockType.Number : InputFieldBlockType.Text;
        foreach (var field in PlacesOf(Question, inType))
        {
            var block = Take<InputFieldBlock>(BlockName.InputFieldBlock, stage.Things);
            block.SetBlockType(type);
            block.Initialize(field);
            block.LieOn(stage);
            // Only given fields, those with toggleA, get a voice.
            if (field.toggleA) AddVoice(field.textAVocal, block.audioAnimations);
            blocks.Add(block);
            // Given fields are added too; IsFinished in the base class counts them as done.
            answers.Add(block.Answer);
        }
    }

    void FollowStage()
    {
        foreach (var block in blocks) block.FollowStage();
    }
}
