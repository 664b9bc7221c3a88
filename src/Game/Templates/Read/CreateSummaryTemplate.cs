/*
 * Lays out a summary as a title bar above a scrolling page of sections. The static Build creates
 * both once; the instance Build fills them from the question, and GenerateCompleted then sets
 * sizes and positions. The layout field carries the reading direction between these two steps.
 */
using Norvel.Exercises;
using Norvel.Ui;

namespace Norvel.Templates;

/// <summary>A summary: a title and, section by section, what pupils should remember.</summary>
public sealed class CreateSummaryTemplate : ReadingTemplate
{
    const float TitleSize = 52, Picture = 160, TextSize = 44;

    LayoutType layout;

    public PageHead head = null!;
    public ReadingPage page = null!;

    public static CreateSummaryTemplate Build(Builder inParent)
    {
        var template = inParent.Template<CreateSummaryTemplate>();
        template.head = PageHead.Build(template.Area.Inside());
        template.page = ReadingPage.Build(template.Area.Inside(), "Page").Fill(0, PageHead.Height, 0, 0);
        return template;
    }

    public static string? Missing(QuestionModel inQuestion) => SectionsOf(inQuestion).Any() ? null : "Write a section or choose its picture: a title alone sums up nothing.";

    protected override void Build()
    {
        UseWholeCard(0);
        // The author defines the reading direction, whatever the language of the chapter.
        layout = Question.GetFieldByType(QuizFieldsType.Toggle) is { toggleA: true } ? LayoutType.RTL : LayoutType.LTR;
        var title = Question.GetFieldByType(QuizFieldsType.Text);
        head.SetTitle(title?.textA, layout);
        BindVoice(head.titleAudioBtn, title?.textAVocal ?? 0);
        // Icon 0 and empty text leave only sections on the page. Bind also clears the sections of
        // the previous question, so it must run before AddSections.
        page.Bind(0, "", layout);
        AddSections(page, layout);
    }

    public override void GenerateCompleted()
    {
        head.Arrange(new Reading(layout), TitleSize);
        // The first 0 hides the main picture. Growth starts at 150%, so 44 becomes 66, and drops
        // by 10% until the page fits.
        page.Arrange(new Reading(layout), 0, 0, Picture, TextSize, inGrows: true);
    }
}
