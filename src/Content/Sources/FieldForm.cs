/*
 * Builds the hint that tells an author what a field should look like: a short description and a
 * sample to copy. Of chooses both by the kind of exercise, the slot that the field fills and, for
 * a few kinds, its place among its neighbours. FieldHeading supplies the words for right and
 * wrong, which Starred puts into the samples of fields with a switch. ToString joins the two parts
 * into one phrase. The samples have to stay in step with what FieldReader accepts, since authors
 * will type them as they see them.
 */
using Norvel.Editor.Fields;

namespace Norvel.Content.Sources;

/// <summary>What a field should be, in words and with an example, for whoever has written something else.</summary>
/// <param name="Thing">Such as "a pair with = in the middle".</param>
sealed record FieldForm(string Thing, string Sample)
{
    /// <summary>
    /// Shared by two kinds of exercise. The one where an answer can be right replaces cow with "*
    /// cow", so that word must stay in the text and appear nowhere else in the sample. The star
    /// works here too, because FieldReader also looks for it in the long form.
    /// </summary>
    const string Zone = """{ "text": "cow", "at": "-280 -78", "zone": "230 210" }""";

    /// <summary>
    /// Reads as part of a sentence: a pair with = in the middle, such as "cat = meows". The samples
    /// bring their own quotation marks, so none are added here.
    /// </summary>
    public override string ToString() => $"{Thing}, such as {Sample}";

    /// <param name="inPlace">Among the question's fields, or among the children of one.</param>
    public static FieldForm Of(TemplateName inKind, QuizFieldsType inSlot, int inPlace, bool isChild = false)
    {
        // Worked out once for the whole switch: the Toggle case takes its word for true from it,
        // and Starred its words for both states. isChild has no other use here than to find the
        // right heading.
        var heading = FieldHeading.Of(inKind, inPlace, isChild);
        // The first case that fits wins, so the order matters. Cases for a slot in one kind of
        // exercise stand before the general case for that slot: ParentText gives a sum for
        // NumericalExpression and a heading with children for kinds without a case of their own.
        // Cases for a kind with any slot stand before the general ToggleText: SelectNumber shows
        // "12" and not "The cat". The compiler rejects a case that can never be reached, but not
        // one that is only partly hidden by an earlier one. A combination without a case ends as a
        // plain text. inPlace counts from 0: in WriteWord, 0 is the word and later places are
        // wrong letters.
        return (inSlot, inKind) switch
        {
            (QuizFieldsType.Toggle, _) => new($"true ({heading.On?.ToLowerInvariant()}) or false", "false"),
            (QuizFieldsType.TextText, _) => new("a pair with = in the middle", "\"cat = meows\""),
            (QuizFieldsType.ImageImage, _) => new("the names of two pictures with = in the middle", "\"cat = dog\""),
            (QuizFieldsType.ImageText, _) => new("the name of a picture and a text with = in the middle", "\"cat = It meows.\""),
            (QuizFieldsType.ToggleImageText, _) => new("the name of a picture and a text with = in the middle", Starred("cat = It meows.")),
            (QuizFieldsType.Tab_C1, _) => new("the number of a column and the name of a picture with = in the middle", "\"1 = cat\""),
            (QuizFieldsType.ImageABTextAB, _) => new("a pair with a picture or a text on both sides", """{ "picture": "cat", "text2": "It meows." }, { "text": "cat", "picture2": "cat" } or { "text": "cat", "text2": "It meows." }"""),
            (QuizFieldsType.Image, _) => new("the name of a picture", "\"cat\""),
            (QuizFieldsType.ToggleImage or QuizFieldsType.ChildToggleImage, _) => new("the name of a picture", Starred("cat")),
            (QuizFieldsType.ParentImage, _) => new("a picture with its size and its words", """{ "picture": "cat", "at": "-380 80", "size": 320, "children": [{ "text": "cat", "at": "-380 -180" }] }"""),
            (QuizFieldsType.ParentText, TemplateName.NumericalExpression) => new("a sum with its five parts", """{ "text": "Wheels", "children": ["5", "x", "2", "* 10", "wheels"] }"""),
            (QuizFieldsType.ParentText, TemplateName.DragMultipleImageTemplate) =>
                new("a place on the picture with the pictures that belong there", """{ "text": "Field", "at": "-210 -130", "zone": "220 180", "children": ["* cow", "fish"] }"""),
            (QuizFieldsType.ParentText, _) => new("a heading with what belongs below it", """{ "text": "Pets", "children": ["cat", "dog"] }"""),
            (QuizFieldsType.ParentToggleTextField, _) => new("a part of the sentence", """{ "text": "The cat" }, or the one mistake with its corrections, { "text": "are", "right": true, "children": ["* is", "am"] }"""),
            (QuizFieldsType.WordsGenerator, TemplateName.InstallPhrase or TemplateName.InstallPhraseDialogTemplate) => new("a sentence", "\"The cat sits on the mat.\""),
            (QuizFieldsType.WordsGenerator, TemplateName.DisassembleSentence) => new("a sentence, with | where a word might be cut by mistake", "\"the wind bl|ows\""),
            (QuizFieldsType.WordsGenerator, _) => new("a text with [ and ] around the words to find", "\"The cat [sits] on the mat.\""),
            (QuizFieldsType.DecoysGenerator, _) => new("words that fit nowhere with | between them", "\"dog | sun\", or \"\" for none"),
            (QuizFieldsType.ArrowsGenerator, _) => new("the way, with R, U, L and D for right, up, left and down", "\"R R U\""),
            (QuizFieldsType.ExtraWord, _) => new("the board, letter by letter, with . for blocked squares and / between rows", "\"C1 A T2 / A . E\""),
            (QuizFieldsType.ToggleFont, _) => new("the name of a font", $"{{ \"font\": \"{FontTable.All[^1].name}\" }}"),
            (_, TemplateName.SelectZoneTemplate) => new("a text with its place on the picture", Zone.Replace("cow", "* cow")),
            (_, TemplateName.SelectOnImageTemplate) => new("a text with its place on the picture", Zone),
            (_, TemplateName.WriteOnPicture or TemplateName.WriteOnPictures) => new("a text with its place on the picture", """{ "text": "cow", "at": "-280 -78" }"""),
            (_, TemplateName.CompleteFields) => new("a text with its place on the picture and the point that it names", """{ "text": "leaf", "at": "-330 0", "pointsTo": "-48/-24" }"""),
            (QuizFieldsType.Text, TemplateName.ViewPDF) => new("an address", "\"https://school.org/exam.pdf\" or \"{res}/exam.pdf\""),
            (_, TemplateName.CrossWords) => new("clues, each with the number of its word and that word in brackets", "\"1. It meows. [cat]\""),
            (_, TemplateName.MatchCards) => new("a number of seconds", "\"3\""),
            (_, TemplateName.SortingNumbers or TemplateName.WriteNumber) => new("a number", "\"12\""),
            (_, TemplateName.SelectNumber) => new("a number", Starred("12")),
            (QuizFieldsType.Text, TemplateName.WriteWord or TemplateName.DragLetterFormWord) => inPlace == 0 ? new("a word", "\"cat\"") : new("wrong letters", "\"xoy\""),
            (QuizFieldsType.Text, TemplateName.TableC1) => new("a heading", inPlace == 0 ? "\"In the water\"" : "\"On land\""),
            (QuizFieldsType.Text, TemplateName.MathApproach) => inPlace switch { 0 => new("a calculation", "\"36 : 3 = 12\""), 1 => new("a text", "\"Each child gets\""), _ => new("the result", "\"12\"") },
            (QuizFieldsType.ToggleText, TemplateName.MathApproach) => new("a unit", Starred("pears")),
            (QuizFieldsType.ToggleText or QuizFieldsType.ChildToggleText, _) => new("a text", Starred("The cat")),
            _ => new("a text", "\"The cat\""),
        };

        // Shows the text with and without the star, each with the heading's word for that state.
        // If those words were Wrong and Right, cat would give "cat" (wrong) or "* cat" (right).
        // Where the heading hides the switch, a star would mean nothing to the author, so only the
        // quoted text is shown. FieldReader takes the star off again and sets right to true.
        string Starred(string inText) => heading.HidesSwitch ? $"\"{inText}\"" : $"\"{inText}\" ({heading.WordFor(false).ToLowerInvariant()}) or \"* {inText}\" ({heading.WordFor(true).ToLowerInvariant()})";
    }
}
