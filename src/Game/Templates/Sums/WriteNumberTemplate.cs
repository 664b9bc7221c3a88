/*
 * Shows one field with a voice button beside it and keeps the screen keyboard open while the pupil
 * answers. Build fills the field from the question's first Text field, and GenerateCompleted then
 * sizes it and connects it to the keyboard. Typing runs Grow, which widens the field and moves the
 * button along. ShowCorrectAnswer closes the keyboard, and RestartTemplate opens it again.
 */
using Norvel.Exercises;
using Norvel.Presentation;
using Norvel.Ui;
using Norvel.Ui.Keyboard;

namespace Norvel.Templates;

/// <summary>Pupils type a single answer, mostly a number. The screen keyboard is open below the field.</summary>
public sealed class WriteNumberTemplate : TypingTemplate
{
    const float Width = 358, Height = 142, TextSize = 82;

    TypedAnswer answer = null!;

    public Button audioButton = null!;

    static VirtualKeyboardSystem Keyboards => Need<VirtualKeyboardSystem>();

    public static WriteNumberTemplate Build(Builder inParent)
    {
        var template = inParent.Template<WriteNumberTemplate>();
        var area = template.Area.Inside();
        template.answer = TypedAnswer.Build(area, "Answer", TextSize, 32, "").At(Anchor.Top).Size(Width, Height);
        template.answer.Field.Get<Box>()!.Corner = 36;
        template.answer.ServedFromBelow = true;
        template.answer.OnTyped += template.Grow;
        template.audioButton = area.Voice("Voice", 80);
        return template;
    }

    /// <summary>
    /// Build takes the Text field without a null check, so it relies on the first condition here.
    /// </summary>
    public static string? Missing(QuestionModel inQuestion) =>
        inQuestion.GetFieldByType(QuizFieldsType.Text) is not { } number || !TypedText.CanBeTyped(number.textA) ? "Write the number."
        : TypedText.FitsKeys(number.textA) ? null : "Write only the number: pupils have no keys for letters or units.";

    protected override void Build()
    {
        answer.Initialize(Question.GetFieldByType(QuizFieldsType.Text)!.textA);
        answers.Add(answer);
        BindVoice(audioButton, Question.Fields[0].textAVocal);
        // The first field's voice belongs to the button itself. Those of the other fields are
        // added with the same button's animation.
        foreach (var spoken in Question.Fields.Skip(1)) AddVoice(spoken.textAVocal, audioButton.Get<AudioAnimation>());
    }

    public override void GenerateCompleted()
    {
        // Nothing has been typed yet, so the first size and the button's place must be set here.
        Grow();
        answer.OpenKeyboard();
        Host.Keyboard.Typist = answer.Field;
    }

    void Grow()
    {
        // Clamp throws if its upper limit is below the lower one, so the area must be at least 358
        // + 240 = 598 wide.
        answer.Width(Math.Clamp(answer.PreferredWidth, Width, Area.Rect.Width - 240));
        answer.FitText();
        // The button follows the field's edge: at a width of 358 its offset is -179 - 72 = -251.
        audioButton.At(Reading.Chapter, Anchor.Top, -answer.Rect.Width / 2 - 72, -(Height - audioButton.Rect.Height) / 2);
    }

    public override void ShowCorrectAnswer()
    {
        base.ShowCorrectAnswer();
        Keyboards.CloseKeyboardDialog();
    }

    public override void RestartTemplate()
    {
        base.RestartTemplate();
        answer.OpenKeyboard();
    }

    /// <summary>Points at the field and then presses keys that don't give the right answer.</summary>
    protected override List<HandPosition> ShowHow()
    {
        // One above the keyboard's order, so that the keyboard doesn't cover the indicator.
        IPlay.Current?.OverrideIndicatorOrder(VirtualKeyboardDialog.Order + 1);
        var sample = TypedText.Sample([answer.Expected], TypedText.Digits);
        // The first step clears the field. The keys then follow in the order of GetTutorialKeys,
        // not in that of the sample, and a digit that the sample repeats is pressed once for its
        // key.
        return
        [
            new(answer.Rect.Position, answer.Clear),
            .. Keyboards.GetTutorialKeys().Where(key => sample.Contains(key.TextValue)).Select(static key => new HandPosition(key.Rect.ToWorld(key.Rect.Center), key.ButtonClicked))
        ];
    }
}
