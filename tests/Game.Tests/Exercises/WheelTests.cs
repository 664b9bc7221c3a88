using System.Numerics;
using Norvel.Engine;
using Norvel.Exercises;
using Norvel.Exercises.Pieces;
using Norvel.Templates;

namespace Norvel.Tests;

/// <summary>Exercises in which words are spelled with wheels of letters, turned with the pointer and with the arrow keys.</summary>
public class WheelTests
{
    static List<LetterSlot> Wheels(TemplateBase inTemplate) => [.. inTemplate.Object.GetAll<LetterSlot>()];

    /// <summary>Turns each wheel until its letter of the word stands in the slot.</summary>
    internal static void Spell(ExerciseApp inApp, TemplateBase inTemplate, string inWord, bool inIsQuick = false)
    {
        foreach (var (wheel, letter) in Wheels(inTemplate).Zip(Letters.Of(inWord.Replace(" ", "", StringComparison.Ordinal))))
        {
            var wanted = wheel.draggableHolder.Letters.First(other => other.Value == letter);
            var goal = ExerciseApp.Middle(wheel) + new Vector2(30, ExerciseApp.Middle(wheel).Y - ExerciseApp.Middle(wanted).Y + 8);
            if (inIsQuick) inApp.Flick(wheel, goal);
            else inApp.Drag(wheel, goal);
            Assert.Equal(ExerciseApp.Middle(wheel).Y, ExerciseApp.Middle(wanted).Y, 0.5f);
        }
    }

    [Theory]
    [InlineData(10, "sun", "a", "san")]
    [InlineData(1, "شمس", "ب", "شبس")]
    [InlineData(1, "شَمْسٌ", "بٌتٌثٌ", "شَمْبٌ")]
    [InlineData(14, "pomme de terre", "x", "pomxe de terre")]
    [InlineData(14, "anniversaires", "xyz", "annixersaires")]
    [InlineData(10, "I", "a", "a")]
    public void PupilsSpellAndTryAgain(int inLanguage, string inWord, string inDecoys, string inWrong)
    {
        using var app = new ExerciseApp();
        // The second round uses the same screen again.
        for (var round = 0; round < 2; round++)
        {
            var template = (DragLetterFormWordTemplate)app.Open(ExerciseApp.Question(125, inLanguage, "text|" + inWord, "text|" + inDecoys))!;
            // Every wheel has a letter in its slot, however many letters it has. The word doesn't appear by itself.
            Assert.All(Wheels(template), static wheel => Assert.Equal(ExerciseApp.Middle(wheel).Y, ExerciseApp.Middle(wheel.draggableHolder.Letter!).Y, 0.5f));
            Assert.False(template.GetResult());
            // The wrong letters of a wheel are chosen at random.
            var wrong = string.Concat(Letters.Of(inWrong.Replace(" ", "", StringComparison.Ordinal)).Zip(Wheels(template), static (letter, wheel) =>
                wheel.draggableHolder.Letters.Any(other => other.Value == letter) ? letter : wheel.draggableHolder.Letters.First(other => other.Value != wheel.CorrectChar).Value));
            Spell(app, template, wrong);
            Assert.Equal((true, false, wrong), (template.IsFinished(), template.GetResult(), template.generatedWord.Value.Replace(" ", "", StringComparison.Ordinal)));
            template.HighlightAnswers(true);
            template.RestartTemplate();
            Spell(app, template, inWord, inIsQuick: true);
            Assert.Equal((true, true, inWord.Normalize()), (template.IsFinished(), template.GetResult(), template.generatedWord.Value));
            template.RestartTemplate();
            app.Hold(Wheels(template)[0], new Vector2(0, 5000));
            template.ShowCorrectAnswer();
            app.Drop();
            Assert.True(template.IsFinished() && template.GetResult());
        }
        Assert.Empty(app.Problems);
    }

    [Theory]
    [InlineData(14, "e\u0301co\u00ADle\u200B", "école")]
    [InlineData(1, "\u200Fشَمْس\u200F", "شمس")]
    public void AWordCopiedFromADocumentHasOnlyItsVisibleLetters(int inLanguage, string inCopied, string inWord)
    {
        using var app = new ExerciseApp();
        var wheels = Wheels(app.Open(ExerciseApp.Question(125, inLanguage, "text|" + inCopied, "text|x\u00ADy"))!);
        Assert.Equal(inWord, string.Concat(wheels.Select(static wheel => wheel.CorrectChar)));
        Assert.DoesNotContain(wheels.SelectMany(static wheel => wheel.draggableHolder.Letters), static letter => letter.Value == "\u00AD");
    }

    /// <summary>
    /// If only the letters of the word had vowel marks, pupils would recognise them at once. The sign on أ may be stored as a mark, but belongs to the
    /// letter.
    /// </summary>
    [Theory]
    [InlineData(122, "سَحَابٌ", "نلم", "ابحسلمن")]
    [InlineData(125, "سَحَابٌ", "نلم", "ابحسلمن")]
    [InlineData(122, "سَا\u0654لَ", "ن", "أسلن")]
    [InlineData(122, "رَ", "نِ", "رَنِ")]
    [InlineData(122, "رَ", "", "رَ")]
    public void NoLetterIsRecognisedByItsMarks(int inTemplate, string inWord, string inDecoys, string inLetters)
    {
        using var app = new ExerciseApp();
        var template = app.Open(ExerciseApp.Question(inTemplate, 1, "text|" + inWord, "text|" + inDecoys))!;
        var letters = template.Object.GetAll<LetterBlock>().Select(static block => block.Value).Concat(template.Object.GetAll<DragLetter>().Select(static letter => letter.Value)).ToList();
        Assert.NotEmpty(letters);
        Assert.Empty(letters.Except(Letters.Of(inLetters)));
    }

    [Fact]
    public void AWheelStopsAtItsEndsAndObeysArrowKeysAndTaps()
    {
        using var app = new ExerciseApp();
        var wheel = Wheels(app.Open(ExerciseApp.Question(125, 10, "text|sun", "text|abcdefgh"))!)[0];
        var letters = wheel.draggableHolder.Letters;
        app.Drag(wheel, ExerciseApp.Middle(wheel) + new Vector2(0, 5000));
        Assert.Equal(letters[^1], wheel.draggableHolder.Letter);
        app.Drag(wheel, ExerciseApp.Middle(wheel) - new Vector2(0, 5000));
        Assert.Equal(letters[0], wheel.draggableHolder.Letter);
        wheel.draggableHolder.Focus();
        foreach (var (key, place) in new[] { (Key.Up, 0), (Key.Down, 1), (Key.Up, 0) })
        {
            app.Press(key);
            Assert.Equal(letters[place], wheel.draggableHolder.Letter);
        }
        app.Pass(0.3f);
        app.Tap(letters[1]);
        app.Pass(0.3f);
        Assert.Equal((letters[1], ExerciseApp.Middle(wheel)), (wheel.draggableHolder.Letter, ExerciseApp.Middle(letters[1])));
    }
}
