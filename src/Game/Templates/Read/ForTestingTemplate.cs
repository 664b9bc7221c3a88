/*
 * Shows one text with an optional voice button beside it. The static Build creates both, the
 * instance Build fills them from the question's text field, and GenerateCompleted divides the
 * width between them.
 */
using Norvel.Exercises;
using Norvel.Presentation;
using Norvel.Ui;

namespace Norvel.Templates;

/// <summary>Shows a single text, for authors who want to try something out.</summary>
public sealed class ForTestingTemplate : ReadingTemplate
{
    /// <summary>
    /// The button's 80 plus a gap of 24.
    /// </summary>
    const float VoiceRoom = 104;

    public MultiStyleText testTxt = null!;
    public Button voice = null!;

    public static ForTestingTemplate Build(Builder inParent)
    {
        var template = inParent.Template<ForTestingTemplate>();
        var text = template.Area.Inside().Text("Text", "", 52, 700, Look.Ink).Fill();
        text.Overflow = TextOverflow.Shrink;
        template.testTxt = text.Object.Add<MultiStyleText>();
        template.voice = template.Area.Inside().Voice("Voice", 80);
        return template;
    }

    public static string? Missing(QuestionModel inQuestion) => inQuestion.GetFieldByType(QuizFieldsType.Text) is { SaysA: true } ? null : "Write the text.";

    protected override void Build()
    {
        UseWholeCard();
        var text = Question.GetFieldByType(QuizFieldsType.Text);
        testTxt.SetText(text?.textA, MultiStyleText.KindFor(Direction, Question.IsMath), Direction);
        BindVoice(voice, text?.textAVocal ?? 0);
    }

    public override void GenerateCompleted()
    {
        voice.At(Reading.Chapter, Anchor.Left);
        // The text gives up 104 at its reading start only while the button is active, so the voice
        // must be bound before this runs.
        testTxt.Fill(Reading.Chapter, voice.Object.Active ? VoiceRoom : 0, 0, 0, 0);
    }
}
