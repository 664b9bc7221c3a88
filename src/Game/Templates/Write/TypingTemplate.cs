using Norvel.App;
using Norvel.Exercises;
using Norvel.Ui;
using Norvel.Ui.Keyboard;

namespace Norvel.Templates;

/// <summary>The base of exercises with typed answers. A subclass creates and places the fields. Everything about the answer is done here.</summary>
public abstract class TypingTemplate : TemplateBase
{
    protected readonly List<TypedAnswer> answers = [];

    /// <summary>Seconds between two letters that the tutorial types.</summary>
    protected virtual float WritingSpeed => 0.4f;

    public override bool GetResult() => answers.TrueForAll(static answer => answer.IsCorrect);
    public override bool IsFinished() => answers.TrueForAll(static answer => answer.IsGiven || !answer.IsEmpty);

    public override void HighlightAnswers(bool recheckIsCorrect)
    {
        foreach (var answer in answers) answer.Judge();
    }

    public override void ShowCorrectAnswer()
    {
        foreach (var answer in answers) answer.ShowAnswer();
    }

    public override void RestartTemplate()
    {
        foreach (var answer in answers) answer.Clear();
    }

    /// <summary>Returns what the tutorial types into each of the fields. No part of it is a right answer.</summary>
    protected virtual string SampleFor(IEnumerable<TypedAnswer> inFields) => TypedText.Sample([.. inFields.Select(static field => field.Expected)]);

    /// <summary>Points at the first field and types a sample into all fields.</summary>
    protected override List<HandPosition> ShowHow()
    {
        var fields = answers.FindAll(static answer => !answer.IsGiven);
        var sample = SampleFor(fields);
        if (fields.Count == 0 || sample.Length == 0) return [];
        var target = fields[0].Rect;
        return [new(target.ToWorld(target.Center + new System.Numerics.Vector2(0, target.Min.Y * 0.6f)), () =>
        {
            foreach (var field in fields) field.TypeSample(sample, WritingSpeed);
        })];
    }

    public override void ResetTemplate()
    {
        // The screen keyboard is attached to a field that is about to return to the pool, so it is taken back first.
        Application.GetSystem<VirtualKeyboardSystem>()?.ResetTransform();
        base.ResetTemplate();
    }

    public override void RemoveBlocks()
    {
        base.RemoveBlocks();
        answers.Clear();
    }
}
