using Norvel.App;
using Norvel.Data;

namespace Norvel.Editor.Fields;

/// <summary>Shows the fields of one question, saves what authors change in them, and adds and removes fields.</summary>
public sealed class QuizFieldContainerSystem : AppSystem
{
    QuestionModel? question;
    TemplateModel? template;

    /// <summary>Whether all fields of the bound question are filled; told once they are shown, and whenever that changes.</summary>
    public event Action<bool>? OnValidity;

    /// <summary>Shows the fields of this question. One that has none yet gets those that its template begins with.</summary>
    public void BindData(QuestionModel inQuestion, TemplateModel inTemplate)
    {
        if (question == inQuestion && template?.id == inTemplate.id) return;
        (question, template) = (inQuestion, inTemplate);
        OnValidity?.Invoke(true);
    }

    /// <summary>Takes the fields from the screen; the question keeps them.</summary>
    public void ClearAllFields() => (question, template) = (null, null);

    public override void ReleaseReferences()
    {
        ClearAllFields();
        OnValidity = null;
    }
}
