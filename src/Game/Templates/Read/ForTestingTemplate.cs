using Norvel.Exercises;
using Norvel.Presentation;
using Norvel.Ui;

namespace Norvel.Templates;

/// <summary>A single text, for authors who try something out.</summary>
public sealed class ForTestingTemplate : ReadingTemplate
{
    public MultiStyleText testTxt = null!;

    public static ForTestingTemplate Build(Builder inParent)
    {
        var template = inParent.Template<ForTestingTemplate>();
        var text = template.Area.Inside().Text("Text", "", 52, 700, Look.Ink).Fill();
        text.Overflow = TextOverflow.Shrink;
        template.testTxt = text.Object.Add<MultiStyleText>();
        return template;
    }

    public static string? Missing(QuestionModel inQuestion) => inQuestion.GetFieldByType(QuizFieldsType.Text) is { HasTextA: true } ? null : "Write the text.";

    protected override void Build()
    {
        UseWholeCard();
        testTxt.SetText(Question.GetFieldByType(QuizFieldsType.Text)?.textA, MultiStyleText.KindFor(Direction), Direction);
    }

    public override void GenerateCompleted() { }
}
