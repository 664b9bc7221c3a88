using System.Text;
using System.Text.Json;
using System.Text.Json.Nodes;
using Norvel.Content;
using Norvel.Content.Building;
using Norvel.Content.Pictures;
using Norvel.Content.Sources;
using Norvel.Content.Templates;
using Norvel.Data;
using SkiaSharp;

namespace Norvel.Tests;

/// <summary>One mistake at a time in a copy of the course: it must be found and named with its file.</summary>
public sealed class FaultTests(FaultTests.Copy inCopy) : IClassFixture<FaultTests.Copy>
{
    const string Chapter = "course/999-test.json";

    /// <summary>Questions with what is said of them.</summary>
    public static readonly TheoryData<string, string> Careless = new()
    {
        { """{ "kind": "SelectPhrase", "ask": "?", "fields": [] }""", "there is no exercise kind \"SelectPhrase\"" },
        { """{ "kind": "Writing", "ask": "?", "fields": ["a"] }""", "the kind Writing can't be played" },
        { """{ "kind": "SelectPhrases", "ask": "?", "fields": ["* a"] }""", "there is only 1 answer, and this kind of question needs 2 to 8. Add more, such as \"The cat\" (wrong) or \"* The cat\" (right)" },
        { """{ "kind": "TrueOrFalse", "ask": "?", "fields": ["cat = It meows.", "* Yes", "No", "Perhaps"] }""", "there are 4 fields, and this kind of question takes 3 at most" },
        { """{ "kind": "TrueOrFalse", "ask": "?", "fields": ["cat = It meows.", "* Yes", "* No"] }""", "only one answer may be right" },
        { """{ "kind": "SelectPhrases", "ask": "?", "fields": ["a", "b", "c"] }""", "no answer is right" },
        { """{ "kind": "SelectZoneTemplate", "ask": "?", "fields": ["* cat", "a", "b"] }""", "no answer is right" },
        { """{ "kind": "SelectPictures", "ask": "?", "fields": ["* cat", "dgo", "fish"] }""", "there is no picture \"dgo\"" },
        { """{ "kind": "SelectPictures", "ask": "?", "fields": ["* cat", "accordion", "fish"] }""", "the picture \"accordion\" has no number yet" },
        { """{ "kind": "SelectPictures", "ask": "?", "fields": ["* cat", { "text": "dog" }, "fish"] }""", "field 2 \"dog\" should be the name of a picture" },
        { """{ "kind": "ConnectTextToText", "ask": "?", "fields": ["cat = meows", "dog"] }""", "field 2 \"dog\" should be a pair with = in the middle, such as \"cat = meows\"" },
        { """{ "kind": "CompleteParagraphBySentence", "ask": "?", "fields": ["The cat sits.", "dog"] }""", "no word of \"The cat sits.\" stands in brackets" },
        { """{ "kind": "CompleteParagraphBySentence", "ask": "?", "fields": ["[Tom] & Jerry", "dog"] }""", "can't show the sign &: write" },
        { """{ "kind": "CompleteParagraphBySentence", "ask": "?", "fields": ["The [cat] sits.", "dog | cat"] }""", "the extra word \"cat\" is an answer, too" },
        { """{ "kind": "CompleteParagraphBySentence", "ask": "?", "fields": [null, "dog"] }""", "field 1 can't be left out" },
        { """{ "kind": "SelectPhrases", "ask": "?", "layout": { "hieght": 90 }, "fields": ["* a", "b"] }""", "the layout of SelectPhrases has no \"hieght\"" },
        { """{ "kind": "SelectPhrases", "ask": "?", "tags": ["cooking"], "fields": ["* a", "b"] }""", "the tag \"cooking\" doesn't exist for this year and subject" },
        { """{ "kind": "SelectImageDialogTemplate", "ask": "?", "fields": ["Who?", "* cat", "dog"] }""", "field 2 \"cat\" should be the name of a picture and a text" },
        { """{ "kind": "ConnectImageToImage", "ask": "?", "fields": ["a", "b"] }""", "should be a pair with a picture or a text on both sides" },
        { """{ "kind": "MatchCards", "ask": "?", "fields": ["3", "a", "b"] }""", "should be a pair with a picture or a text on both sides" },
        { """{ "kind": "DirectionArrows", "ask": "?", "fields": ["bee-grid", "Go.", "R, U"] }""", "write the way with R, U, L and D" },
        { """{ "kind": "DirectionArrows", "ask": "?", "fields": ["bee-grid", "Go.", "R X"] }""", "write the way with R, U, L and D" },
        { """{ "kind": "DisassembleSentence", "ask": "?", "fields": ["alone"] }""", "there are no two words to part" },
        { """{ "kind": "SortingPhrases", "ask": "?", "fields": ["I eat.", "I eat.", "I eat."] }""", "fields 1 and 2 and 3 are the same (\"I eat.\")" },
        { """{ "kind": "SelectAudioTemplate", "ask": "?", "fields": ["cat", "* 12", "twelve"] }""", "nobody can speak \"12\"" },
        { """{ "kind": "SelectPhrases", "fields": ["* a", "b"] }""", "\"ask\" is missing" },
        { """{ "kind": "CorrectMistake", "ask": "?", "fields": [{ "text": "I" }, { "text": "am" }] }""", "no part is a mistake with a right correction" },
        { """{ "kind": "CorrectMistake", "ask": "?", "fields": [{ "text": "I" }, { "text": "is", "right": true, "children": ["are", "be"] }] }""", "\"is\" is marked as the mistake, but none of its corrections begins with \"* \"" },
        { """{ "kind": "CorrectMistake", "ask": "?", "fields": [{ "text": "I" }, { "text": "is", "children": ["* am", "be"] }] }""", "\"is\" has a right correction, but isn't marked as the mistake" },
        { """{ "kind": "CorrectMistake", "ask": "?", "fields": [{ "text": "I" }, { "text": "is", "right": true, "children": ["* is", "am"] }] }""", "“is” is the mistake and its own right correction" },
        { """{ "kind": "CorrectMistake", "ask": "?", "fields": [{ "text": "I" }, { "text": "is", "right": true, "children": ["* am", "be"] }, { "text": "sing", "right": true, "children": ["* singing", "sang"] }] }""", "only one part may be the mistake, and \"is\" and \"sing\" are marked" },
        { """{ "kind": "WriteOnPictures", "ask": "?", "fields": [false, { "picture": "cat", "children": ["cat"] }] }""", "the picture \"cat\" has no \"size\" yet" },
        { """{ "kind": "CrossWords", "ask": "?", "fields": ["C1 A T2 / A . . / R . .", "1. It meows. [cat]", "1. It has four wheels. [car]"] }""", "the word that begins at \"T2\" has no clue" },
        { """{ "kind": "FillInTables", "ask": "?", "fields": [false, { "text": "A", "children": ["* a"] }, { "text": "B", "children": ["* b"] }] }""", "no word is left to place" },
        { """{ "kind": "FillInTables", "ask": "?", "fields": [false, { "text": "A", "children": [["a"], "b"] }, { "text": "B", "children": ["b"] }] }""", ", field 2: take away the [ and ] around child 1" },
        { """{ "kind": "NumericalExpression", "ask": "?", "fields": [{ "text": "A", "children": ["1", "+", "* 1", "2"] }] }""", "a sum has 5 children" },
        { """{ "kind": "DragMultipleImageTemplate", "ask": "?", "fields": ["farm-yard", { "text": "A", "at": "0 0", "zone": "100 100", "right": false, "children": ["cow", "dog"] }] }""", "no picture belongs to a place" },
        { """{ "kind": "TableC1", "ask": "?", "fields": ["A", "B", "1 = cat", "3 = dog"] }""", "a picture belongs to neither column" },
        { """{ "kind": "CrossWords", "ask": "?", "fields": [". .", "1. a", "1. b"] }""", "write the board letter by letter" },
        { """{ "kind": "CrossWords", "ask": "?", "fields": ["CAT / A..", "1. a", "1. b"] }""", "write the board letter by letter" },
        { """{ "kind": "ViewPDF", "ask": "?", "fields": ["{res}/nothing.pdf"] }""", "there is no document \"{res}/nothing.pdf\"" },
        { """{ "kind": "ViewPDF", "ask": "?", "fields": ["www.school.org/exam"] }""", "\"www.school.org/exam\" can't be opened" },
        { """{ "kind": "SortingNumbers", "ask": "?", "fields": ["1", "2", "3"] }""", "field 1 should be true (number the places) or false: put false and a comma before \"1\"" },
        { """{ "kind": "CompleteParagraphBySentence", "ask": "?", "fields": ["The [cat] [sits on the mat.", "dog"] }""", "\"[sits\" has an opening bracket but no closing one: write \"[sits]\"" },
        { """{ "kind": "SelectZoneTemplate", "ask": "?", "fields": ["farm-yard", "* cow", "hen"] }""", "\"cow\" has no place on the picture yet: it needs \"at\" and \"zone\"" },
        { """{ "kind": "SelectZoneTemplate", "ask": "?", "fields": ["farm-yard", { "text": "cow", "right": true, "zone": "10 10" }, "hen"] }""", "it needs \"at\"" },
        { """{ "kind": "SelectZoneTemplate", "ask": "?", "fields": ["farm-yard", { "text": "cow", "right": true, "at": "31;-163", "zone": "10,10" }, "hen"] }""", "\"at\" should be two numbers such as" },
        { """{ "kind": "SelectZoneTemplate", "ask": "?", "fields": ["farm-yard", { "text": "* cow", "at": "0 0", "zone": "9 9" }, { "text": "* hen", "at": "0 0" }] }""", "\"hen\" has no place on the picture yet: it needs \"zone\"" },
        { """{ "kind": "WriteOnPictures", "ask": "?", "fields": [false, { "picture": "cat", "size": 320, "at": "0 0", "children": ["cat"] }, { "picture": "dog", "size": 320, "children": [] }] }""", "\"dog\" has no place yet: it needs \"at\"" },
        { """{ "kind": "ConnectFontPhrasesTemplate", "ask": "?", "fields": ["sun", { "font": "Arial" }, "sun", "moon"] }""", "the font \"Arial\" doesn't exist" },
        { """{ "kind": "WriteNumber", "ask": "?", "fields": ["twelve"] }""", "can't be typed with the number keys" },
        { """{ "kind": "WriteNumber", "ask": "?", "fields": ["£12.95"] }""", "can't be typed with the number keys" },
        { """{ "kind": "WriteNumber", "ask": "?", "fields": ["20 €"] }""", "can't be typed with the number keys" },
        { """{ "kind": "WriteNumber", "ask": "?", "fields": ["25 %"] }""", "can't be typed with the number keys" },
        { """{ "kind": "WriteNumber", "ask": "?", "fields": ["−5°"] }""", "can't be typed with the number keys" },
        { """{ "kind": "WriteNumber", "ask": "?", "fields": ["5²"] }""", "can't be typed with the number keys" },
        { """{ "kind": "SelectNumber", "ask": "?", "fields": ["* twelve", "13", "14"] }""", "field 1 \"twelve\" should be a number" },
        { """{ "kind": "TableC1", "ask": "?", "fields": ["In the water", "On land", "fish = 1", "2 = cat"] }""", "field 3 \"1\" should be the number of a column and the name of a picture" },
        { """{ "kind": "SelectPhrases", "ask": "?", "picture": "cat", "fields": ["* a", "b"] }""", "\"picture\" means nothing here: it belongs to one of the \"fields\"" },
        { """{ "kind": "CrossWords", "ask": "?", "fields": ["S1 Œ U R", "1. a", "1. b"] }""", "nobody can type \"Œ\" into one square" },
        { """{ "kind": "SelectPhrases", "ask": "?", "fields": ["* a", "a "] }""", "fields 1 and 2 are the same (\"a\"), once right and once wrong" },
        { """{ "kind": "SelectPhrases", "ask": "?", "layout": { "fontSize": 500 }, "fields": ["* a", "b"] }""", "\"fontSize\" of the layout is 500, and no more than 110 fits" },
        { """{ "kind": "MatchCards", "ask": "?", "fields": [{ "text": "dog", "picture2": "dog" }, { "text": "fish", "picture2": "fish" }, { "text": "cat", "picture2": "cat" }] }""", "put \"3\" and a comma before \"dog\"" },
        { """{ "kind": "SelectPhrases", "ask": "?", "layout": { "height": "90" }, "fields": ["* a", "b"] }""", "\"height\" of the layout is a number" },
        { """{ "kind": "SelectPhrases", "ask": "?", "ask": "Again?", "fields": ["* a", "b"] }""", "\"ask\" is there twice" },
        { """{ "kind": "SelectPhrases", "ask": null, "fields": ["* a", "b"] }""", "\"ask\" has no value" },
        { """{ "kind": "SelectPhrases", "question": "?", "fields": ["* a", "b"] }""", "\"question\" means nothing here; possible are kind, ask, " },
        { """{ "kind": "CrossWords", "ask": "?", "fields": ["C1 A T2 / A . E", "1. It meows. [cat]", "1. It has four wheels. [car] 2. Five and five. [ten]"] }""", "clue 1 asks for \"car\", and on the board \"CA\" stands there from top to bottom" },
        { """{ "kind": "CrossWords", "ask": "?", "fields": ["C1 A / A . E / R . N", "1. It meows. [cat]", "1. It has four wheels. [car]"] }""", "row 1 has 2 squares, others have 3: a letter, a \".\" for an empty square" },
        { """{ "kind": "CrossWords", "ask": "?", "fields": ["C1 A T / A . E / R . N", "1. It meows. [cat]", "1. It has four wheels. [car] 2. Five and five. [ten]"] }""", "no square of the board has the number 2: write it behind the letter with which \"ten\" begins, such as T2" },
        { """{ "kind": "CrossWords", "ask": "?", "fields": ["C1 A T / A . E / R . N", "1. It meows. [cat]", "1. It has four wheels. [car]"] }""", "no clue asks for the \"E\" in row 2" },
        { """{ "kind": "CrossWords", "ask": "?", "fields": ["C1 A T / A . . / R . .", "1. It meows.", "1. It has four wheels. [car]"] }""", "clue 1 doesn't say which word it asks for" },
        { """{ "kind": "CrossWords", "ask": "?", "fields": ["C1 A T / A . . / R . .", "1. [cat]", "1. It has four wheels. [car]"] }""", "clue 1 says nothing about \"cat\"" },
        { """{ "kind": "SelectPhrases", "ask": "?", "fields": ["* a", "b", "c", "b"] }""", "fields 2 and 4 are the same (\"b\"): write something else in one of them" },
        { """{ "kind": "SelectPictures", "ask": "?", "fields": ["* cat", "dog", "cat"] }""", "fields 1 and 3 are the same, once right and once wrong" },
        { """{ "kind": "FillInTables", "ask": "?", "fields": [false, { "text": "A", "children": ["a", "c", "c"] }, { "text": "B", "children": ["b"] }] }""", "children 2 and 3 of field 2 are the same (\"c\")" },
        { """{ "kind": "FillInTables", "ask": "?", "fields": [false, { "text": "A", "children": ["a"] }, { "text": "B" }] }""", "field 3 has no \"children\" yet, the words that belong to it" },
        { """{ "kind": "SortingNumbers", "ask": "?", "fields": [false, "105", "501", "150", "510"] }""", "\"501\" stands before \"150\"" },
        { """{ "kind": "NumericalExpression", "ask": "?", "fields": [{ "text": "Wheels", "children": ["5", "x", "2", "* 11", "wheels"] }] }""", "\"5 x 2 = 11\" is wrong" },
        { """{ "kind": "NumericalExpression", "ask": "?", "fields": [{ "text": "Wheels", "children": ["5", "2", "x", "* 10", "wheels"] }] }""", "a sum has 5 children" },
        { """{ "kind": "CompleteParagraphBySentence", "ask": "?", "fields": ["7 + 8 = [16]", "14"] }""", "\"7 + 8 = 16\" is wrong" },
        { """{ "kind": "CompleteParagraphBySentence", "ask": "?", "fields": ["The [cat] sits.", "scene-farm"] }""", "field 2 \"scene-farm\" should be words that fit nowhere" },
        { """{ "kind": "CompleteParagraphBySentence", "ask": "?", "fields": ["The [cat] sits.", "dog, sun"] }""", "part wrong words with |, such as \"dog | sun\"" },
        { """{ "kind": "TableC1", "ask": "?", "fields": ["In the water", "1 = fish", "1 = fish", "2 = cat"] }""", "field 2 \"1 = fish\" should be a heading" },
        { """{ "kind": "CreateSummary", "ask": "?", "fields": ["Our farm", false, false, "cow = Cows give milk."] }""", "field 3 is no switch" },
        { """{ "kind": "SelectZoneTemplate", "ask": "?", "fields": ["farm-yard", { "text": "* cow", "at": "-2800 -78", "zone": "230 210" }, { "text": "hen", "at": "15 -139", "zone": "140 130" }] }""", "the place \"-2800 -78\" lies outside the picture" },
        { """{ "kind": "SelectZoneTemplate", "ask": "?", "fields": ["farm-yard", { "text": "* cow", "at": "-280 -78", "zone": "2300 2100" }, { "text": "hen", "at": "15 -139", "zone": "140 130" }] }""", "a zone of \"2300 2100\" is larger than the picture" },
        { """{ "kind": "WriteOnPicture", "ask": "?", "fields": ["farm-yard", false, { "text": "cow", "at": "-2800 -78" }] }""", "the place \"-2800 -78\" lies outside the screen" },
        { """{ "kind": "WriteOnPicture", "ask": "?", "fields": ["bed-room", false, { "text": "bed", "at": "202 -15" }, { "text": "books", "at": "225 -15" }] }""", "\"books\" lies over \"bed\" on the picture" },
        { """{ "kind": "WriteOnPicture", "ask": "?", "fields": ["bed-room", false, { "text": "a very comfortable bed", "at": "-150 0" }, { "text": "a large heap of books", "at": "150 0" }] }""", "\"a large heap of books\" lies over" },
        { """{ "kind": "WriteOnPictures", "ask": "?", "fields": [false, { "picture": "cat", "size": 320, "at": "0 0", "children": [{ "text": "cat", "at": "0 -200" }, { "text": "tail", "at": "90 -180" }] }] }""", "\"tail\" lies over \"cat\"" },
        { """{ "kind": "CompleteFields", "ask": "?", "fields": ["farm-yard", { "text": "cow", "at": "-500 0", "pointsTo": "0/0" }, { "text": "hen", "at": "-500 60", "pointsTo": "9/9" }] }""", "\"hen\" lies over \"cow\"" },
        { """{ "kind": "SelectZoneTemplate", "ask": "?", "fields": ["farm-yard", { "text": "* cow", "at": "-280 -78", "zone": "230 210" }, { "text": "hen", "at": "-250 -60", "zone": "200 230" }] }""", "\"hen\" lies over \"cow\"" },
        { """{ "kind": "DragMultipleImageTemplate", "ask": "?", "fields": ["farm-yard", { "text": "Field", "at": "-210 -130", "zone": "220 180", "children": ["* cow"] }, { "text": "Tree", "at": "-210 -130", "zone": "90 90", "children": ["* bird"] }] }""", "\"Tree\" lies over \"Field\"" },
        { """{ "kind": "DragLetterFormWord", "ask": "?", "fields": [{ "text": "sotne", "says": "stone" }, "xy"] }""", "\"sotne\" is spoken as \"stone\": which one is meant?" },
        { """{ "kind": "SelectPhrases", "ask": "?", "fields": [{ "text": "* a stone", "says": "a stonne" }, "b"] }""", "\"a stone\" is spoken as \"a stonne\"" },
        { """{ "kind": "SelectPhrases", "ask": "?", "situation": { "title": "Farm", "mathSigns": true }, "fields": ["* a", "b"] }""", "the situation says nothing" },
        { """{ "kind": "SelectPhrases", "ask": "?", "seconds": 2, "fields": ["* a", "b"] }""", "nobody can answer in 2 seconds" },
        { """{ "kind": "DirectionArrows", "ask": "?", "fields": ["bee-grid", "R R U", "Bring the bee home."] }""", "fields 2 and 3 seem to have changed places" },
        { """{ "kind": "InstallPhrase", "ask": "?", "fields": ["The dog eats.", "eats."] }""", "the extra word \"eats.\" is an answer, too" },
        { """{ "kind": "MathApproach", "ask": "?", "fields": ["36 : 3 = 13", "Each child gets", "12", "pears", "Each gets 12."] }""", "\"36 : 3 = 13\" is wrong" },
        { """{ "kind": "SelectPhrases", "ask": "ما هذا؟", "fields": ["* a", "b"] }""", "this chapter is taught in English, and the question stands in other letters" },
    };

    /// <summary>Nothing is wrong with it but what the exercises bring.</summary>
    static string ChapterOf(string inExercises) => $$"""{ "year": "Year 3", "subject": "English", "group": "Reading", "title": "Test", "picture": "star", "exercises": [{{inExercises}}] }""";

    [Theory]
    [MemberData(nameof(Careless))]
    public void AQuestion(string inQuestion, string inFault)
    {
        var place = Careless.Index().First(row => row.Item.Data == (inQuestion, inFault)).Index;
        Assert.Contains(inCopy.OfCareless(place), fault => fault.Sentence.Contains(inFault));
    }

    /// <summary>Two questions of one chapter, and what is said of the second one; nothing where both are meant.</summary>
    [Fact]
    public void QuestionsThatLookTheSame()
    {
        const string Other = "where something else is right", Copy = "was a copy forgotten?";
        (string First, string Second, string Fault)[] pairs =
        [
            (Ask("SelectPhrases", "Bigger?", """ "* A cat", "A mouse" """), Ask("SelectPhrases", "Bigger?", """ "* A mouse", "A cat" """), Other),
            (Ask("SelectPhrases", "Smaller?", """ "* A mouse", "A cat" """), Ask("SelectPhrases", "Smaller?", """ "A cat", "* A mouse" """), Copy),
            (Ask("SelectPhrases", "Larger?", """ "* A cat", "A mouse" """), Ask("SelectPhrases", "Larger?", """ "* A cow", "A cat" """), ""),
            (Ask("SortingPhrases", "Order.", """ "I eat.", "I sleep.", "I wake up." """), Ask("SortingPhrases", "Order.", """ "I sleep.", "I eat.", "I wake up." """), Other),
            (Ask("ConnectTextToText", "Match.", """ "cat = meows", "dog = barks" """), Ask("ConnectTextToText", "Match.", """ "cat = barks", "dog = meows" """), Other),
            (Ask("TableC1", "Where?", """ "Water", "Land", "1 = fish", "2 = cat" """), Ask("TableC1", "Where?", """ "Water", "Land", "1 = fish", "1 = cat" """), Other),
            (Ask("FillInTables", "Sort.", """ false, { "text": "Water", "children": ["fish"] }, { "text": "Land", "children": ["cat"] } """), Ask("FillInTables", "Sort.", """ false, { "text": "Water", "children": ["cat"] }, { "text": "Land", "children": ["fish"] } """), Other),
            (Ask("WriteNumber", "How many wheels do 5 bikes have?", "\"10\""), Ask("WriteNumber", "How many wheels do 5 bikes have?", "\"12\""), Other),
            (Ask("MathApproach", "3 bikes: how many wheels?", """ "3 x 2 = 6", "There are", "6", "wheels", "I count." """), Ask("MathApproach", "3 bikes: how many wheels?", """ "3 + 2 = 5", "There are", "5", "wheels", "I count." """), Other),
            (Ask("SelectWord", "Who sees?", """ "The [cat] sees the dog." """), Ask("SelectWord", "Who sees?", """ "The cat sees the [dog]." """), Other),
            (Ask("SelectWord", "Who hears?", """ "The [cat] hears the dog." """), Ask("SelectWord", "Who hears?", """ "The [dog] hears the cat." """), ""),
            (Ask("CompleteParagraphBySentence", "Fill in.", """ "The [cat] is small, the [cow] is large.", "" """), Ask("CompleteParagraphBySentence", "Fill in.", """ "The [cow] is small, the [cat] is large.", "" """), Other),
            (Ask("CompleteParagraphByWriting", "Write.", """ "A cat [meows]." """), Ask("CompleteParagraphByWriting", "Write.", """ "A dog [barks]." """), ""),
            (Ask("InstallPhrase", "Build.", """ "He is tall.", "" """), Ask("InstallPhrase", "Build.", """ "He is small.", "" """), ""),
            (Ask("SelectAudioTemplate", "Which one meows?", """ "cat", { "text": "* 1", "says": "the cat" }, { "text": "2", "says": "the dog" } """), Ask("SelectAudioTemplate", "Which one meows?", """ "cat", { "text": "1", "says": "the fish" }, { "text": "* 2", "says": "the cat" } """), ""),
            // A word to write is not there yet, a given one is.
            (Ask("WriteOnPicture", "Write.", """ "farm-yard", false, { "text": "cow", "at": "-260 -120" } """), Ask("WriteOnPicture", "Write.", """ "farm-yard", false, { "text": "hen", "at": "-260 -120" } """), Other),
            (Ask("WriteOnPicture", "Name it.", """ "farm-yard", false, { "text": "cow", "at": "-260 -120" }, { "text": "yard", "right": true, "at": "260 120" } """), Ask("WriteOnPicture", "Name it.", """ "farm-yard", false, { "text": "cow", "at": "-260 -120" }, { "text": "farm", "right": true, "at": "260 120" } """), ""),
            (Ask("WriteOnPictures", "Name both.", """ false, { "picture": "cat", "at": "0 80", "size": 320, "children": [{ "text": "cat", "at": "0 -180" }] } """), Ask("WriteOnPictures", "Name both.", """ false, { "picture": "cat", "at": "0 80", "size": 320, "children": [{ "text": "pet", "at": "0 -180" }] } """), Other),
            (Ask("NumericalExpression", "How many?", """ { "text": "Wheels", "children": ["5", "* x", "2", "* 10", "wheels"] } """), Ask("NumericalExpression", "How many?", """ { "text": "Wheels", "children": ["5", "* +", "2", "* 7", "wheels"] } """), Other),
            // A nose in a face, and a word that is written otherwise than it sounds.
            (Ask("SelectOnImageTemplate", "Look.", """ "farm-yard", { "text": "cow", "at": "-280 -78", "zone": "230 210" }, { "text": "nose", "at": "-300 -60", "zone": "60 60" } """), Ask("SelectPhrases", "Say.", """ { "text": "* read", "says": "red" }, "cat" """), ""),
        ];
        var exercises = pairs.Select(static pair => $$"""{ "questions": [{{pair.First}}, {{pair.Second}}] }""");
        var faults = inCopy.FindFaults(Chapter, ChapterOf(string.Join(',', exercises)));
        Assert.Equal(pairs.Index().Where(static pair => pair.Item.Fault != "").Select(static pair => $"exercise {pair.Index + 1}, question 2"), faults.Select(static fault => fault.Sentence.Split(':')[0]));
        Assert.All(pairs.Where(static pair => pair.Fault != "").Zip(faults), static named => Assert.Contains(named.First.Fault, named.Second.Sentence));

        static string Ask(string inKind, string inAsk, string inFields) => $$"""{ "kind": "{{inKind}}", "ask": "{{inAsk}}", "fields": [{{inFields}}] }""";
    }

    /// <summary>Whatever the board of a crossword loses: its clues still know the words.</summary>
    [Fact]
    public void ACrosswordThatIsCutShort()
    {
        string[] board = ["C1", "A", "T2", "/", "A", ".", "E", "/", "R", ".", "N"];
        var cut = board.Index().Select(lost => string.Join(' ', board.Where((_, place) => place != lost.Index)))
            .Concat(["C1 A T2 / A . E", "A . E / R . N", "C1 A T2 / R . N"]).Prepend(string.Join(' ', board)).ToList();
        var questions = cut.Select(static board => $$"""{ "kind": "CrossWords", "ask": "?", "fields": ["{{board}}", "1. It meows. [cat]", "1. It drives. [car] 2. Five and five. [ten]"] }""");
        var faults = inCopy.FindFaults(Chapter, ChapterOf($$"""{ "questions": [{{string.Join(',', questions)}}] }"""));
        Assert.Equal(Enumerable.Range(2, cut.Count - 1), faults.Select(static fault => int.Parse(fault.Sentence.Split("question ")[1].Split(':')[0])).Distinct());
    }

    [Theory]
    [InlineData("texts/zz.json", """{ "HubLearn": { "ar": "أ", "fr": "a", "en": "a" } }""", "the text \"HubLearn\" is already in texts/hub.json")]
    [InlineData("texts/zz.json", """{ "New": { "ar": "أ", "fr": "a", "en": "a" }, "New": { "ar": "أ", "fr": "a", "en": "a" } }""", "\"New\" is there twice")]
    [InlineData("texts/zz.json", """{ "New": { "ar": "", "fr": "a", "en": "a" } }""", "the text \"New\" is missing in \"ar\"")]
    [InlineData("course/301-zz.json", """{ "title": "Again" }""", "has the same number as course/301-")]
    [InlineData("course/again.json", """{ "title": "Again" }""", "the name must begin with the chapter's number")]
    [InlineData("course.json", """{ "subjects": [{ "id": 120, "name": "Chess" }] }""", "subjects have numbers from 1 to 99, not 120")]
    [InlineData("course/1000-zz.json", "{}", "the chapter's number, 1 to 999")]
    [InlineData("course/590-zz.json.txt", "{}", "and end with .json")]
    [InlineData(Chapter, """{ "year": "Year 3", "subject": "English", "group": "Reading", "title": "Test", "picture": "star", "exercises": [null] }""", "exercise 1 should be written { \"title\": … }")]
    [InlineData(Chapter, """{ "title": "L�-bas" }""", "save the file as UTF-8")]
    [InlineData(Chapter, """{ "year": "Year 3", "subject": "English", "group": "Reading", "title": "Test", "picture": "star", "exercises": "none" }""", "put [ and ] around what follows \"exercises\": [\"none\"]")]
    [InlineData(Chapter, """{ "year": "Year 3", "subject": "English", "group": "Reading", "title": "Test", "picture": "star", "exercises": { "questions": [{ "kind": "SelectPhrase" }] } }""", "exercise 1, question 1: there is no exercise kind \"SelectPhrase\": is it \"SelectPhrases\"?")]
    [InlineData(Chapter, "", "the file is empty")]
    [InlineData("documents/zz.srt", "L�-bas", "save the file as UTF-8")]
    [InlineData(Chapter, """{ "year": "Year 30", "subject": "English", "group": "Reading", "title": "Test", "picture": "star" }""", "the year \"Year 30\" doesn't exist: write one of \"Year 3\"")]
    [InlineData("treasures.json", """{ "petItemCategories": [{ "id": 1, "items": [{ "id": 1, "name": "Boxer", "picture": "scarf", "equipments": [{ "section": 0 }, { "section": 1 }] }] }] }""", "\"Boxer\" has several pieces in one place")]
    [InlineData("program.json", """{ "countries": [{ "name": "Tunisia", "states": [{ "name": "Tozeur" }] }], "translations": [{ "text": "Tunisia", "ar": "تونس", "fr": "Tunisie", "en": "Tunisia" }] }""", "\"Tozeur\" is missing in \"translations\"")]
    [InlineData("course.json", """{ "years": [{ "id": 3, "name": "Year 3" }], "subjects": [{ "id": 1, "name": "English" }], "tags": [{ "id": 1, "name": "animals", "year": "Year 3", "subject": "Englsh" }] }""", "the subject \"Englsh\" doesn't exist: is it \"English\"?")]
    [InlineData("treasures.json", """{ "notifications": [{ "id": 1, "title": "News", "action": 1, "redirectTo": "99" }] }""", "the message \"News\" leads to no screen")]
    [InlineData("treasures.json", """{ "notifications": [{ "id": 1, "title": "News", "action": 1, "redirectTo": "subjects" }] }""", "the message \"News\" leads to no screen")]
    [InlineData("treasures.json", """{ "notifications": [{ "id": 1, "title": "News", "action": 1, "redirectTo": "7" }] }""", "the message \"News\" leads to no screen")]
    [InlineData("treasures.json", """{ "notifications": [{ "id": 1, "title": "News", "action": 2, "redirectTo": "www.school.org" }] }""", "the message \"News\" leads to no page")]
    [InlineData("treasures.json", """{ "notifications": [{ "id": 1, "title": "News", "action": 7 }] }""", "the message \"News\" has an \"action\" that doesn't exist")]
    [InlineData("treasures.json", """{ "competitions": [{ "id": 1, "startDate": "2026-9-1", "endDate": "2026-10-01", "displayedTitle": "Race" }] }""", "the contest \"Race\" needs a first and a last day")]
    [InlineData("treasures.json", """{ "competitions": [{ "id": 1, "startDate": "2026-10-01", "endDate": "2026-09-01", "displayedTitle": "Race" }] }""", "the contest \"Race\" needs a first and a last day")]
    [InlineData("templates.json", """{ "templates": [{ "name": "Story", "model": { "simpleTypes": [{ "type": "Text" }] } }, { "name": "Story", "model": { "simpleTypes": [{ "type": "Text" }] } }] }""", "the kind Story is there twice")]
    [InlineData("templates.json", """{ "templates": [{ "name": "Story", "model": { "id": 70, "simpleTypes": [{ "type": "Text" }] } }, { "name": "ReadText", "model": { "id": 70 } }] }""", "ReadText has the same \"id\" as Story: 70")]
    [InlineData("templates.json", """{ "templates": [{ "name": "Story", "model": { "names": [{ "language": 10, "name": "Story" }] } }] }""", "Story has no name in \"ar\"")]
    [InlineData("templates.json", """{ "templates": [{ "name": "Story" }] }""", "\"simpleTypes\" must say which fields Story has")]
    [InlineData("templates.json", "{\n\"templates\": [{ \"name\": \"Storry\" }] }", "template 1: \"name\" can't be \"Storry\": is it \"Story\"?")]
    [InlineData("templates.json", """{ "templates": [{ "model": { "id": 70 } }] }""", "template 1: \"name\" is missing")]
    [InlineData("clips/clips.txt", "201\t10\tcat\n201\t10\tdog\n", "the number 201 is given twice")]
    [InlineData("clips/clips.txt", "100201\t10\tcat\n", "the sound clips/100201.ogg (\"cat\") is missing")]
    [InlineData("drawings/zz.svg", """<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 9 9"><use href="#dgo"/></svg>""", "shows the picture \"dgo\", which does not exist")]
    [InlineData("drawings/zz.svg", """<svg xmlns="http://www.w3.org/2000/svg" width="100%"><rect width="9" height="9"/></svg>""", "it doesn't say how large it is")]
    [InlineData("drawings/zz.svg", """<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 9"><rect width="9" height="9"/></svg>""", "it doesn't say how large it is")]
    [InlineData("drawings/zz.svg", """<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 9 9"><rect x="20" width="9" height="9"/></svg>""", "nothing of it is seen")]
    [InlineData("drawings/zz.svg", """<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 9 9"><image href="photo.png" width="9" height="9"/></svg>""", "the picture \"photo.png\" lies beside it")]
    [InlineData("drawings/zz.svg", """<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 9 9"><use href="#zz"/></svg>""", "shows itself")]
    public void AFile(string inFile, string inText, string inFault) =>
        Assert.Contains(inCopy.FindFaults(inFile, inText), fault => fault.File == inFile && fault.Sentence.Contains(inFault));

    /// <summary>What follows from a new kind whose name nobody knows yet, or that no class plays, would only lead away from it.</summary>
    [Theory]
    [InlineData("\"name\": \"SelectNumber\"", "\"name\": \"SortingWords\"", "\"name\" can't be \"SortingWords\". If it is new, add it at the end of TemplateName")]
    [InlineData("SelectNumberTemplate", "SortingWordsTemplate", "lessons use SelectNumber, but nobody can play it yet: SortingWordsTemplate has no line in ExerciseAssets")]
    public void ANewKindThatIsHalfThere(string inOld, string inNew, string inFault)
    {
        var kinds = File.ReadAllText(Path.Combine(TestContent.Folder, TemplateFile.Name));
        var fault = Assert.Single(inCopy.FindFaults(TemplateFile.Name, kinds.Replace(inOld, inNew)), static fault => !fault.Sentence.Contains("there is no exercise kind \"SelectNumber\""));
        Assert.Contains(inFault, fault.Sentence);
    }

    /// <summary>None hides another or is told twice, and whoever has never programmed understands them.</summary>
    [Fact]
    public void MistakesInSeveralPlaces()
    {
        const string Text = """
            { "year": "Year 3", "subject": "English", "group": "Reading", "title": "Test", "picture": "star", "comingSoon": true, "exercises": [
              { "questions": [
                { "kind": "SelectPhrases", "asks": "Which?", "fields": ["* a", "b"] },
                { "kind": "SelectPhrases", "ask": "Which one?", "seconds": "twenty", "fields": ["* a", { "txt": "b" }] }] },
              { "situation": "Once upon a time.", "questions": [
                { "kind": "ConnectTextToText", "ask": "Match.", "fields": ["cat - meows", "dog = barks"] },
                { "kind": "SelectPictures", "ask": "Which?", "fields": "* cat" },
                { "kind": "SelectPhrases", "ask": "Which?", "fields": ["a", { "text": 5, "right": "yes" }] }] }] }
            """;
        var faults = inCopy.FindFaults(Chapter, Text);
        string[] expected =
        [
            "3: exercise 1, question 1: \"asks\" means nothing here: is it \"ask\"?",
            "4: exercise 1, question 2: \"seconds\" should be a whole number",
            "4: exercise 1, question 2, field 2: \"txt\" means nothing here: is it \"text\"?",
            "5: exercise 2: put { and } around what follows \"situation\", and say what it is: { \"text\": \"Once upon a time.\" }",
            "7: exercise 2, question 2: put [ and ] around what follows \"fields\": [\"* cat\"]",
            "8: exercise 2, question 3, field 2: put quotation marks around what follows \"text\": \"5\"",
            "8: exercise 2, question 3, field 2: \"right\" should be true or false",
            "6: exercise 2, question 1: field 1 \"cat - meows\" should be a pair",
        ];
        Assert.True(expected.Length == faults.Count, string.Join("\n", faults));
        Assert.All(expected.Zip(faults), static pair => Assert.StartsWith(pair.First, $"{pair.Second.Line}: {pair.Second.Sentence}"));
        Assert.DoesNotContain(faults, static fault => Enum.GetNames<QuizFieldsType>().Any(type => type is not "Text" && fault.Sentence.Contains(type)) || fault.Sentence.Contains("System."));
    }

    /// <summary>Whoever writes what a sentence gives as an example isn't told that it is wrong, too.</summary>
    [Fact]
    public void EveryExampleIsRight()
    {
        var questions = TemplateFile.ReadKinds(TestContent.Folder, new Faults()).Where(static kind => kind.Value.isDone).Select(static kind =>
        {
            var fields = kind.Value.simpleTypes.Select((slot, place) =>
            {
                var reader = new Utf8JsonReader(Encoding.UTF8.GetBytes(FieldForm.Of(kind.Key, slot.type, place).Sample), isFinalBlock: true, default);
                return JsonNode.Parse(ref reader);
            });
            return new JsonObject { ["kind"] = kind.Key.ToString(), ["ask"] = "?", ["fields"] = new JsonArray([.. fields]) }.ToJsonString();
        });
        var chapter = ChapterOf($$"""{ "questions": [{{string.Join(',', questions)}}] }""");
        Assert.DoesNotContain(inCopy.FindFaults(Chapter, chapter), static fault => fault.Sentence.Contains("should be") || fault.Sentence.Contains("it needs") || fault.Sentence.Contains("there is no "));
    }

    /// <summary>A sign that is missing, too many or another one hides the rest of its file: the sentence must lead to it.</summary>
    [Theory]
    [InlineData("""{ "title": "Test" "about": "?" }""", "a comma is probably missing before \"about\". The rest")]
    [InlineData("""{ "title": "The "best" test" }""", "a quotation mark is missing or too many before best.")]
    [InlineData("{ \"title\": \"Test,\n\"about\": \"?\" }", "the text \"Test,\" has no closing quotation mark on its line")]
    [InlineData("""{ "title": “Test” }""", "write \" instead of “ before Test")]
    [InlineData("""{ title: "Test" }""", "a quotation mark is missing before title")]
    [InlineData("""{ "exercises": [{ "questions": [] ] }""", "there is a ] too many, or a } is missing before it")]
    [InlineData("""{ "exercises": [{ "questions": [] }, "title": "B" }] }""", "a { is missing before \"title\"")]
    [InlineData("""{ "title" "Test" }""", "a colon is missing before \"Test\"")]
    [InlineData("""{ "locked": True }""", "write true instead of True")]
    [InlineData("""{ "title": "Test"، "about": "?" }""", "write the ordinary comma , instead of ، between \"Test\" and \"about\"")]
    [InlineData("""{ "title": "Test"؛ "about": "?" }""", "write the ordinary comma , instead of ؛")]
    [InlineData("""{ "title"؛ "Test" }""", "write a colon instead of ؛")]
    [InlineData("""{ "title": "Test”, "about": "?" }""", "write \" instead of ” behind Test")]
    [InlineData("{ \"title\": \"Test”,\n\"about\": \"?\" }", "write \" instead of ”")]
    [InlineData("{ \"title\": \"A « test »\n\"about\": \"?\" }", "the text \"A « test »\" has no closing quotation mark on its line")]
    [InlineData("""{ "title": « Test » }""", "write \" instead of «")]
    [InlineData("""{ "examSeconds": ٢٠ }""", "numbers are written with the digits 0 to 9: 20 instead of ٢٠")]
    [InlineData("""{ "examSeconds": 2,5 }""", "a number has no comma in it")]
    [InlineData("{ \"title\"\u00a0: \"Test\" }", "a sign that nobody sees stands before the :")]
    [InlineData("{ \"title\": \"Te\tst\" }", "there is a tab behind \"Te\"")]
    [InlineData("""{ "title": "Test",, "about": "?" }""", "there is a comma too many")]
    [InlineData("""{ "exercises": ({ "questions": [] }) }""", "write [ instead of (")]
    [InlineData("""{ "exercises": {"a", "b"} }""", "A list stands between [ and ]")]
    [InlineData("""{ "exercises": ]{ "questions": [] }[ }""", "this bracket is turned round: write [ instead of ]")]
    [InlineData("""{ "exercises": [] """, "the file ends too early: a } or ] is missing")]
    public void ASign(string inText, string inFault) => AFile(Chapter, inText, inFault);

    /// <summary>The next line is right: nobody finds anything there.</summary>
    [Fact]
    public void ACommaMissingAtTheEndOfALine() =>
        Assert.Contains(inCopy.FindFaults(Chapter, "{\n\"title\": \"Test\"\n\n\"about\": \"?\" }"), static fault => fault.Line == 2 && fault.Sentence.StartsWith("a comma is missing at the end of this line"));

    /// <summary>Where it is plain what is meant, one run names them all, and what is wrong behind them.</summary>
    [Fact]
    public void SignsOfAnotherKeyboardOnEveryLine()
    {
        const string Text = """
            { “year”: “Year 3”، "subject": "English"، "group": "Reading",
              "title": "Test"
              "picture": "star"؛ "exercises": [{ "questions": [
                { "kind": "SelectPhrases", "ask": "Which?", "seconds": ٢٠، "fields": ["* a"، "b"] }
                { "kind": "SelectPhrase", "ask": "Which?", "fields": ["* a", "b"] }] }] }
            """;
        string[] expected = ["1: texts need", "1: texts need", "1: write the ordinary comma", "2: a comma is missing", "3: write the ordinary comma", "4: numbers are", "4: write the ordinary comma", "4: a comma is missing", "5: exercise 1, question 2: there is no exercise kind"];
        var faults = inCopy.FindFaults(Chapter, Text);
        Assert.True(expected.Length == faults.Count, string.Join("\n", faults));
        Assert.All(expected.Zip(faults), static pair => Assert.StartsWith(pair.First, $"{pair.Second.Line}: {pair.Second.Sentence}"));
    }

    /// <summary>However a program says how large its drawing is.</summary>
    [Theory]
    [InlineData("""xmlns="http://www.w3.org/2000/svg" viewBox="0,0,20,10" """)]
    [InlineData("""xmlns="http://www.w3.org/2000/svg" width="210mm" height="105mm" viewBox="0  0 20  10" """)]
    [InlineData("""xmlns="http://www.w3.org/2000/svg" width="20px" height="10" """)]
    [InlineData("""width="15pt" height="7.5pt" """)]
    public void ADrawingIsSeenWhole(string inRoot)
    {
        Assert.Empty(inCopy.FindFaults("drawings/zz.svg", $"""<svg {inRoot}><defs><rect id="part" width="10" height="10"/></defs><use href="#part" x="10"/></svg>""", builder =>
        {
            using var sheet = SKBitmap.Decode(SheetPainter.Paint(new Sheet("sheet", 40, 20, [new Cell("zz", 0, 0, 40, 20)]), builder.Library));
            Assert.Equal([SKColors.Empty, SKColors.Black, SKColors.Black], [sheet.GetPixel(18, 10), sheet.GetPixel(22, 10), sheet.GetPixel(38, 18)]);
        }));
    }

    /// <summary>Neither each of them nor what would be spoken there is named as well.</summary>
    [Fact]
    public void TwoFieldsInEachOthersPlace()
    {
        const string Question = """{ "kind": "CompleteParagraphBySentence", "ask": "", "then": "?", "fields": ["xylophones | sun", "The [cat] sits."] }""";
        var faults = inCopy.FindFaults(Chapter, ChapterOf($$"""{ "questions": [{{Question}}] }"""));
        Assert.EndsWith("fields 1 and 2 seem to have changed places", Assert.Single(faults).Sentence);
        Assert.Equal(["xylophones"], inCopy.Unspoken);
    }

    /// <summary>To hear it would tell pupils, and wrong letters are no word.</summary>
    [Fact]
    public void AWordToFindNeedsNoVoice()
    {
        Assert.Empty(inCopy.FindFaults(Chapter, ChapterOf("""{ "questions": [{ "kind": "WriteWord", "ask": "?", "fields": ["xylophone", "abcd"] }] }""")));
        Assert.Empty(inCopy.Unspoken);
    }

    /// <summary>It can be recorded: that it isn't there yet is no mistake of the question.</summary>
    [Theory]
    [InlineData("""{ "kind": "CompleteParagraphBySentence", "ask": "", "then": "?", "fields": ["The [xylophonist] sleeps.", ""] }""", "xylophonist")]
    [InlineData("""{ "kind": "SelectAudioTemplate", "ask": "?", "fields": ["cat", { "text": "* 99", "says": "ninety-nine bottles" }, "cat"] }""", "ninety-nine bottles")]
    public void AWordThatNobodySpeaks(string inQuestion, string inWord)
    {
        Assert.Empty(inCopy.FindFaults(Chapter, ChapterOf($$"""{ "questions": [{{inQuestion}}] }""")));
        Assert.Equal([inWord], inCopy.Unspoken);
    }

    public sealed class Copy : IDisposable
    {
        readonly string folder = Directory.CreateTempSubdirectory("content").FullName;

        public Copy()
        {
            foreach (var file in Directory.GetFiles(TestContent.Folder, "*", SearchOption.AllDirectories))
            {
                var name = Path.GetRelativePath(TestContent.Folder, file);
                if (name.StartsWith("node_modules") && !name.EndsWith("icons.json") || name.StartsWith("sounds"))
                    continue;
                var target = Path.Combine(folder, name);
                Directory.CreateDirectory(Path.GetDirectoryName(target)!);
                File.Copy(file, target);
            }
        }

        /// <summary>What nobody speaks yet in the file of the last look. New lessons beside it may wait for their voices, too.</summary>
        public List<string> Unspoken { get; private set; } = [];

        IReadOnlyList<Fault>? careless;

        /// <summary>All of them stand in one chapter: to build the course for each would take a minute.</summary>
        internal IEnumerable<Fault> OfCareless(int inPlace)
        {
            const int Together = 50;
            var exercises = Careless.Select(static row => row.Data.Item1).Chunk(Together).Select(static questions => $$"""{ "questions": [{{string.Join(",\n", questions)}}] }""");
            careless ??= FindFaults(Chapter, ChapterOf(string.Join(',', exercises)));
            var place = $"exercise {inPlace / Together + 1}, question {inPlace % Together + 1}";
            return careless.Where(fault => fault.File == Chapter && (fault.Sentence.StartsWith(place + ":") || fault.Sentence.StartsWith(place + ",")));
        }

        /// <summary>Writes the file, builds, and puts back what was there.</summary>
        internal IReadOnlyList<Fault> FindFaults(string inFile, string inText, Action<CourseBuilder>? inThen = null)
        {
            var path = Path.Combine(folder, inFile);
            var before = File.Exists(path) ? File.ReadAllText(path) : null;
            File.WriteAllText(path, inText);
            var builder = new CourseBuilder(folder);
            builder.Build();
            inThen?.Invoke(builder);
            Unspoken = builder.Voices.Missing.Where(clip => clip.File == inFile).Select(static clip => clip.Text).ToList();
            if (before is null)
                File.Delete(path);
            else
                File.WriteAllText(path, before);
            return builder.Faults.Found;
        }

        public void Dispose() => Directory.Delete(folder, true);
    }
}
