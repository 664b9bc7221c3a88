using System.Text.RegularExpressions;
using Norvel.App;
using Norvel.Data;
using Norvel.Engine;
using Norvel.Exercises;

namespace Norvel.Tests;

/// <summary>Screens and pieces are used again for later questions, which must look the same as on a new screen.</summary>
public partial class SequenceTests
{
    enum Form { Given, Long, Missing }

    sealed record Sample(QuestionModel Question, int Language, Form Form, string Alone);

    [Fact]
    public void EveryKindLooksTheSameAfterEveryOther()
    {
        using var app = new ExerciseApp { ExpectsErrors = true };
        Application.GetDataModel()!.chapterIconsHolder.Icons = [new IconModel(1) { sprite = app.Host.Pictures.Get("tumbo") }];
        var all = Enum.GetValues<Form>().SelectMany(form => ExerciseApp.EveryKind().Select(question => Alone(app, question, form))).OfType<Sample>();
        var kinds = all.GroupBy(static sample => sample.Question.templateId, static (_, forms) => forms.ToList()).ToList();
        // The shortest order in which every exercise kind directly follows every other one, and also itself.
        var way = kinds.SelectMany((first, place) => kinds.Skip(place).SelectMany(second => second == first ? [first] : new[] { first, second })).ToList();
        var before = kinds[0][0];
        for (var round = 0; round < 3; round++)
            foreach (var (place, forms) in way.Index())
            {
                var next = forms[(place + round) % forms.Count];
                var sizes = Play(app, next.Question, next.Language);
                if (sizes != next.Alone) Assert.Fail($"{next.Question.templateId}, {next.Form}, after {before.Question.templateId}, {before.Form}:\n{sizes}\nalone:\n{next.Alone}");
                before = next;
            }
    }

    /// <returns>Null when the question can't be played in this form.</returns>
    static Sample? Alone(ExerciseApp inApp, QuestionModel inQuestion, Form inForm)
    {
        foreach (var (place, field) in inQuestion.Fields.Index())
        {
            (field.iconA, field.iconB) = (Math.Min(field.iconA, 1), Math.Min(field.iconB, 1));
            if (inForm == Form.Given) field.toggleA = !field.toggleA;
            if (inForm == Form.Long) (field.textA, field.textB) = (Word().Replace(field.textA, "$0$0$0"), Word().Replace(field.textB, "$0$0$0"));
            if (inForm == Form.Missing && place % 2 == 1) (field.textA, field.textB, field.iconA, field.textAVocal) = ("", "", -1, 0);
        }
        // Removes all screens and pieces that could be used again.
        foreach (var idle in Application.Need<BlocksSystem>().Object.Children.Concat(Application.Need<TemplatesSystem>().Object.Children).ToList()) idle.Destroy();
        var language = inForm == Form.Long ? 1 : 10;
        var sizes = Play(inApp, inQuestion, language);
        return inApp.Errors.Count > 0 ? null : new(inQuestion, language, inForm, sizes);
    }

    /// <returns>The sizes of all pieces and of their texts, sorted, because the pieces lie in random order.</returns>
    static string Play(ExerciseApp inApp, QuestionModel inQuestion, int inLanguage)
    {
        var template = inApp.Open(inQuestion, inLanguage);
        if (inApp.Errors.Count > 0) return inApp.Errors[0];
        var sizes = template!.Object.GetAll<BlockBase>().Select(static piece => $"{piece.GetType().Name} {piece.Rect.Width:0} x {piece.Rect.Height:0}, texts {string.Join(' ', piece.Object.GetAll<Text>().Select(static text => $"{text.Layout.Size:0}"))}").Order();
        var result = string.Join('\n', sizes);
        template.ShowCorrectAnswer();
        return result;
    }

    [GeneratedRegex(@"(?<![\\/{])\b\p{L}{2,}")]
    private static partial Regex Word();
}
