using System.Text.RegularExpressions;
using Norvel.Content.Sources;
using Norvel.Content.Templates;
using Norvel.Editor.Fields;

namespace Norvel.Content.Building;

/// <summary>What a question as a whole must keep to.</summary>
static partial class QuestionCheck
{
    /// <summary>The parts of a sum: two numbers, the sign between them, the result and its unit.</summary>
    const int SumParts = 5;
    const string NothingToWrite = "nothing is left to write: only what stands there already begins with \"* \"";

    [GeneratedRegex(@"^[RULD](#[RULD])*$")]
    private static partial Regex Way();

    // As stored: "C1&" is a letter with the number of the word that begins there, "@" a blocked square, "_" ends a row.
    [GeneratedRegex(@"^([\p{L}\d]\d*&|@|_)*$")]
    private static partial Regex Board();

    /// <param name="inAll">All places that the file fills, also with null.</param>
    public static void Counts(ChapterDesk inChapter, Question inQuestion, TemplateName inKind, int inAll, Dictionary<Field, int> inChildren, TemplateModel inTemplate)
    {
        // Parents are counted without the fields that stand before them.
        var count = inTemplate.fieldCategory == 1 ? inQuestion.fields.Count(field => field.isParent) : inAll;
        var least = inTemplate.simpleTypes.FindLastIndex(slot => slot.isPermanent) + 1;
        var most = inTemplate.fieldsBoundaries.y;
        var heading = FieldHeading.Of(inKind, inAll, false);
        var areAlike = FieldHeading.Of(inKind, 0, false) == FieldHeading.Of(inKind, most, false);
        var things = areAlike ? heading.Title.Split(',')[0].ToLowerInvariant() : "fields";
        if (inAll < least)
            inChapter.Fault($"there {(inAll == 0 ? $"are no {things} yet" : $"{(inAll == 1 ? "is" : "are")} only {Plural.Count(inAll, things)}")}, and this kind of question needs {(least == most ? most : $"{least} {(least + 1 == most ? "or" : "to")} {most}")}. "
                + $"{(areAlike ? "Add more" : $"Field {inAll + 1} is missing ({heading.Title.ToLowerInvariant()}): write it")}, such as {FieldForm.Of(inKind, inTemplate.SlotAt(inAll).type, inAll).Sample}", "fields");
        else if (count > most)
            inChapter.Fault($"there are {count} {things}, and this kind of question takes {most} at most", "fields");
        if (inTemplate.fieldCategory != 1)
            return;
        var bounds = inTemplate.childrenFieldsBoundaries;
        foreach (var parent in inQuestion.fields.Where(field => field.isParent))
            if (inChildren.GetValueOrDefault(parent) is var found && found > bounds.y)
                inChapter.Fault($"\"{parent.textA}\" has {found} children, and this kind of question takes {bounds.y} at most");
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
            inChapter.Fault("no answer is right yet: begin the right one with \"* \"", "fields");
        else if (inTemplate.toggleGroup && right > 1)
            inChapter.Fault("only one answer may be right: take away the other \"* \"", "fields");
        var alike = inQuestion.fields.Where(field => field.type == QuizFieldHelper.GetQuizFieldType(answers) && (field.textA.Trim() != "" || field.iconA >= 0)).GroupBy(field => (field.textA.Trim(), field.iconA));
        foreach (var same in alike.Where(same => same.DistinctBy(field => field.toggleA).Count() > 1))
            inChapter.Fault($"the same answer is right and wrong{(same.Key.Item1 == "" ? "" : $": \"{same.Key.Item1}\"")}", "fields");
    }

    /// <summary>What a kind needs beyond filled fields: without it pupils would only read that the question can't be played, or have nothing to do.</summary>
    public static void Task(ChapterDesk inChapter, Question inQuestion, TemplateName inKind)
    {
        var fields = inQuestion.fields;
        if (fields.Count == 0)
            return;
        var children = fields.Where(field => field.isChild).ToLookup(field => field.parentId);
        var sums = fields.Where(field => field.isParent).Select(sum => children[sum.id].ToList());
        var fault = inKind switch
        {
            TemplateName.CorrectMistake when !fields.Exists(part => part.isParent && part.toggleA && children[part.id].Any(child => child.toggleA)) =>
                "no part is a mistake with a right correction yet: write one such as { \"text\": \"are\", \"right\": true, \"children\": [\"* is\", \"am\"] }",
            TemplateName.CorrectMistake when fields.Find(part => part.isParent && part.toggleA && children[part.id].Any(child => child.toggleA && child.textA == part.textA)) is { } same =>
                $"\"{same.textA}\" is a mistake and its own right correction",
            TemplateName.NumericalExpression when sums.Any(parts => parts.Count != SumParts) =>
                $"a sum has {SumParts} children (number, sign, number, result and unit, \"\" where there is none), such as {FieldForm.Of(inKind, QuizFieldsType.ParentText, 0).Sample}",
            TemplateName.NumericalExpression when sums.Any(parts => !parts.Exists(part => part.toggleA && part.textA != "")) => "nothing of a sum is left to write: begin what pupils should write with \"* \", such as \"* 10\"",
            TemplateName.FillInTables when !fields.Exists(word => word.isChild && !word.toggleA && word.textA != "") => $"no word is left to place: write a heading with its words, such as {FieldForm.Of(inKind, QuizFieldsType.ParentText, 1).Sample} (\"* \" begins those that lie there already)",
            TemplateName.WriteOnPicture when !fields.Exists(place => place.type == QuizFieldHelper.GetQuizFieldType(QuizFieldsType.ToggleText) && !place.toggleA) => NothingToWrite,
            TemplateName.WriteOnPictures when !fields.Exists(place => place.isChild && !place.toggleA) => $"{NothingToWrite}. Write a picture with its words, such as {FieldForm.Of(inKind, QuizFieldsType.ParentImage, 1).Sample}",
            TemplateName.DragMultipleImageTemplate when !fields.Exists(picture => picture.isChild && picture.toggleA) => "no picture belongs to a place: begin those that do with \"* \"",
            TemplateName.CreateSummary when !fields.Exists(section => section.type == QuizFieldHelper.GetQuizFieldType(QuizFieldsType.ImageText) && (section.textA.Trim() != "" || section.iconA > 0)) =>
                "a title alone sums up nothing: write a section behind it, such as \"cow = Cows give milk.\"",
            TemplateName.SortingPhrases when fields.DistinctBy(phrase => phrase.textA).Count() < 2 => "all phrases are the same: there is nothing to sort",
            TemplateName.SelectAudioTemplate when fields.Find(answer => answer.type == QuizFieldHelper.GetQuizFieldType(QuizFieldsType.ToggleText) && answer.textAVocal == 0 && !answer.textA.Any(char.IsLetter)) is { } silent =>
                $"nobody can speak \"{silent.textA}\": write how it is said, {{ \"text\": \"{silent.textA}\", \"says\": \"…\" }}",
            TemplateName.SelectWord when fields[0].textA.Split('&', '@', '_').Count(word => !string.IsNullOrWhiteSpace(word)) == 1 => "there is only one word to tap: write others around it, without brackets",
            TemplateName.DisassembleSentence when !fields[0].textA.Contains('@') => "there are no two words to part",
            TemplateName.DirectionArrows when !Way().IsMatch(fields[^1].textA) => "write the way with R, U, L and D for right, up, left and down and a blank between two steps, such as \"R R U\"",
            TemplateName.CrossWords when fields[0].textA.IndexOfAny(['Œ', 'œ', 'Æ', 'æ']) is >= 0 and var place => $"nobody can type \"{fields[0].textA[place]}\" into one square: it needs two, with one letter each",
            TemplateName.CrossWords when !fields[0].textA.Contains('&') || !Board().IsMatch(fields[0].textA) =>
                "write the board letter by letter, with a blank between two squares, \".\" for a blocked one and \"/\" between rows, such as \"C1 A T2 / A . E\" (the numbers are those of the clues)",
            TemplateName.CrossWords when fields[0].textA.Split('&', '@', '_').FirstOrDefault(cell => cell.Length > 1 && !fields.Skip(1).Any(clues => clues.textA.Contains(cell[1..] + "."))) is { } cell =>
                $"the word that begins at \"{cell}\" has no clue: write one that begins with its number, such as \"{cell[1..]}. It meows.\"",
            TemplateName.MatchCards when !fields[0].textA.Any(char.IsDigit) => "put \"3\" and a comma before field 1: that place says for how many seconds all cards are seen at first",
            TemplateName.TableC1 when fields.Skip(2).Any(picture => picture.iconA > 0 && picture.textA is not ("1" or "2")) => "a picture belongs to neither column: write \"1 = cat\" for the first heading, \"2 = cat\" for the second",
            _ => null,
        };
        if (fault is not null)
            inChapter.Fault(fault, "fields");
    }
}
