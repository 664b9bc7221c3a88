using Norvel.App;
using Norvel.Data;
using Norvel.Engine;
using Norvel.Exercises;
using Norvel.Exercises.Pieces;
using Norvel.Templates;

namespace Norvel.Tests;

/// <summary>Pages to read, to hear and to look at.</summary>
public class ReadTests
{
    const int ViewImage = 50, ReadText = 58, Summary = 129, Testing = 137;

    static readonly string river = string.Concat(Enumerable.Repeat("A river begins in the hills and ends in the sea. ", 9));

    /// <summary>Nothing to do, whatever authors left out.</summary>
    [Theory]
    [InlineData(ReadText)]
    [InlineData(ViewImage)]
    [InlineData(Summary)]
    [InlineData(Testing)]
    [InlineData(ReadText, "paragraphetext|")]
    [InlineData(ViewImage, "paragraphetext|Only a text.")]
    [InlineData(ViewImage, "imageStaticText|")]
    [InlineData(Summary, "textImage|")]
    public void APageIsDoneAsSoonAsItIsSeen(int inTemplate, params string[] inFields)
    {
        using var app = new ExerciseApp();
        var template = app.Open(ExerciseApp.Question(inTemplate, (int)ContentLanguage.Arabic, inFields))!;
        Assert.True(template.IsFinished() && template.GetResult());
        Assert.Empty(app.Problems);
    }

    [Fact]
    public void ALongPageIsReadWithKeysAndInLargerLetters()
    {
        using var app = new ExerciseApp();
        var question = ExerciseApp.Question(ReadText, (int)ContentLanguage.English, ["text|The river", "paragraphetext|" + river, .. Enumerable.Range(0, 9).Select(static i => "textImage|Section " + i)]);
        var page = ((ReadTextTemplate)app.Open(question)!).page;
        Assert.Equal(1, page.scrollView.VerticalPosition);
        while (app.Host.Input.Focused is not ScrollKeys) Press(app, Key.Tab);
        Press(app, Key.End);
        Assert.Equal(0, page.scrollView.VerticalPosition, 3);
        for (var i = 0; i < 7; i++) app.Tap("Larger");
        Assert.Equal(124, page.paragraph.GetFontSize());
        app.Picture("read-large");
        for (var i = 0; i < 9; i++) app.Tap("Smaller");
        Assert.Equal(26, page.paragraph.GetFontSize());

        // The next one begins at its start, in its own size, and keeps nothing of the one before.
        app.Open(ExerciseApp.Question(ReadText, (int)ContentLanguage.Arabic, "text|النهر", "paragraphetext|يبدأ", "textImage|يعيش"));
        Assert.Equal((44, 1f), (page.paragraph.GetFontSize(), page.scrollView.VerticalPosition));
        Assert.Equal("يعيش", Assert.Single(page.scrollView.Content.Object.GetAll<TextImageBlock>()).Model!.textA);
    }

    static void Press(ExerciseApp inApp, Key inKey)
    {
        inApp.Host.Post(new InputEvent(InputKind.KeyDown) { Key = inKey });
        inApp.Host.Step(0.02f);
    }
}
