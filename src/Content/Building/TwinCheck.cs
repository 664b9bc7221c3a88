using System.Text.RegularExpressions;
using Norvel.Content.Templates;
using Norvel.Editor.Fields;

namespace Norvel.Content.Building;

/// <summary>
/// Questions of a chapter that look the same before they are answered. With other right answers they contradict each other,
/// with the same ones a copy was forgotten.
/// </summary>
sealed partial class TwinCheck
{
    readonly Dictionary<string, (string Where, string Answer)> known = [];

    // What is written before each sign of the stored form.
    [GeneratedRegex("(?<text>[^&@#%_]*)(?<sign>[&@#%_])")]
    private static partial Regex Pieces();

    /// <param name="inSaid">By the number of its field, what is heard in place of the text.</param>
    public string? FaultOf(Question inQuestion, string inWhere, TemplateName inKind, KindSource inTemplate, IReadOnlyDictionary<int, string> inSaid)
    {
        // A page may well be read again.
        if (inTemplate.verificationType == 2 || inTemplate.isRightOnceRead)
            return null;
        var (order, shuffled) = (new List<string>(), new List<string>());
        foreach (var field in inQuestion.fields)
            See(field, inKind, inTemplate, inSaid.GetValueOrDefault(field.id, ""), order, shuffled);
        // Elsewhere the order of the fields is a part of what is read.
        if (inTemplate.category is TemplatesCategories.Calculation or TemplatesCategories.Correcting or TemplatesCategories.OtherTemplates)
            order.AddRange(shuffled);
        else
            order.AddRange(shuffled.Order(StringComparer.Ordinal));
        var situation = inQuestion.situation;
        var seen = string.Join('\n', [inKind.ToString(), inQuestion.mainQuestion, inQuestion.subQuestion, situation?.title, situation?.text, $"{situation?.iconId}", inQuestion.pdfUrl, .. order]);
        var names = inQuestion.fields.ToDictionary(static field => field.id, static field => SenseCheck.SignOf(field).ToString());
        var answers = inQuestion.fields.Select(field => $"{names.GetValueOrDefault(field.parentId)} {names[field.id]} {field.toggleA}");
        var answer = string.Join('\n', inTemplate.category == TemplatesCategories.Sorting ? answers : answers.Order(StringComparer.Ordinal));
        if (known.TryAdd(seen, (inWhere, answer)))
            return null;
        var (where, other) = known[seen];
        return other == answer ? $"this is the same as {where}: was a copy forgotten? Change one of them, or take it away"
            : $"this asks the same as {where}, where something else is right: one of them has a wrong answer, or is a copy of which a text was not changed yet";
    }

    /// <param name="inOrder">Takes what always stands in its place.</param>
    /// <param name="inShuffled">Takes what pupils see in any order.</param>
    static void See(Field inField, TemplateName inKind, KindSource inTemplate, string inSaid, List<string> inOrder, List<string> inShuffled)
    {
        var slot = inField.isChild ? QuizFieldsType.ChildToggleText : inTemplate.SlotAt(inField.index).type;
        var heading = FieldHeading.Of(inKind, inField.index, inField.isChild);
        // This kind alone stores its switches the other way round.
        var isRead = heading.IsRead(inField.toggleA != (inKind == TemplateName.WriteOnPicture && slot == QuizFieldsType.ToggleText));
        switch (slot, inKind)
        {
            case (QuizFieldsType.WordsGenerator or QuizFieldsType.DecoysGenerator, _):
                var gap = WordMarkup.IsExchanged(inKind) ? "&" : "@";
                foreach (Match piece in Pieces().Matches(inField.textA))
                {
                    var (text, sign) = (piece.Groups["text"].Value, piece.Groups["sign"].Value);
                    var isGap = inTemplate.category == TemplatesCategories.CompleteFields && sign == gap;
                    if (isGap || sign is "#" or "%")
                        inShuffled.Add(inKind == TemplateName.CompleteParagraphByWriting ? "" : text);
                    inOrder.Add(isGap ? "_" : sign is "#" or "%" ? "" : text);
                }

                break;
            case (_, TemplateName.WriteWord or TemplateName.DragLetterFormWord):
                inShuffled.AddRange(inField.textA.Select(static letter => letter.ToString()));
                break;
            case (QuizFieldsType.ExtraWord, _):
            case var _ when heading.IsSought:
                break;
            case (QuizFieldsType.Tab_C1, _):
                inShuffled.Add($"{inField.iconA}");
                break;
            default:
                inShuffled.AddRange([isRead ? $"A {inField.textA} {inSaid}" : "A _", $"B {inField.textB}", $"A {inField.iconA}", $"B {inField.iconB}", $"{inField.fontFamily} {inField.xPos} {inField.yPos} {inField.groupId} {inField.additionalData}"]);
                break;
        }
    }
}
