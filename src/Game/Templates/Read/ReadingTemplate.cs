using Norvel.Exercises;
using Norvel.Exercises.Pieces;
using Norvel.Presentation;

namespace Norvel.Templates;

/// <summary>
/// The base of exercises in which pupils only read, listen or look. There is nothing to answer. The result is right unless a subclass checks that
/// pupils have read or listened.
/// </summary>
public abstract class ReadingTemplate : TemplateBase
{
    const float Edge = 48;

    public override bool GetResult() => true;
    public override bool IsFinished() => true;
    public override void ShowCorrectAnswer() { }
    public override void RestartTemplate() { }

    /// <summary>Moves the content up to where the question would stand. For pages without a question, which are the most common.</summary>
    protected void UseWholeCard(float inTop = Edge)
    {
        if (Question is { mainQuestion: null or "", subQuestion: null or "", mainQuestionVocalId: 0, subQuestionVocalId: 0 }) Area.Rect.SetTop(inTop);
    }

    /// <summary>Returns the first section and the fields after it, whatever their type. Empty ones are left out.</summary>
    protected static IEnumerable<QuizFieldModel> SectionsOf(QuestionModel inQuestion) =>
        inQuestion.Fields.SkipWhile(static f => f.QFType != QuizFieldsType.ImageText).Where(static field => field.ShowsA);

    /// <summary>Whether the page contains more than a title: a text, a picture or a voice.</summary>
    protected static bool HasPage(QuestionModel inQuestion) =>
        inQuestion.GetFieldByType(QuizFieldsType.Text) is { HasAudioA: true } || inQuestion.GetFieldByType(QuizFieldsType.Image) is { HasIconA: true }
        || inQuestion.GetFieldByType(QuizFieldsType.Paragraph) is { SaysA: true } || SectionsOf(inQuestion).Any();

    protected void BindPage(ReadingPage inPage, int inIcon = 0)
    {
        var text = Question.GetFieldByType(QuizFieldsType.Paragraph);
        inPage.Bind(inIcon, text?.textA, Direction);
        BindVoice(inPage.paragraphAudioBtn, text?.textAVocal ?? 0);
    }

    protected void AddSections(ReadingPage inPage, LayoutType inLayout)
    {
        foreach (var field in SectionsOf(Question))
        {
            var section = Take<TextImageBlock>(BlockName.TextImage, inPage.scrollView.Content.Object.Get<CanvasGroup>()!);
            section.Initialize(field, inLayout);
            AddVoice(field.textAVocal, section.audioAnimations);
            inPage.Add(section);
        }
    }
}
