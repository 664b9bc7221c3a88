using System.Text.RegularExpressions;
using Norvel.App;
using Norvel.Data;
using Norvel.Exercises;
using Norvel.Exercises.Pieces;
using Norvel.Templates;

namespace Norvel.Tests;

/// <summary>Authors are told exactly what keeps pupils from playing a question.</summary>
public partial class MissingTests
{
    /// <summary>
    /// A question with nothing missing can be solved, and isn't solved from the start. If something is missing, the game reports the same
    /// sentence as the authoring tool.
    /// </summary>
    [Fact]
    public void AQuestionIsCompleteExactlyWhenItCanBePlayed()
    {
        using var app = new ExerciseApp { ExpectsErrors = true };
        var wrong = new List<string>();
        foreach (var sample in ExerciseApp.EveryKind().ToList())
        {
            ShowPictures(app, sample);
            foreach (var (change, question) in Slips(sample).Prepend(("nothing", Copy(sample))))
            {
                var missing = TemplatesSystem.WhatIsMissing(question);
                if (change == "nothing") Assert.Null(missing);
                var template = app.Open(question);
                var found = missing != null ? app.Errors.SequenceEqual([missing]) ? null : "is played, or refused for another reason" : app.Errors.Count > 0 ? app.Errors[0] : Solve(app, template!);
                if (found != null) wrong.Add($"{question.templateId} with {change} ({missing ?? "complete"}): {found}");
            }
        }
        Assert.True(wrong.Count == 0, string.Join('\n', wrong));
    }

    /// <summary>What authors may leave out of a question, and what they may not.</summary>
    [Fact]
    public void OnlyOptionalPartsMayBeMissing()
    {
        using var app = new ExerciseApp();
        var samples = ExerciseApp.EveryKind().ToDictionary(static question => question.templateId);
        foreach (var (template, what, isComplete, change) in new (int, string, bool, Action<List<QuizFieldModel>>)[]
        {
            (110, "only the right correction", true, static fields => fields.RemoveAll(static field => field is { isChild: true, toggleA: false })),
            (110, "no mistake", false, static fields => fields.Find(static field => field is { isParent: true, toggleA: true })!.toggleA = false),
            (110, "two mistakes", false, static fields =>
            {
                var (part, correction) = (fields.Find(static field => field is { isParent: true, toggleA: false })!, fields.Last(static field => field.isChild));
                (part.toggleA, correction.toggleA, correction.parentId) = (true, true, part.id);
            }),
            (110, "a second mistake without a correction", false, static fields => fields.Find(static field => field is { isParent: true, toggleA: false })!.toggleA = true),
            (110, "a mistake that is its own right correction", false, static fields =>
            {
                var mistake = fields.Find(static field => field is { isParent: true, toggleA: true })!;
                fields.Find(field => field.toggleA && field.parentId == mistake.id)!.textA = mistake.textA + " ";
            }),
            // In the next three cases, pupils must write or sort exactly as the author did, even if that is wrong.
            (119, "a wrong result", true, static fields => fields.FindAll(static field => field.isChild)[3].textA += "1"),
            (121, "numbers in no order", true, static fields => (fields[^1].textA, fields[^2].textA) = (fields[^2].textA, fields[^1].textA)),
            (31, "a wrong sum", true, static fields => fields[0].textA = "7 + 8 =&16@"),
            (119, "no unit", true, static fields => fields.Last(static field => field.isChild).textA = ""),
            (119, "no field for the unit", true, static fields => fields.Remove(fields.Last(static field => field.isChild))),
            (119, "all given", false, static fields => fields.ForEach(static field => field.toggleA = false)),
            (31, "no wrong word", true, static fields => Empty(fields[1])),
            (15, "no wrong word", true, static fields => Empty(fields[1])),
            (1, "an answer that is only spoken", true, static fields => (fields[0].textA, fields[0].textAVocal) = ("", 205)),
            (31, "gaps with nothing but a sign of direction", false, static fields => fields[0].textA = "\u200F@\u200F&"),
            (122, "only a vowel", false, static fields => fields[0].textA = "\u064E"),
            (26, "no fields", false, static fields => fields.Clear()),
            (1, "one answer", false, static fields => fields.RemoveAll(static field => !field.toggleA)),
            (102, "two right answers", false, static fields => fields.ForEach(static field => field.toggleA = true)),
            (143, "no words", true, static fields => fields.ForEach(static field => field.textA = "")),
            (143, "a silent answer", false, static fields => fields[^1].textAVocal = 0),
            (131, "one card of each pair", false, static fields => fields.ForEach(static field => field.iconB = -1)),
            (54, "no picture that belongs to a place", false, static fields => fields.ForEach(static field => field.toggleA = false)),
            (60, "all words in their places", false, static fields => fields.ForEach(static field => field.toggleA = true)),
            (153, "no places", false, static fields => fields.RemoveAll(static field => field.isChild)),
            (100, "the same phrase again and again", false, static fields => fields.ForEach(static field => field.textA = "I eat.")),
            (125, "no wrong letter", false, static fields => Empty(fields[1])),
            (125, "only letters of the word", true, static fields => fields[1].textA = fields[0].textA),
            (39, "no correction", true, static fields => Empty(fields[1])),
            (39, "an address that can't be opened", false, static fields => fields[0].textA = "www.ecole.tn/examen"),
            (132, "only the numbers of its clues", false, static fields => fields[1].textA = fields[2].textA = "1. 2."),
            (132, "a clue that is spoken", true, static fields => (fields[1].textA, fields[2].textA, fields[2].textAVocal) = ("", "", 205)),
            (58, "only a title that is spoken", true, static fields => fields.RemoveRange(1, fields.Count - 1)),
            (58, "only a title", false, static fields => (fields[0].textAVocal, _) = (0, fields.RemoveAll(static field => field.index > 0))),
        })
        {
            var question = Copy(samples[template]);
            change(question.Fields);
            Assert.True(TemplatesSystem.WhatIsMissing(question) == null == isComplete, $"{template} with {what}");
        }
    }

    /// <summary>
    /// Authors drag these parts to their places while they try the question out, so it can be played before that. Pupils could not find the
    /// parts, so the question isn't finished.
    /// </summary>
    [Fact]
    public void WhatIsToFindOnAPictureHasToBePlaced()
    {
        using var app = new ExerciseApp();
        foreach (var question in ExerciseApp.EveryKind().Where(static question => question.templateId is 4 or 54 or 57 or 135 or 144).ToList())
        {
            Assert.Null(TemplatesSystem.WhatIsLeftToDo(question));
            var place = question.Fields[question.templateId == 57 ? 2 : 1];
            (place.xPos, place.yPos, place.groupId) = (0, 0, "0");
            Assert.Equal((true, false), (TemplatesSystem.WhatIsMissing(question) == null, TemplatesSystem.WhatIsLeftToDo(question) == null));
        }
    }

    /// <returns>The reason why the question can't be solved, or null.</returns>
    internal static string? Solve(ExerciseApp inApp, TemplateBase inTemplate)
    {
        if (inTemplate is ReadingTemplate or SelectOnImageTemplate) return null;
        if (inTemplate.IsFinished() && inTemplate.GetResult()) return "right from the start";
        if (inTemplate.Model.verificationType != TemplateVerificationType.Auto) return null;
        var right = inTemplate.Object.GetAll<SelectableBlock>().Where(static option => option.IsToggle).ToList();
        // Where pupils choose between answers, showing the right ones doesn't select them, so they are tapped.
        if (right.Count > 0) right.ForEach(inApp.Tap);
        else inTemplate.ShowCorrectAnswer();
        // The next question may use the same pieces, and a press right after this one would count as a double click.
        inApp.Pass(0.6f);
        return inTemplate.IsFinished() && inTemplate.GetResult() ? null : "nobody can solve it";
    }

    static void ShowPictures(ExerciseApp inApp, QuestionModel inQuestion) => Application.GetDataModel()!.chapterIconsHolder.Icons =
        [.. inQuestion.Fields.SelectMany(static field => new[] { field.iconA, field.iconB }).Distinct().Select(id => new IconModel(id) { sprite = inApp.Host.Pictures.Get("tumbo") })];

    static QuestionModel Copy(QuestionModel inQuestion) => Json.Read<QuestionModel>(inQuestion.ToJson());

    /// <summary>
    /// Returns copies with one change each: one field is removed or changed, all others of its type are emptied, all fields are emptied or removed,
    /// or all their switches are turned on or off.
    /// </summary>
    static IEnumerable<(string, QuestionModel)> Slips(QuestionModel inSample)
    {
        (string, QuestionModel) Slip(string inName, Action<QuestionModel> inChange)
        {
            var question = Copy(inSample);
            inChange(question);
            return (inName, question);
        }
        foreach (var (place, sample) in inSample.Fields.Index())
        {
            foreach (var (name, change) in changes)
            {
                var before = sample.ToJson();
                var (_, slip) = Slip("", question => change(question.Fields[place]));
                if (slip.Fields[place].ToJson() != before) yield return ($"{name} in field {place}", slip);
            }
            yield return Slip($"no field {place}", question => question.Fields.RemoveAt(place));
            yield return Slip($"nothing in its kind but field {place}", question => question.Fields.FindAll(field => field.type == sample.type && field.id != sample.id).ForEach(Empty));
        }
        yield return Slip("nothing in any field", static question => question.Fields.ForEach(Empty));
        yield return Slip("no field", static question => question.Fields.Clear());
        foreach (var isOn in new[] { true, false }) yield return Slip("all switches " + isOn, question => question.Fields.ForEach(field => field.toggleA = isOn));
    }

    static readonly (string, Action<QuizFieldModel>)[] changes =
    [
        ("nothing", Empty), ("no text", static field => field.textA = ""), ("a blank", static field => field.textA = " "),
        ("a sign of direction", static field => field.textA = "\u200F"), ("a sign of direction in each word", static field => field.textA = Letters().Replace(field.textA, "\u200F")),
        ("what no key types", static field => field.textA = Letters().Replace(field.textA, "°")), ("no second text", static field => field.textB = ""),
        ("no picture", static field => field.iconA = -1), ("no second picture", static field => field.iconB = -1), ("no voice", static field => field.textAVocal = 0),
        ("the other switch", static field => field.toggleA = !field.toggleA),
    ];

    [GeneratedRegex(@"[\p{L}\p{M}\d ]+")]
    private static partial Regex Letters();

    static void Empty(QuizFieldModel inField) => (inField.textA, inField.textB, inField.iconA, inField.iconB, inField.textAVocal, inField.textBVocal) = ("", "", -1, -1, 0, 0);
}
