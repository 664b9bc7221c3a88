using System.Text.Json;
using Norvel.Content.Sources;
using Norvel.Exercises;

namespace Norvel.Content.Building;

/// <summary>Asks the game whether it can play a question, as the authoring tool does.</summary>
sealed class PlayJudge(RemoteConfig inConfig)
{
    readonly RemoteConfigModel repairs = Data.Json.Read<RemoteConfigModel>(JsonSerializer.Serialize(inConfig, Json.Output));

    /// <param name="inUnspoken">The fields whose voice isn't recorded yet. They are checked as if they had one.</param>
    /// <returns>What the question's author still has to do; null if the question can be played.</returns>
    public string? WhatIsMissing(Question inQuestion, string inReference, IReadOnlySet<int> inUnspoken)
    {
        // The back-end replaces "{res}" by its own address. For this check any web address will do.
        var question = Data.Json.Read<QuestionModel>(JsonSerializer.Serialize(inQuestion, Json.Output).Replace("{res}", "https://lumora"));
        foreach (var field in question.Fields.Where(field => inUnspoken.Contains(field.id)))
            field.textAVocal = 1;
        new ConvertOldDataToNew().Fix(new ChapterModel { language = inQuestion.languageId, exercises = [new() { questions = [question] }] }, repairs);
        return ExerciseAssets.WhatIsMissing(inReference, question);
    }
}
