using System.Text.Json;
using Norvel.Content.Templates;

namespace Norvel.Content.Building;

/// <summary>What a question as a whole must keep to.</summary>
static class QuestionCheck
{
    public static void Counts(ChapterDesk inChapter, Question inQuestion, List<(Field Parent, JsonElement Source)> inChildren, TemplateModel inTemplate)
    {
        // Parents are counted without the fields that stand before them.
        var count = inTemplate.fieldCategory == 1 ? inQuestion.fields.Count(field => field.isParent) : inQuestion.fields.Count;
        var least = inTemplate.simpleTypes.Count(slot => slot.isPermanent);
        var (all, most) = (inQuestion.fields.Count, inTemplate.fieldsBoundaries.y);
        if (all < least || count > most)
            inChapter.Fault($"has {all} fields, but this kind takes {least} to {most}");
        if (inTemplate.fieldCategory != 1)
            return;
        var bounds = inTemplate.childrenFieldsBoundaries;
        foreach (var parent in inQuestion.fields.Where(field => field.isParent))
            if (inChildren.Count(child => child.Parent == parent) is var found && found > bounds.y)
                inChapter.Fault($"\"{parent.textA}\" has {found} children, but this kind takes {bounds.y} at most");
    }

    /// <summary>Where pupils choose among fields with a toggle, somebody must have said which ones are right.</summary>
    public static void Answers(ChapterDesk inChapter, Question inQuestion, TemplateModel inTemplate)
    {
        // What stands before the answers has slots of its own.
        var answers = inTemplate.SlotAt(int.MaxValue).type;
        if (inTemplate.category != TemplatesCategories.Selecting || answers is not (QuizFieldsType.ToggleText or QuizFieldsType.ToggleImage or QuizFieldsType.ToggleImageText))
            return;
        var right = inQuestion.fields.Count(field => field.toggleA && field.type == QuizFieldHelper.GetQuizFieldType(answers));
        if (right == 0)
            inChapter.Fault("no answer is right: begin the right one with \"* \"");
        else if (inTemplate.toggleGroup && right > 1)
            inChapter.Fault("only one answer may be right");
    }
}
