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
    const int Paper = 39, ViewImage = 50, ReadText = 58, Summary = 129, Testing = 137;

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

    [Theory]
    [InlineData(ContentLanguage.French)]
    [InlineData(ContentLanguage.Arabic)]
    public void APaperIsReadAndComparedWithItsCorrection(ContentLanguage inLanguage)
    {
        using var app = new ExerciseApp();
        using var server = GameServer.InFolder(Directory.CreateDirectory(Path.Combine(app.Host.Options.DataFolder, "server")).FullName);
        server.Start();
        var question = ExerciseApp.Question(Paper, (int)inLanguage, "text|correction", "text|exam");
        for (var i = 0; i < 2; i++)
        {
            var field = question.Fields[i];
            // The lower index is the exam, wherever it stands.
            field.index = 1 - i;
            (field.textA, field.textB) = ($"{server.Address}/resources/documents/{(i == 0 ? "exam-correction" : "exam")}.pdf", i == 0 ? "" : "javascript:alert(1)");
        }
        var template = (ViewPDFTemplate)app.Open(question)!;
        Assert.Equal((true, false, true), (template.IsFinished(), template.GetResult(), template.HasCorrection));
        app.WaitFor(() => template.pdfViewer.State == DocumentState.Open);
        app.Tap("PagesAfter");
        app.Tap("Enlarge");
        app.Picture($"paper-{inLanguage}");
        app.Tap("DownloadFile");
        Assert.False(template.GetResult());

        template.ShowCorrectAnswer();
        Assert.Equal((true, false, DocumentState.Arriving), (template.GetResult(), template.downloadBtn.Object.ActiveInTree, template.pdfViewer.State));
        app.WaitFor(() => template.pdfViewer.State == DocumentState.Open);
        app.Picture($"paper-{inLanguage}-correction");
        Assert.Empty(app.Problems);

        // Another question, another paper, which isn't there.
        question = ExerciseApp.Question(Paper, (int)inLanguage, $"text|{server.Address}/resources/documents/gone.pdf");
        app.Open(question);
        Assert.Equal((false, false), (template.GetResult(), template.HasCorrection));
        app.WaitFor(() => template.pdfViewer.State == DocumentState.Failed);
        app.Picture($"paper-{inLanguage}-failed");
        app.Close();
        Assert.Equal(DocumentState.Empty, template.pdfViewer.State);
    }

    static void Press(ExerciseApp inApp, Key inKey)
    {
        inApp.Host.Post(new InputEvent(InputKind.KeyDown) { Key = inKey });
        inApp.Host.Step(0.02f);
    }
}
