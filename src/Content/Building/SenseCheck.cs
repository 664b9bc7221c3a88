using System.Text.RegularExpressions;
using Norvel.Content.Templates;
using Norvel.Engine;
using Norvel.Exercises;
using Norvel.Templates;

namespace Norvel.Content.Building;

/// <summary>What could be played, and still nobody can mean: things that are there twice, a wrong way to a result, other letters than the chapter's.</summary>
static partial class SenseCheck
{
    // Units are shorter, and Latin everywhere.
    [GeneratedRegex("[A-Za-z]{4}")]
    private static partial Regex LatinWord();

    public static void Look(ChapterDesk inChapter, Question inQuestion, TemplateName inKind, KindSource inTemplate)
    {
        var children = inQuestion.fields.Where(static field => field.isChild).ToLookup(static field => field.parentId);
        foreach (var fault in Copies(inQuestion, inKind, inTemplate, children))
            inChapter.Fault(fault, "fields");
        // Pupils go their own way, and then read this one.
        if (inKind == TemplateName.MathApproach && inQuestion.fields is [var way, _, var result, ..]
            && WrittenSum.WrongAmong([way.textA, $"{way.textA.Split('=')[^1]} = {result.textA}"], (ContentLanguage)inQuestion.languageId) is { } wrong)
            inChapter.Fault(wrong, "fields");
        if (IsInOtherLetters(inQuestion.mainQuestion, inQuestion.languageId == (int)ContentLanguage.Arabic))
            inChapter.Fault($"this chapter is taught in {(ContentLanguage)inQuestion.languageId}, and the question stands in other letters: translate it, or give the chapter another \"subject\"", "ask");
    }

    static bool IsInOtherLetters(string inText, bool isTaughtInArabic) => isTaughtInArabic
        ? !ArabicText.HasArabic(inText) && LatinWord().IsMatch(inText)
        : ArabicText.HasArabic(inText) && !inText.Any(char.IsAsciiLetter);

    static IEnumerable<string> Copies(Question inQuestion, TemplateName inKind, KindSource inTemplate, ILookup<int, Field> inChildren)
    {
        // Many a word is twice in its sentence, and many a number in its sum.
        var pieces = inQuestion.fields.Where(field => inKind switch { TemplateName.CorrectMistake => field.isChild || inChildren[field.id].Any(), TemplateName.NumericalExpression => field.isParent, _ => true });
        var groups = pieces.Where(static field => field.textA.Trim() != "" || field.iconA > 0).GroupBy(field => (field.parentId, SignOf(field), string.Join('|', inChildren[field.id].Select(SignOf))));
        foreach (var alike in groups.Where(static group => group.Skip(1).Any()).Select(static group => group.ToList()))
        {
            var parent = inQuestion.fields.Find(field => field.id == alike[0].parentId);
            var places = alike.Select(field => parent is null ? field.index + 1 : inChildren[parent.id].Index().First(child => child.Item == field).Index + 1);
            var isBoth = inTemplate.category == TemplatesCategories.Selecting && alike.Exists(static field => field.toggleA) && alike.Exists(static field => !field.toggleA);
            // Pupils may have several apples to find.
            if (alike[0].textA.Trim() == "" && !isBoth)
                continue;
            yield return $"{(parent is null ? "fields" : "children")} {string.Join(" and ", places)}{(parent is null ? "" : $" of field {parent.index + 1}")} are the same{(alike[0].textA.Trim() == "" ? "" : $" (\"{Faults.Short(alike[0].textA)}\")")}"
                + $"{(isBoth ? ", once right and once wrong" : "")}: write something else in one of them, or take it away";
        }
    }

    /// <summary>All that pupils tell it by. Equal things may lie at several places of a picture.</summary>
    public static (string, string, int, int, string, (double, double), string, string) SignOf(Field inField) =>
        (inField.textA.Trim(), inField.textB.Trim(), inField.iconA, inField.iconB, inField.fontFamily, (inField.xPos, inField.yPos), inField.groupId, inField.additionalData);
}
