using System.Text.Json;
using Norvel.Content.Templates;

namespace Norvel.Content.Building;

/// <summary>What a question as a whole must keep to.</summary>
static class QuestionCheck
{
    /// <summary>Kinds in which the pupil picks the right ones among the fields.</summary>
    static readonly HashSet<TemplateName> PickingKinds =
    [
        TemplateName.SelectPhrases, TemplateName.TrueOrFalse, TemplateName.SelectPictures, TemplateName.SelectNumber, TemplateName.SelectSentence,
        TemplateName.TrueFalseImage, TemplateName.SelectAudioTemplate, TemplateName.SelectZoneTemplate,
    ];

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

    public static void Answers(ChapterDesk inChapter, Question inQuestion, TemplateName inKind, TemplateModel inTemplate)
    {
        if (!PickingKinds.Contains(inKind))
            return;
        var right = inQuestion.fields.Count(field => field.toggleA);
        if (right == 0)
            inChapter.Fault("no answer is right: begin the right one with \"* \"");
        else if (inTemplate.toggleGroup && right > 1)
            inChapter.Fault("only one answer may be right");
    }
}
