/*
 * Lets pupils write a free answer and afterwards compare it with a model answer, if the question
 * has one. Build fills in the text, picture and voice, and GenerateCompleted arranges them and
 * gives the field the focus. Which parts are visible is kept in their Active flags: Open and
 * ShowCorrectAnswer set these, and Arrange reads them, so Arrange has to run after each change.
 */
using System.Numerics;
using Norvel.Exercises;
using Norvel.Presentation;
using Norvel.Ui;

namespace Norvel.Templates;

/// <summary>An answer in the pupil's own words, which only the pupil judges.</summary>
public sealed class WriteExplanationTemplate : TemplateBase
{
    const float Between = 50, Below = 26, VoiceRoom = 84, MostText = 170, OwnHeight = 149, SecondsPerLetter = 0.2f;

    CanvasGroup column = null!;
    TypedAnswer answer = null!;
    ModelAnswer model = null!;

    public PictureFrame templateImage = null!;
    public MultiStyleText paragraph = null!;
    public Button audioButton = null!;

    public static WriteExplanationTemplate Build(Builder inParent)
    {
        var template = inParent.Template<WriteExplanationTemplate>();
        template.templateImage = PictureFrame.Build(template.Area.Inside());
        template.column = template.Area.Inside().Group("Column");
        var inside = template.column.Inside();
        template.audioButton = inside.Voice("Voice");
        var text = inside.Text("About", "", 46, 700, Look.Ink);
        text.Overflow = TextOverflow.Shrink;
        template.paragraph = text.Object.Add<MultiStyleText>();
        template.answer = TypedAnswer.BuildLong(inside, "Answer");
        template.model = ModelAnswer.Build(inside, "Model");
        return template;
    }

    protected override void Build()
    {
        var about = Question.GetFieldByType(QuizFieldsType.Text);
        var reading = Reading.Chapter;
        paragraph.Object.Active = about?.HasTextA == true;
        paragraph.SetText(about?.textA, MultiStyleText.KindFor(reading.Layout, Question.IsMath), reading.Layout);
        paragraph.SetAlignment(reading.Of(TextAnchor.UpperLeft));
        BindVoice(audioButton, about?.textAVocal ?? 0);
        // There is no expected answer to compare with, so GetResult only asks whether something
        // was written.
        answer.Initialize("");
        answer.Field.Placeholder!.Value = PlayLanguage.Text("WriteHere");
        Open();
    }

    public override void GenerateCompleted()
    {
        Arrange();
        Host.Keyboard.Typist = answer.Field;
        answer.Field.Focus();
    }

    void Arrange()
    {
        var (reading, room) = (Reading.Chapter, Area.Rect.Size);
        // The picture gets at most a square as high as the area. Without a picture, the column
        // below starts at the edge.
        var hasPicture = templateImage.Show(Question.GetFieldByType(QuizFieldsType.Image)?.iconA ?? 0, new Vector2(room.Y));
        templateImage.At(reading, Anchor.Left);
        column.Fill(reading, hasPicture ? templateImage.Rect.Width + Between : 0, 0, 0, 0);
        // The column needs its width first, because the height of the text is measured inside it.
        var top = ArrangeText(reading);
        if (!model.Object.Active)
        {
            answer.Fill(0, top, 0, 0);
            return;
        }
        // With top at 96, the pupil's answer takes 96 to 245 and the model answer starts at 271.
        if (answer.Object.Active)
        {
            answer.Edge(Anchor.Top, OwnHeight, inDistance: top);
            top += OwnHeight + Below;
        }
        model.Fill(0, top, 0, 0);
        // Examples can't be empty here: the model is only made active when there is at least one.
        model.Show(Examples[0].textA, Question.IsMath);
    }

    /// <returns>The distance from the upper edge to the answer.</returns>
    float ArrangeText(Reading inReading)
    {
        var (hasVoice, height) = (audioButton.Object.Active, 0f);
        if (paragraph.Object.Active)
        {
            // The text first gets its width and the greatest height, so that its preferred height
            // can be measured. Then it shrinks to that height, at most 170.
            paragraph.Edge(inReading, Anchor.Top, MostText, hasVoice ? VoiceRoom : 0, 0);
            height = MathF.Min(MostText, paragraph.Renderer.PreferredHeight);
            paragraph.Edge(inReading, Anchor.Top, height, hasVoice ? VoiceRoom : 0, 0);
        }
        if (!hasVoice) return height > 0 ? height + Below : 0;
        // This is the height of one line, by which the button is centred on the first line.
        // Math.Max avoids a division by zero if the text has no lines.
        var line = height / Math.Max(1, paragraph.Renderer.Layout.LineCount);
        audioButton.At(inReading, Anchor.UpperLeft, -12, height > 0 ? (audioButton.Rect.Height - line) / 2 : 12);
        // The button needs at least 64 even beside a short text: a height of 40 returns 64 + 26 =
        // 90.
        return MathF.Max(height, 64) + Below;
    }

    public override bool IsFinished() => !answer.IsEmpty;
    public override bool GetResult() => IsFinished();
    public override string UnfinishedTextId => "PlayNotFinished";
    public override string GetUserAnswer() => answer.Value;

    /// <summary>Shows the author's answer. What the pupil wrote stays visible.</summary>
    public override void ShowCorrectAnswer()
    {
        answer.Field.ReadOnly = true;
        Host.Keyboard.Focus(null);
        model.Object.Active = Examples.Count > 0;
        // An empty answer makes room for the model. Without a model it stays, so that the column
        // isn't blank.
        answer.Object.Active = !answer.IsEmpty || !model.Object.Active;
        Arrange();
    }

    public override void RestartTemplate()
    {
        answer.Clear();
        Open();
        // Open has hidden the model, so the field gets the whole height again.
        Arrange();
        answer.Field.Focus();
    }

    void Open()
    {
        answer.Field.ReadOnly = model.Object.Active = false;
        answer.Object.Active = true;
    }

    public override void PlayTutorial()
    {
        base.PlayTutorial();
        // Anything that the pupil types during the tutorial would be lost, so the field loses the focus.
        Host.Keyboard.Focus(null);
    }

    protected override List<HandPosition> ShowHow() => [new(LowerEdge(answer), () => answer.TypeSample(PlayLanguage.Text("WriteSample"), SecondsPerLetter))];
}
