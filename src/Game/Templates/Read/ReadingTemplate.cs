using Norvel.Exercises;
using Norvel.Exercises.Pieces;
using Norvel.Presentation;
using Norvel.Ui;

namespace Norvel.Templates;

/// <summary>Something to read, to hear or to look at. There is nothing to answer, so it is always right.</summary>
public abstract class ReadingTemplate : TemplateBase
{
    const float Edge = 48;

    public override bool GetResult() => true;
    public override bool IsFinished() => true;
    public override void ShowCorrectAnswer() { }
    public override void RestartTemplate() { }

    /// <summary>Most pages have no question: then they begin where its text would stand.</summary>
    protected void UseWholeCard(float inTop = Edge)
    {
        if (Question is { mainQuestion: null or "", subQuestion: null or "", mainQuestionVocalId: 0, subQuestionVocalId: 0 }) Area.Rect.SetTop(inTop);
    }

    /// <summary>All that follows the first section is one, whatever its kind.</summary>
    protected IEnumerable<QuizFieldModel> Sections => Question.Fields.SkipWhile(static f => f.QFType != QuizFieldsType.ImageText);

    protected void AddSections(ReadingPage inPage, IEnumerable<QuizFieldModel> inFields, LayoutType inLayout)
    {
        foreach (var field in inFields.Where(static field => field.ShowsA))
        {
            var section = Take<TextImageBlock>(BlockName.TextImage, inPage.scrollView.Content.Object.Get<CanvasGroup>()!);
            section.Initialize(field, inLayout);
            AddVoice(field.textAVocal, section.audioAnimations);
            inPage.Add(section);
        }
    }
}
