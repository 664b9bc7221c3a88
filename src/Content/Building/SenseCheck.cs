/*
 * Looks for mistakes in the content of a question that is otherwise playable. Look is the entry:
 * it asks Copies, OutOfOrder, SumsOf with IsWrong, and IsInOtherLetters, and it alone reports to
 * the chapter, while the others return texts, null or a yes or no. In doubt they stay silent, so a
 * text that can't be read as a number or a sum gives no fault. SignOf defines when two fields look
 * the same, and TwinCheck uses it to compare whole questions.
 */
using System.Text.RegularExpressions;
using Norvel.Content.Templates;
using Norvel.Engine;
using Norvel.Exercises;
using Norvel.Templates;

namespace Norvel.Content.Building;

/// <summary>What could be played, and still nobody can mean: things that are there twice, numbers out of their order, sums that are wrong.</summary>
static partial class SenseCheck
{
    /// <summary>
    /// Groups of digits with a single separator between them, such as "1 000", "3,5" or "1/2". A
    /// minus before the number isn't part of it.
    /// </summary>
    const string Number = @"[0-9]+([ .,/][0-9]+)*";

    /// <summary>
    /// Sign and second number may be missing, so "1/2 = 0,5" matches as well. Blanks decide how a
    /// slash is read: in "10 / 2 = 5" it is the sign, but "10/2 = 5" has "10/2" as its first number
    /// and no sign.
    /// </summary>
    [GeneratedRegex($"^(?<first>{Number}) ?((?<sign>[-+*:/xX]) ?(?<second>{Number}) ?)?= ?(?<result>{Number})$", RegexOptions.ExplicitCapture)]
    private static partial Regex Sum();

    // Units are shorter, and Latin everywhere.
    [GeneratedRegex("[A-Za-z]{4}")]
    private static partial Regex LatinWord();

    public static void Look(ChapterDesk inChapter, Question inQuestion, TemplateName inKind, KindSource inTemplate)
    {
        var children = inQuestion.fields.Where(static field => field.isChild).ToLookup(static field => field.parentId);
        foreach (var fault in Copies(inQuestion, inKind, inTemplate, children))
            inChapter.Fault(fault, "fields");
        // The order matters in this kind alone; null means that nothing is wrong with it.
        if (inKind == TemplateName.SortingNumbers && OutOfOrder(inQuestion) is { } order)
            inChapter.Fault(order, "fields");
        // SumsOf may return whole lines of text. IsWrong says no to whatever doesn't have the form
        // of a sum, so they needn't be sorted out before.
        foreach (var sum in SumsOf(inQuestion, inKind, children).Where(sum => IsWrong(sum, (ContentLanguage)inQuestion.languageId)))
            inChapter.Fault($"\"{sum}\" is wrong: look at its numbers", "fields");
        if (IsInOtherLetters(inQuestion.mainQuestion, inQuestion.languageId == (int)ContentLanguage.Arabic))
            inChapter.Fault($"this chapter is taught in {(ContentLanguage)inQuestion.languageId}, and the question stands in other letters: translate it, or give the chapter another \"subject\"", "ask");
    }

    /// <summary>
    /// In an Arabic chapter, a question is at fault if it has no Arabic letters but four Latin ones
    /// in a row: "What is 5 + 3?" is reported, "5 kg + 3 kg = ?" isn't. In other chapters one Latin
    /// letter is enough to let it pass, so a sentence may quote an Arabic word.
    /// </summary>
    static bool IsInOtherLetters(string inText, bool isTaughtInArabic) => isTaughtInArabic
        ? !ArabicText.HasArabic(inText) && LatinWord().IsMatch(inText)
        : ArabicText.HasArabic(inText) && !inText.Any(char.IsAsciiLetter);

    /// <summary>
    /// For CorrectMistake, parts without corrections are left out, and for NumericalExpression just
    /// the parents are compared, each with its children.
    /// </summary>
    static IEnumerable<string> Copies(Question inQuestion, TemplateName inKind, KindSource inTemplate, ILookup<int, Field> inChildren)
    {
        // Many a word is twice in its sentence, and many a number in its sum.
        var pieces = inQuestion.fields.Where(field => inKind switch { TemplateName.CorrectMistake => field.isChild || inChildren[field.id].Any(), TemplateName.NumericalExpression => field.isParent, _ => true });
        // Fields are alike if they have the same parent, look the same and have children that look
        // the same in the same order. Two equal headings with different words below them are
        // therefore no copies. Fields with neither text nor picture are ignored.
        var groups = pieces.Where(static field => field.textA.Trim() != "" || field.iconA > 0).GroupBy(field => (field.parentId, SignOf(field), string.Join('|', inChildren[field.id].Select(SignOf))));
        foreach (var alike in groups.Where(static group => group.Skip(1).Any()).Select(static group => group.ToList()))
        {
            // Null for a field that belongs to no other. Its number in the question is given then;
            // a child is numbered within its parent, as in "children 1 and 3 of field 2".
            var parent = inQuestion.fields.Find(field => field.id == alike[0].parentId);
            var places = alike.Select(field => parent is null ? field.index + 1 : inChildren[parent.id].Index().First(child => child.Item == field).Index + 1);
            // SignOf leaves the toggle out, so a right and a wrong answer can land in one group.
            // Pupils couldn't tell them apart, which is why this is reported even for pictures
            // without text.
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

    static string? OutOfOrder(Question inQuestion)
    {
        // The first field isn't one of the numbers to sort and is skipped.
        var numbers = inQuestion.fields.Skip(1).Select(field => (field.textA, value: TypedText.Number(field.textA, (ContentLanguage)inQuestion.languageId))).ToList();
        // Steps between neighbours, true for rising and false for falling. Equal neighbours are
        // dropped, as they fit either direction.
        var steps = numbers.Zip(numbers.Skip(1)).Where(static step => step.First.value != step.Second.value).ToLookup(static step => step.First.value < step.Second.value);
        if (numbers.Exists(static number => number.value is null) || !steps[true].Any() || !steps[false].Any())
            return null;
        // The direction with more steps counts as the intended one, and rising wins a tie. For 2,
        // 5, 4, 9 there are two rising steps and one falling, so the message names "5" before "4".
        var rises = steps[true].Count() >= steps[false].Count();
        var (first, second) = steps[!rises].First();
        return $"the numbers must stand in their right order, from the smallest to the largest or the other way round: \"{first.textA}\" stands before \"{second.textA}\"";
    }

    /// <summary>What the question says once it is answered.</summary>
    static IEnumerable<string> SumsOf(Question inQuestion, TemplateName inKind, ILookup<int, Field> inChildren) => inKind switch
    {
        TemplateName.NumericalExpression => inChildren.Select(static parts => parts.Select(static part => part.textA).ToList()).Where(static parts => parts.Count > 3).Select(static parts => $"{parts[0]} {parts[1]} {parts[2]} = {parts[3]}"),
        TemplateName.CompleteParagraphByWriting or TemplateName.CompleteParagraphBySentence => inQuestion.fields.Take(1).SelectMany(static text => text.textA.Split('_')).Select(static line => line.Replace('&', ' ').Replace('@', ' ').Trim()),
        TemplateName.WriteNumber => inQuestion.fields.Take(1).Select(answer => inQuestion.mainQuestion.Replace("?", answer.textA)),
        TemplateName.MathApproach when inQuestion.fields.Count > 2 => [inQuestion.fields[0].textA, $"{inQuestion.fields[0].textA.Split('=')[^1].Trim()} = {inQuestion.fields[2].textA}"],
        _ => [],
    };

    static bool IsWrong(string inSum, ContentLanguage inLanguage)
    {
        if (Sum().Match(TypedText.Plain(inSum).Trim()) is not { Success: true } sum)
            return false;
        var (first, sign, second, result) = (sum.Groups["first"].Value, sum.Groups["sign"].Value, sum.Groups["second"].Value, sum.Groups["result"].Value);
        // "3 = 4" has no sign. It is judged as a comparison of first and second, and the result is
        // put in second so that the test for readable numbers below holds for it, too.
        if (sign == "")
            (sign, second) = ("=", result);
        // Something may be left over.
        var isUneven = sign is ":" or "/" && TypedText.Number(first, inLanguage) % TypedText.Number(second, inLanguage) != 0;
        // A division with a remainder is never called wrong: 7 : 2 = 3 passes whatever its result,
        // while 8 : 2 = 3 is reported. Numbers that can't be read in this language also let the
        // sum pass.
        return !isUneven && new[] { first, second, result }.All(number => TypedText.Number(number, inLanguage) is not null) && !ExpressionData.IsTrue(first, sign, second, result, inLanguage);
    }
}
