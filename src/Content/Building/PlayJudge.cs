using System.Text.Json;
using Norvel.Content.Sources;
using Norvel.Exercises;

namespace Norvel.Content.Building;

/// <summary>Asks the game whether it could play a question, as the authoring tool does.</summary>
sealed class PlayJudge(RemoteConfig inConfig)
{
    readonly RemoteConfigModel repairs = Data.Json.Read<RemoteConfigModel>(JsonSerializer.Serialize(inConfig, Json.Output));

    /// <param name="inUnspoken">The fields whose voice has yet to be recorded: they will have one.</param>
    /// <returns>What its author still has to do, or null.</returns>
    public string? WhatIsMissing(Question inQuestion, string inReference, IReadOnlySet<int> inUnspoken)
    {
        // The back-end says where the course's own documents lie.
        var question = Data.Json.Read<QuestionModel>(JsonSerializer.Serialize(inQuestion, Json.Output).Replace("{res}", "https://lumora"));
        foreach (var field in question.Fields.Where(field => inUnspoken.Contains(field.id)))
            field.textAVocal = 1;
        new ConvertOldDataToNew().Fix(new ChapterModel { language = inQuestion.languageId, exercises = [new() { questions = [question] }] }, repairs);
        return ExerciseAssets.WhatIsMissing(inReference, question);
    }
}
