using Norvel.App;

namespace Norvel.Exercises;

/// <summary>What a template needs to know to show a question.</summary>
public readonly record struct TemplateInfo(QuestionModel question, AppSection section, TemplateModel model);
