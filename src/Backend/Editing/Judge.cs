extern alias game;
using System.Text.Json;
using game::Norvel.Exercises;
using Game = game::Norvel.Data;

namespace Norvel.Backend.Editing;

/// <summary>
/// Notes in the stored questions whether they are complete, which means that pupils can play and solve them. The game's own rule decides, as on the
/// author's screen. This is the only class of the back-end that uses the game.
/// </summary>
static class Judge
{
    /// <summary>Call this after each change of questions or their fields. The condition is constant SQL.</summary>
    public static void Update(Db inDb, string inCondition, object? inValues = null)
    {
        var questions = inDb.Query<Question>($"SELECT * FROM questions WHERE {inCondition}", inValues);
        var fields = inDb.Query<Field>($"SELECT * FROM fields WHERE questionId IN (SELECT id FROM questions WHERE {inCondition}) ORDER BY [index], id", inValues)
            .ToLookup(field => field.questionId);
        var settings = Documents.One(inDb, Documents.Settings, 0)?.Text ?? "{}";
        foreach (var question in questions)
            question.fields = [.. fields[question.id]];
        foreach (var question in questions.Where(question => question.isComplete != IsComplete(question, settings)))
            inDb.Execute("UPDATE questions SET isComplete = NOT isComplete WHERE id = @id", new { question.id });
    }

    static bool IsComplete(Question inQuestion, string inSettings)
    {
        // The address of an exam paper is stored with a placeholder. For this check, any web address will do.
        var question = Game.Json.Read<Game.QuestionModel>(JsonSerializer.Serialize(inQuestion, Json.Shared.Question).Replace("{res}", "https://lumora"));
        new Game.ConvertOldDataToNew().Fix(new Game.ChapterModel { language = inQuestion.languageId, exercises = [new() { questions = [question] }] },
            Game.Json.Read<Game.RemoteConfigModel>(inSettings));
        // The repair replaces old ids of a kind, which have no reference.
        return Kinds.References.TryGetValue(question.templateId, out var reference) && ExerciseAssets.References.Contains(reference)
            && ExerciseAssets.WhatIsMissing(reference, question) == null && ExerciseAssets.IsPlaced(reference, question);
    }
}
