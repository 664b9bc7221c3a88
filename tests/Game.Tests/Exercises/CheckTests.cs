using System.Text.Json;
using System.Text.Json.Nodes;
using Norvel.App;
using Norvel.Content.Building;
using Norvel.Data;
using Norvel.Exercises;
using Norvel.Exercises.Pieces;
using Norvel.Exercises.Stage;
using Norvel.Templates;

namespace Norvel.Tests;

/// <summary>The check of course files must report every question that pupils could not play.</summary>
public class CheckTests
{
    const string Chapter = "course/999-careless.json";
    const int MostQuestions = 99;

    static readonly string content = Repository.PathOf("content");
    static readonly JsonDocumentOptions reading = new() { CommentHandling = JsonCommentHandling.Skip, AllowTrailingCommas = true };

    /// <summary>Tries many copies of one question of every kind. Each copy has all fields or only the first ones, and one mistake.</summary>
    [Fact]
    public void QuestionsWithoutAReportedFaultCanBePlayed()
    {
        var samples = Directory.GetFiles(Path.Combine(content, "course")).Order(StringComparer.Ordinal)
            .SelectMany(static file => JsonNode.Parse(File.ReadAllText(file), null, reading)!["exercises"]?.AsArray() ?? [])
            .SelectMany(static exercise => exercise!["questions"]!.AsArray()).DistinctBy(static question => (string)question!["kind"]!).ToList();
        var careless = samples.SelectMany(static sample => Beginnings(sample!["fields"]!.AsArray()).SelectMany(Slips).DistinctBy(static fields => fields.ToJsonString()).Select(fields => new JsonObject { ["kind"] = (string)sample["kind"]!, ["ask"] = "?", ["fields"] = fields })).ToList();
        using var app = new ExerciseApp { ExpectsErrors = true };
        var unnamed = new List<string>();
        foreach (var (source, question) in Unnamed(careless))
        {
            var template = Open(app, question);
            if (app.Errors.Count == 0 && MissingTests.Solve(app, template!) is { } why) app.Errors.Add(why);
            if (app.Errors.Count > 0) unnamed.Add($"{app.Errors[0]}: {source.ToJsonString()}");
        }
        Assert.True(unnamed.Count == 0, string.Join('\n', unnamed));
    }

    /// <summary>A stored position of (0, 0) means that the part was never placed. So the middle is stored as a point right beside it.</summary>
    [Fact]
    public void APartInTheMiddleOfAPictureStaysThere()
    {
        using var app = new ExerciseApp { ExpectsErrors = true };
        var source = JsonNode.Parse("""{ "kind": "WriteOnPicture", "ask": "Write.", "fields": ["farm-yard", false, { "text": "cow", "at": "0 0" }, { "text": "hen", "at": "-260 -120" }, { "text": "barn", "at": "260 -120" }] }""")!;
        app.Open(Unnamed([source.AsObject()]).Single().question);
        Assert.Contains(app.Host.Scenes.Active.GetAll<StagePlace>(), static place => place.Center.Length() < 2);
    }

    /// <summary>Characters that separate the pieces of a stored text can't be part of a piece.</summary>
    [Fact]
    public void EveryCharacterIsReportedOrStaysInItsWord()
    {
        const string Signs = "!\"#$%&'()*+,-./:;<=>?@\\^_`{}~€£°²«»";
        (string kind, string text, string rest)[] kinds =
        [
            ("CompleteParagraphByWriting", "The lxe [cxt] sits.", ""), ("CompleteParagraphBySentence", "The lxe [cxt] sits.", "dxg | sun"), ("SelectWord", "The lxe [cxt] sits.", ""),
            ("DisassembleSentence", "The lxe cxt sits.", ""), ("InstallPhrase", "The lxe cxt sits.", "dxg | sun"),
        ];
        var questions = from kind in kinds
                        from sign in Signs.Prepend('x')
                        let fields = new[] { kind.text, kind.rest }.Where(static text => text.Length > 0).Select(text => (JsonNode)text.Replace('x', sign))
                        select new JsonObject { ["kind"] = kind.kind, ["ask"] = "?", ["fields"] = new JsonArray([.. fields]) };
        var expected = new Dictionary<string, string>();
        var torn = new List<string>();
        foreach (var (source, question) in Unnamed([.. questions]))
        {
            var kind = (string)source["kind"]!;
            var pieces = string.Join(' ', question.Fields.SelectMany(field => field.QFType == QuizFieldsType.DecoysGenerator ? WordGaps.ReadDecoys(field) : WordGaps.ReadWords(field.textA, field.audioData, question.templateId is 15 or 49))
                .Select(static piece => $"{piece.TextValue}:{piece.AudioId > 0}"));
            var sign = ((string)source["fields"]![0]!)[5];
            if (sign == 'x') expected[kind] = pieces;
            else if (pieces != expected[kind].Replace('x', sign)) torn.Add($"{source.ToJsonString()}: {pieces}");
        }
        Assert.Equal(kinds.Length, expected.Count);
        Assert.True(torn.Count == 0, string.Join('\n', torn));
    }

    /// <summary>Opens a question. Every field gets the same picture, because only its presence matters.</summary>
    static TemplateBase? Open(ExerciseApp inApp, QuestionModel inQuestion)
    {
        Application.GetDataModel()!.chapterIconsHolder.Icons = [.. inQuestion.Fields.SelectMany(static field => new[] { field.iconA, field.iconB }).Distinct().Select(id => new IconModel(id) { sprite = inApp.Host.Pictures.Get("tumbo") })];
        return inApp.Open(inQuestion);
    }

    /// <summary>Returns the questions in which the check finds no fault, in the form that is played.</summary>
    static IEnumerable<(JsonObject source, QuestionModel question)> Unnamed(List<JsonObject> inQuestions)
    {
        var folder = Directory.CreateTempSubdirectory("content").FullName;
        try
        {
            foreach (var file in Directory.GetFiles(content, "*.json")) File.Copy(file, Path.Combine(folder, Path.GetFileName(file)));
            Directory.CreateDirectory(Path.Combine(folder, "course"));
            var exercises = inQuestions.Chunk(MostQuestions).Select(static part => new JsonObject { ["questions"] = new JsonArray([.. part.Select(static question => question.DeepClone())]) });
            var chapter = new JsonObject { ["year"] = "Year 3", ["subject"] = "English", ["group"] = "Reading", ["title"] = "Careless", ["picture"] = "star", ["exercises"] = new JsonArray([.. exercises]) };
            File.WriteAllText(Path.Combine(folder, Chapter), chapter.ToJsonString());
            var first = new CourseBuilder(folder);
            first.Build();
            // The check also reports texts without a recording. An author would have them recorded, so the second check has clips for them.
            Directory.CreateDirectory(Path.Combine(folder, "clips"));
            File.WriteAllLines(Path.Combine(folder, "clips", "clips.txt"), first.Voices.Missing.Select(static (clip, place) => $"{place + 1}\t{clip.Language}\t{clip.Text}"));
            var builder = new CourseBuilder(folder);
            var course = builder.Build();
            var named = builder.Faults.Found.Where(static fault => fault.File == Chapter).Select(static fault => fault.Sentence[..fault.Sentence.IndexOf(':')]).ToHashSet();
            var built = course.chapters.Single().exercises;
            foreach (var (place, source) in inQuestions.Index())
            {
                var (exercise, question) = (place / MostQuestions, place % MostQuestions);
                if (!named.Contains($"exercise {exercise + 1}, question {question + 1}"))
                    yield return (source, ExerciseApp.Read(JsonSerializer.Serialize(built[exercise].questions[question], Content.Json.Output)));
            }
        }
        finally
        {
            Directory.Delete(folder, true);
        }
    }

    static IEnumerable<JsonArray> Beginnings(JsonArray inList) => Enumerable.Range(1, inList.Count).Select(count => new JsonArray([.. inList.Take(count).Select(static item => item?.DeepClone())]));

    /// <summary>Returns copies with one mistake each: a part is missing, empty, written differently or marked differently.</summary>
    static IEnumerable<JsonNode> Slips(JsonNode inNode)
    {
        switch (inNode)
        {
            case JsonArray list:
                // The author has copied the first part and not changed the copies yet.
                yield return new JsonArray([.. list.Select(_ => list[0]?.DeepClone())]);
                // Texts that consist of numbers contain no words that could be spoken.
                yield return new JsonArray([.. list.Select(static (item, place) => item?.GetValueKind() == JsonValueKind.String && place > 0 ? ((string)item!).StartsWith("* ", StringComparison.Ordinal) ? "* " + place : $"{place}" : item?.DeepClone())]);
                for (var i = 0; i < list.Count; i++)
                {
                    yield return new JsonArray([.. list.Where((_, place) => place != i).Select(static item => item?.DeepClone())]);
                    yield return new JsonArray([.. list.Select((item, place) => place == i ? null : item?.DeepClone())]);
                    foreach (var slip in list[i] is { } item ? Slips(item) : [])
                    {
                        var copy = list.DeepClone().AsArray();
                        copy[i] = slip;
                        yield return copy;
                    }
                }
                break;
            case JsonObject thing:
                foreach (var (key, value) in thing)
                    foreach (var slip in Slips(value!).Prepend(null))
                    {
                        var copy = thing.DeepClone().AsObject();
                        if (slip == null) copy.Remove(key);
                        else copy[key] = slip;
                        yield return copy;
                    }
                break;
            case JsonValue value when value.GetValueKind() == JsonValueKind.String:
                var text = value.GetValue<string>();
                string[] slips = ["", " ", "cat", "[cat]", "cat = dog", ".", text[..(text.Length / 2)], text.Replace("[", "").Replace("]", ""), text.StartsWith("* ", StringComparison.Ordinal) ? text[2..] : "* " + text];
                foreach (var slip in slips.Distinct().Where(slip => slip != text)) yield return slip;
                break;
            case JsonValue value when value.GetValueKind() is JsonValueKind.True or JsonValueKind.False:
                yield return !value.GetValue<bool>();
                break;
        }
    }
}
