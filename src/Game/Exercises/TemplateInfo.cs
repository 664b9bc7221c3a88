using Norvel.App;

namespace Norvel.Exercises;

/// <summary>The data that an exercise needs to show a question.</summary>
public readonly record struct TemplateInfo(QuestionModel question, AppSection section, TemplateModel model);
