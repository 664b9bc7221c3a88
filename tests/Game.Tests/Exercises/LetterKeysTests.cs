using Norvel.Exercises;
using Norvel.Ui.Keyboard;

namespace Norvel.Tests;

/// <summary>Letters to tap, for pupils whose keyboard writes another script than their answer needs.</summary>
public class LetterKeysTests
{
    static bool HasLetters(ExerciseApp inApp) => inApp.Host.Scenes.Active.GetAll<LetterKeys>().Any();

    static List<TypedAnswer> Open(ExerciseApp inApp, int inTemplate, int inLanguage, params string[] inFields) =>
        [.. inApp.Open(ExerciseApp.Question(inTemplate, inLanguage, inFields))!.Object.GetAll<TypedAnswer>()];

    [Theory]
    [InlineData(1, "text|ق1&م&ر&_", "قمر", "c", "ق")]
    [InlineData(1, "text|س1&ؤ&ا&ل&_", "سؤال", "c", "س")]
    [InlineData(14, "text|É1&T&E&_", "ete", "ب", "e")]
    public void AWordCanBeTappedIfTheKeyboardWritesAnotherScript(int inLanguage, string inBoard, string inWord, string inForeign, string inFitting)
    {
        using var app = new ExerciseApp();
        var squares = Open(app, 132, inLanguage, inBoard, "paragraphetext|1. ...", "paragraphetext|");
        app.Tap(squares[0]);
        Assert.False(HasLetters(app));
        app.Type(inForeign);
        Assert.Equal("", squares[0].Value);
        foreach (var letter in inWord) app.Tap("Key " + letter);
        Assert.True(app.Template!.GetResult());
        app.Tap("Key Delete");
        Assert.Equal("", squares[^1].Value);
        app.Type(inFitting);
        Assert.Equal(inFitting, squares[^1].Value, ignoreCase: true);
        Assert.False(HasLetters(app));
    }

    [Theory]
    [InlineData("f", true)]
    [InlineData("ب", false)]
    public void OnlyAForeignKeyboardNeedsThem(string inKeyLetter, bool inNeedsThem)
    {
        using var app = new ExerciseApp();
        app.Host.KeyLetter = () => inKeyLetter;
        var gaps = Open(app, 30, 1, "fieldMaker|كلب@cm@12@");
        app.Tap(gaps[0]);
        Assert.Equal(inNeedsThem, HasLetters(app));
        // A unit in Latin letters needs the other keyboard, and a number none.
        app.Tap(gaps[1]);
        Assert.NotEqual(inNeedsThem, HasLetters(app));
        app.Tap(gaps[2]);
        Assert.False(HasLetters(app));
    }

    [Fact]
    public void ArabicKeyboardsWithAccentsKeepTheLetters()
    {
        using var app = new ExerciseApp();
        app.Host.KeyLetter = static () => "ب";
        var town = Open(app, 57, 14, "imageStaticText|", "checkBox|", "textCheckBox|Béja").Single();
        app.Tap(town);
        app.Tap("Key b");
        app.Type("é");
        app.Tap("Key j");
        app.Tap("Key a");
        // There is no capital to tap.
        Assert.True(app.Template!.GetResult());
    }

    [Fact]
    public void EnglishKeyboardsLackFrenchAccents()
    {
        using var app = new ExerciseApp();
        app.Host.KeyLetter = static () => "f";
        app.Host.HasKey = char.IsAscii;
        var gaps = Open(app, 30, 14, "fieldMaker|ou@où@");
        app.Tap(gaps[0]);
        app.Type("ou");
        // If the letters came only for "où", they would tell the answer.
        Assert.True(HasLetters(app));
        app.Tap(gaps[1]);
        app.Type("o");
        app.Tap("Key ù");
        Assert.True(app.Template!.GetResult());
        app.Host.Keyboard.Focus(null);
        Assert.False(HasLetters(app));
        app.Tap(Open(app, 57, 14, "imageStaticText|", "checkBox|", "textCheckBox|Sfax").Single());
        foreach (var letter in "sfax") app.Tap("Key " + letter);
        Assert.True(app.Template!.GetResult());
    }

    [Fact]
    public void OwnThoughtsTakeAllLetters()
    {
        using var app = new ExerciseApp();
        var thoughts = Open(app, 26, 1, "text|...", "paragraphetext|...").Single();
        app.Type("a");
        app.Tap("Key ب");
        Assert.Equal("aب", thoughts.Value);
    }
}
