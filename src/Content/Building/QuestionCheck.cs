/*
 * Checks a filled question against the rules of its kind and reports what doesn't fit. Counts
 * compares the numbers of fields and children with the limits of the template, Answers looks for
 * the right answer, and Task finds exercises that leave pupils nothing to do. These three return
 * nothing: they hand their messages to the chapter's Fault, together with the place concerned.
 * HowToWrite reports nothing itself, but picks a text by the kind and returns it. No state is kept
 * between calls.
 */
using Norvel.Content.Sources;
using Norvel.Content.Templates;
using Norvel.Editor.Fields;
using Norvel.Templates;

namespace Norvel.Content.Building;

/// <summary>What a question as a whole must keep to.</summary>
static class QuestionCheck
{
    /// <summary>The parts of a sum: two numbers, the sign between them, the result and its unit.</summary>
    const int SumParts = 5;
    /// <summary>
    /// Has no full stop at its end, because HowToWrite gives it alone for WriteOnPicture, but puts
    /// a stop and a sample behind it for WriteOnPictures.
    /// </summary>
    const string NothingToWrite = "nothing is left to write: only what stands there already begins with \"* \"";

    /// <summary>
    /// The comparison with the index demands a sign in second place and forbids one elsewhere:
    /// "12", "+", "5", "17", "kg" passes. A last part of digits alone is refused, since a number
    /// can't be a unit. The count is tested first, so that inParts[^1] is never read from an empty
    /// list.
    /// </summary>
    static bool IsSum(List<Field> inParts) => inParts.Count == SumParts && inParts.Index().All(part => ExpressionData.IsSign(part.Item.textA) == (part.Index == 1))
        && (inParts[^1].textA == "" || !inParts[^1].textA.All(char.IsDigit));

    /// <param name="inAll">All places that the file fills, also with null.</param>
    public static void Counts(ChapterDesk inChapter, Question inQuestion, TemplateName inKind, int inAll, Dictionary<Field, int> inChildren, KindSource inTemplate)
    {
        // Parents are counted without the fields that stand before them.
        var count = inTemplate.fieldCategory == 1 ? inQuestion.fields.Count(field => field.isParent) : inAll;
        // The last slot that must be filled sets the minimum, even if slots before it may stay
        // empty: with permanent slots at 0 and 2 it is 3. Without any, FindLastIndex gives -1 and
        // the minimum is 0.
        var least = inTemplate.simpleTypes.FindLastIndex(slot => slot.isPermanent) + 1;
        // This limit is held against count, which may be the parents alone, while the minimum is
        // held against inAll.
        var most = inTemplate.fieldsBoundaries.y;
        var heading = FieldHeading.Of(inKind, inAll, false);
        // If the first place and the one at the upper limit have the same heading, the fields
        // count as interchangeable, and the message can say how many there are. Otherwise it names
        // the one that is missing.
        var areAlike = FieldHeading.Of(inKind, 0, false) == FieldHeading.Of(inKind, most, false);
        // Takes the title up to its first comma, so "Answers, right or wrong" would become
        // "answers".
        var things = areAlike ? heading.Title.Split(',')[0].ToLowerInvariant() : "fields";
        // As places are counted from 0, inAll is also the index of the first missing one: with two
        // fields there, the message speaks of field 3 and takes its sample from SlotAt(2). Limits
        // of 3 and 3 are written "3", 2 and 3 "2 or 3", 2 and 5 "2 to 5".
        if (inAll < least)
            inChapter.Fault($"there {(inAll == 0 ? $"are no {things} yet" : $"{(inAll == 1 ? "is" : "are")} only {Plural.Count(inAll, things)}")}, and this kind of question needs {(least == most ? most : $"{least} {(least + 1 == most ? "or" : "to")} {most}")}. "
                + $"{(areAlike ? "Add more" : $"Field {inAll + 1} is missing ({heading.Title.ToLowerInvariant()}): write it")}, such as {FieldForm.Of(inKind, inTemplate.SlotAt(inAll).type, inAll).Sample}", "fields");
        else if (count > most)
            inChapter.Fault($"there are {count} {things}, and this kind of question takes {most} at most", "fields");
        // Limits for children are applied in this category alone; other kinds are done here.
        if (inTemplate.fieldCategory != 1)
            return;
        var bounds = inTemplate.childrenFieldsBoundaries;
        // A parent that isn't in inChildren counts as having none. Too many children are a fault
        // in whatever kind comes this far, but none at all is reported just for the three kinds
        // named below, so a new kind that can't do without them must be added there.
        foreach (var parent in inQuestion.fields.Where(field => field.isParent))
            if (inChildren.GetValueOrDefault(parent) is var found && found > bounds.y)
                inChapter.Fault($"\"{parent.textA}\" has {found} children, and this kind of question takes {bounds.y} at most", $"field {parent.index + 1}");
            else if (found == 0 && inKind is TemplateName.FillInTables or TemplateName.DragMultipleImageTemplate or TemplateName.WriteOnPictures)
                inChapter.Fault($"field {parent.index + 1} has no \"children\" yet, the {FieldHeading.Of(inKind, 0, true).Title.ToLowerInvariant()} that belong to it: write it such as {FieldForm.Of(inKind, inTemplate.SlotAt(parent.index).type, parent.index).Sample}", $"field {parent.index + 1}");
    }

    /// <summary>Where pupils choose among fields with a toggle, somebody must have said which ones are right.</summary>
    public static void Answers(ChapterDesk inChapter, Question inQuestion, KindSource inTemplate)
    {
        // What stands before the answers has slots of its own.
        var answers = inTemplate.SlotAt(int.MaxValue).type;
        // Both must hold: a kind for selecting whose answers have another type of slot has no mark
        // for "right" that could be missing.
        if (inTemplate.category != TemplatesCategories.Selecting || answers is not (QuizFieldsType.ToggleText or QuizFieldsType.ToggleImage or QuizFieldsType.ToggleImageText))
            return;
        // The type is compared too, because a field before the answers may have its toggle set
        // without being an answer. The template names the type of a slot, which the helper turns
        // into the type that fields store.
        var right = inQuestion.fields.Where(field => field.toggleA && field.type == QuizFieldHelper.GetQuizFieldType(answers)).ToList();
        // At least one right answer is needed. Several are a fault only if the template groups its
        // toggles; without toggleGroup, two right answers pass.
        if (right.Count == 0)
            inChapter.Fault("no answer is right yet: begin the right one with \"* \"", "fields");
        else if (inTemplate.toggleGroup && right.Count > 1)
            inChapter.Fault($"only one answer may be right, and {string.Join(" and ", right.Select(static answer => $"\"{Faults.Short(answer.textA)}\""))} begin with \"* \": take it away before what is wrong", "fields");
    }

    /// <summary>What the game would play, though pupils could do nothing with it.</summary>
    public static void Task(ChapterDesk inChapter, Question inQuestion, TemplateName inKind)
    {
        var fields = inQuestion.fields;
        // Must stay before the switch, which reads fields[0].
        if (fields.Count == 0)
            return;
        // A lookup gives an empty sequence for an unknown id, so parents without children need no
        // test of their own below.
        var children = fields.Where(field => field.isChild).ToLookup(field => field.parentId);
        var parents = fields.Where(field => field.isParent).ToList();
        // Complete mistakes: the part is marked and at least one of its corrections is right.
        // Parts with only one of the two are left to the later cases of the switch.
        var mistakes = parents.FindAll(part => part.toggleA && children[part.id].Any(child => child.toggleA));
        // The first case that fits wins, so a question gets one message at most. Take a part
        // "are": marked, with "* is" as its sole correction, it lacks a wrong one; marked, with
        // "is" and "am", it lacks the right one; unmarked, with "* is", it lacks the mark. A
        // question with neither marks nor right corrections passes here, and HowToWrite has a text
        // for that.
        var fault = inKind switch
        {
            TemplateName.CorrectMistake when mistakes.Count > 1 =>
                $"only one part may be the mistake, and {string.Join(" and ", mistakes.Select(static part => $"\"{Faults.Short(part.textA)}\""))} are marked \"right\": true: ask for each in a question of its own",
            TemplateName.CorrectMistake when mistakes.Find(part => children[part.id].Count() == 1) is { } part =>
                $"\"{part.textA}\" has one correction only: write a wrong one, too, so that there is something to choose",
            TemplateName.CorrectMistake when parents.Find(part => part.toggleA && children[part.id].Any() && !children[part.id].Any(static child => child.toggleA)) is { } part =>
                $"\"{part.textA}\" is marked as the mistake, but none of its corrections begins with \"* \": write it before the right one",
            TemplateName.CorrectMistake when parents.Find(part => !part.toggleA && children[part.id].Any(static child => child.toggleA)) is { } part =>
                $"\"{part.textA}\" has a right correction, but isn't marked as the mistake: write \"right\": true behind it, or take the \"* \" away",
            TemplateName.NumericalExpression when !parents.TrueForAll(sum => IsSum([.. children[sum.id]])) =>
                $"a sum has {SumParts} children (number, sign, number, result and unit, \"\" where there is none), such as {FieldForm.Of(inKind, QuizFieldsType.ParentText, 0).Sample}",
            TemplateName.FillInTables when !fields[0].toggleA && parents.Count == 1 => "there is only one column, so nobody has to think where a word belongs: write another one",
            _ => null,
        };
        if (fault is not null)
            inChapter.Fault(fault, "fields");
    }

    /// <summary>How a file says what the game misses in a question, for kinds that miss one thing only once their fields are filled.</summary>
    /// <param name="inMissing">What the game tells authors who have its tool before them.</param>
    public static string HowToWrite(TemplateName inKind, string inMissing) => inKind switch
    {
        // It quotes what is wrong, and that stands in the file as well.
        _ when inMissing.StartsWith('“') => inMissing,
        TemplateName.CorrectMistake => "no part is a mistake with a right correction yet: write one such as { \"text\": \"are\", \"right\": true, \"children\": [\"* is\", \"am\"] }",
        TemplateName.NumericalExpression => "nothing of a sum is left to write: begin what pupils should write with \"* \", such as \"* 10\"",
        TemplateName.FillInTables => $"no word is left to place: write a heading with its words, such as {FieldForm.Of(inKind, QuizFieldsType.ParentText, 1).Sample} (\"* \" begins those that lie there already)",
        TemplateName.WriteOnPicture => NothingToWrite,
        TemplateName.WriteOnPictures => $"{NothingToWrite}. Write a picture with its words, such as {FieldForm.Of(inKind, QuizFieldsType.ParentImage, 1).Sample}",
        TemplateName.DragMultipleImageTemplate => "no picture belongs to a place: begin those that do with \"* \"",
        TemplateName.CreateSummary => "a title alone sums up nothing: write a section behind it, such as \"cow = Cows give milk.\"",
        TemplateName.SelectWord => "there is only one word to tap: write others around it, without brackets",
        TemplateName.DisassembleSentence => "there are no two words to part: write a sentence, such as \"The cat sits.\"",
        TemplateName.DirectionArrows => "write the way with R, U, L and D for right, up, left and down and a blank between two steps, such as \"R R U\"",
        TemplateName.TableC1 => "a picture belongs to neither column: write \"1 = cat\" for the first heading, \"2 = cat\" for the second",
        _ => $"pupils can't play this question yet. {inMissing}",
    };
}
