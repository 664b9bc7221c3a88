using System.Text;
using Norvel.App;
using Norvel.Data;
using Norvel.Engine;
using Norvel.Exercises.Pieces;
using Norvel.Presentation;
using Norvel.Templates;

namespace Norvel.Tests;

/// <summary>Pages that pupils read, hear or look at.</summary>
public class ReadTests
{
    const int Paper = 39, ViewImage = 50, ReadText = 58, Story = 70, Summary = 129, Testing = 137;

    static readonly string river = string.Concat(Enumerable.Repeat("A river begins in the hills and ends in the sea. ", 9));

    /// <summary>A page requires no answer, whatever else its author has left out.</summary>
    [Theory]
    [InlineData(ReadText, "paragraphetext|Only a text.")]
    [InlineData(ReadText, "textImage|Only a section.")]
    [InlineData(ViewImage, "paragraphetext|Only a text.")]
    [InlineData(Summary, "textImage|Only a section.")]
    [InlineData(Testing, "text|Only a text.")]
    [InlineData(Story, "paragraphetext|Only a text.")]
    public void APageIsDoneAsSoonAsItIsSeen(int inTemplate, params string[] inFields)
    {
        using var app = new ExerciseApp();
        var template = app.Open(ExerciseApp.Question(inTemplate, (int)ContentLanguage.Arabic, inFields))!;
        Assert.True(template.IsFinished() && template.GetResult());
        Assert.Empty(app.Problems);
    }

    /// <summary>Letters grow while the page has room. They become at most a tenth smaller, because a child would rather scroll than read tiny letters.</summary>
    [Theory]
    [InlineData(6, 48, false)]
    [InlineData(7, 41, false)]
    [InlineData(8, 44, true)]
    public void TheLettersOfAPageFitItsLength(int inLines, int inSize, bool inScrolls)
    {
        using var app = new ExerciseApp();
        var text = string.Join('\n', Enumerable.Repeat("A river begins in the hills.", inLines));
        var page = ((ReadTextTemplate)app.Open(ExerciseApp.Question(ReadText, (int)ContentLanguage.English, "paragraphetext|" + text))!).page;
        app.Pass(0.1f);
        Assert.Equal((inSize, inScrolls), (page.paragraph.GetFontSize(), page.scrollView.VerticalBar!.Object.Active));
    }

    /// <summary>Many questions store the default sizes.</summary>
    [Theory]
    [InlineData(44, 66)]
    [InlineData(45, 45)]
    public void TheSizeThatAnAuthorHasChosenIsTheLargest(int inStored, int inSize)
    {
        using var app = new ExerciseApp();
        var question = ExerciseApp.Question(ReadText, (int)ContentLanguage.English, "paragraphetext|A river begins in the hills.");
        question.additionalData = Json.Write(SettingsData.Default with { paragraphFontSize = inStored });
        Assert.Equal(inSize, ((ReadTextTemplate)app.Open(question)!).page.paragraph.GetFontSize());
    }

    /// <summary>With small letters, the voice button is higher than the line beside it.</summary>
    [Theory]
    [InlineData(ContentLanguage.English, true)]
    [InlineData(ContentLanguage.Arabic, false)]
    public void TheVoiceOfATextIsNeverCutOff(ContentLanguage inLanguage, bool inIsLong)
    {
        using var app = new ExerciseApp();
        var question = ExerciseApp.Question(ReadText, (int)inLanguage, "paragraphetext|" + (inIsLong ? river : "نام القط."));
        question.Fields[0].textAVocal = 210;
        var template = (ReadTextTemplate)app.Open(question)!;
        while (template.page.paragraph.GetFontSize() > ReadingPage.SmallestText) app.Tap("Smaller");
        app.Picture($"read-voice-{inLanguage}");
        var (page, voice) = (template.page.scrollView.Content, template.page.paragraphAudioBtn.Face!.Rect);
        var (low, high) = (page.ToLocal(voice.ToWorld(voice.Min)).Y, page.ToLocal(voice.ToWorld(voice.Max)).Y);
        Assert.True(page.Min.Y <= low && high <= page.Max.Y, $"{low} to {high} of {page.Min.Y} to {page.Max.Y}");
    }

    /// <summary>In Arabic, each part of the page is as far from the right edge as it is from the left edge in French.</summary>
    [Fact]
    public void TheMarginsOfAPageAreMirroredInArabic()
    {
        using var app = new ExerciseApp();
        Assert.Equal(Margins(ContentLanguage.French), Margins(ContentLanguage.Arabic));

        List<(string, int, int)> Margins(ContentLanguage inLanguage)
        {
            var question = ExerciseApp.Question(ReadText, (int)inLanguage, "text|12", "paragraphetext|345");
            question.Fields.ForEach(static field => field.textAVocal = 210);
            var page = app.Open(question)!;
            string[] parts = ["TitleVoice", "Title", "Smaller", "Larger", "ParagraphVoice", "Paragraph"];
            return [.. parts.Select(name =>
            {
                var part = page.Object.Find(name)!.Rect;
                var left = (int)MathF.Round(page.Rect.ToLocal(part.ToWorld(part.Min)).X - page.Rect.Min.X);
                var right = (int)MathF.Round(page.Rect.Max.X - page.Rect.ToLocal(part.ToWorld(part.Max)).X);
                return inLanguage == ContentLanguage.Arabic ? (name, right, left) : (name, left, right);
            })];
        }
    }

    [Theory]
    [InlineData(ContentLanguage.English)]
    [InlineData(ContentLanguage.Arabic)]
    public void ALongPageIsReadWithKeysAndInLargerLetters(ContentLanguage inLanguage)
    {
        using var app = new ExerciseApp();
        var question = ExerciseApp.Question(ReadText, (int)inLanguage, ["text|The river", "paragraphetext|" + river, .. Enumerable.Range(0, 9).Select(static i => "textImage|Section " + i)]);
        var template = (ReadTextTemplate)app.Open(question)!;
        var page = template.page;
        Assert.Equal(1, page.scrollView.VerticalPosition);
        app.Pass(0.1f);
        var bar = page.scrollView.VerticalBar!.Rect;
        Assert.False(page.paragraph.Rect.Contains(bar.ToWorld(bar.Min)) || page.paragraph.Rect.Contains(bar.ToWorld(bar.Max)));
        while (app.Host.Keyboard.Focused is not ScrollKeys) Press(app, Key.Tab);
        Press(app, Key.End);
        Assert.Equal(0, page.scrollView.VerticalPosition, 3);
        for (var i = 0; i < 7; i++) app.Tap("Larger");
        Assert.Equal(124, page.paragraph.GetFontSize());
        app.Picture("read-large");
        for (var i = 0; i < 9; i++) app.Tap("Smaller");
        Assert.Equal(26, page.paragraph.GetFontSize());

        // The text of sections also grows step by step, even when the page has no other text.
        var section = app.Open(ExerciseApp.Question(ReadText, (int)inLanguage, "textImage|Alone"))!.Object.GetAll<TextImageBlock>().Single();
        int Grow()
        {
            app.Tap("Larger");
            return section.cardText.GetFontSize();
        }
        Assert.Equal([80, 100, 118], [Grow(), Grow(), Grow()]);
        template = (ReadTextTemplate)app.Open(question)!;

        // For beginners, the hand shows that the page can be scrolled.
        template.PlayTutorial();
        app.WaitFor(() => page.scrollView.VerticalPosition == 0);
        template.StopTutorial();
        app.Pass(2);
        Assert.Equal(1, page.scrollView.VerticalPosition);

        // The next page begins at its start, in its own text size, and keeps nothing of the one before.
        app.Open(ExerciseApp.Question(ReadText, (int)ContentLanguage.Arabic, "text|النهر", "paragraphetext|يبدأ", "textImage|يعيش"));
        Assert.Equal((66, 1f), (page.paragraph.GetFontSize(), page.scrollView.VerticalPosition));
        Assert.Equal("يعيش", Assert.Single(page.scrollView.Content.Object.GetAll<TextImageBlock>()).Model!.textA);
    }

    [Theory]
    [InlineData(ContentLanguage.French)]
    [InlineData(ContentLanguage.Arabic)]
    public void APaperIsReadAndComparedWithItsCorrection(ContentLanguage inLanguage)
    {
        using var app = new ExerciseApp();
        using var server = ServerOf(app);
        var question = ExerciseApp.Question(Paper, (int)inLanguage, "text|correction", "text|exam");
        for (var i = 0; i < 2; i++)
        {
            var field = question.Fields[i];
            // The document with the lower index is the exam, whichever field comes first.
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

        // Another question, whose document doesn't exist.
        question = ExerciseApp.Question(Paper, (int)inLanguage, $"text|{server.Address}/resources/documents/gone.pdf");
        question.Fields[0].textB = question.Fields[0].textA + "?download=1";
        app.Open(question);
        // There is no correction to compare with, so looking at the page completes the question.
        Assert.Equal((true, false), (template.GetResult(), template.HasCorrection));
        app.WaitFor(() => template.pdfViewer.State == DocumentState.Failed);
        app.Picture($"paper-{inLanguage}-failed");
        app.Tap("Again");
        Assert.Equal(DocumentState.Arriving, template.pdfViewer.State);
        app.Close();
        Assert.Equal(DocumentState.Empty, template.pdfViewer.State);
    }

    [Theory]
    [InlineData(ContentLanguage.French, "Lis l’histoire, puis raconte-la.")]
    [InlineData(ContentLanguage.Arabic, "أَقْرَأُ القِصَّةَ ثُمَّ أَحْكيها.")]
    public void AStoryIsIntroducedByItsSecondLineBeforeAndWhileItIsRead(ContentLanguage inLanguage, string inSecond)
    {
        using var app = new ExerciseApp();
        Application.GetDataModel()!.audioModelHolder.AudioClips = [new AudioModel { id = 210, audioClip = AudioTests.Clip("voice", 1) }];
        var question = ExerciseApp.Question(Story, (int)inLanguage, "text|Le petit chat", "paragraphetext|" + river);
        (question.subQuestion, question.subQuestionVocalId) = (inSecond, 210);
        var template = (StoryTemplate)app.Open(question)!;
        foreach (var state in new[] { "cover", "open" })
        {
            app.Pass(2);
            app.Picture($"story-{inLanguage}-{state}");
            Assert.Equal((inSecond, true), (template.secondLine.Content, template.secondLine.Object.ActiveInTree));
            app.Tap(template.secondAudioBtn);
            Assert.True(AudioSystem.IsSpeaking);
            if (state == "cover") app.Tap("Read");
        }
    }

    /// <summary>Opens a story whose voice lasts 10 seconds, with subtitles that begin at 0, 1.6, 4.2 and 7 seconds.</summary>
    static StoryTemplate OpenStory(ExerciseApp inApp, GameServer inServer)
    {
        Application.GetDataModel()!.audioModelHolder.AudioClips = [new AudioModel { id = 210, audioClip = AudioTests.Clip("narration", 10) }];
        var question = ExerciseApp.Question(Story, (int)ContentLanguage.English, "text|The small cat", "imageStaticText|", "paragraphetext|Once upon a time", "textImage|It liked fish.");
        (question.mainQuestion, question.subQuestion, question.Fields[0].textAVocal) = ("", "", 210);
        question.Fields[1].iconA = inApp.Course.First(static q => q.templateId == Story).Fields[1].iconA;
        (question.srtUrl, question.pdfUrl) = ($"{inServer.Address}/resources/documents/story.srt", $"{inServer.Address}/resources/documents/story.pdf");
        inApp.ShowPictures(question);
        return (StoryTemplate)inApp.Open(question)!;
    }

    internal static GameServer ServerOf(ExerciseApp inApp)
    {
        var server = GameServer.InFolder(Directory.CreateDirectory(Path.Combine(inApp.Host.Options.DataFolder, "server")).FullName);
        server.Start();
        return server;
    }

    [Fact]
    public void SoundAndSubtitlesOfAStoryStayTogether()
    {
        using var app = new ExerciseApp();
        using var server = ServerOf(app);
        var story = OpenStory(app, server);
        void Expect(float inPosition, bool inIsPlaying, string inCaption)
        {
            Assert.Equal((inPosition, inIsPlaying), (MathF.Round(story.player.Position, 0), story.player.IsPlaying));
            Assert.Equal(inCaption, story.subtitles.Current.Text);
        }
        app.Picture("story-closed");
        app.Tap("Read");
        app.Picture("story-text");
        app.Tap("Play");
        app.WaitFor(() => story.subtitles.HasText, 0);
        story.player.slider.Value = 0;
        app.Pass(2);
        Expect(2, true, "a small cat lived near the river.");
        app.Picture("story-told");
        app.Tap("Play");
        app.Pass(5);
        Expect(2, false, "a small cat lived near the river.");
        app.Tap("Play");
        app.Tap(story.player.slider);
        app.Pass(0.1f);
        Expect(5, true, "Every morning it sat on a stone.");
        // Opening the document doesn't interrupt the voice, and the subtitles go on meanwhile.
        app.Tap("Pdf");
        app.WaitFor(() => story.pdfViewer.State == DocumentState.Open, 0);
        story.player.slider.Value = 6;
        app.Pass(2);
        app.Picture("story-document");
        app.Tap("Text");
        Expect(8, true, "Meow!");
        app.Tap("Backward");
        Expect(0, true, "Once upon a time,");
        Assert.True(story.player.HasListenedToAudio);
        // Only one voice speaks at a time.
        AudioSystem.PlayAudio(AudioTests.Clip("other", 1), null, false);
        app.Pass(0.1f);
        Assert.False(story.player.IsPlaying);
        app.Tap("Play");
        Assert.False(AudioSystem.IsSpeaking);
        app.Tap("Close");
        Expect(0, false, "Once upon a time,");

        // Another story, without voice, subtitles and document.
        var other = ExerciseApp.Question(Story, (int)ContentLanguage.Arabic, "text|القطة", "paragraphetext|كانت قطة");
        (other.mainQuestion, other.subQuestion) = ("", "");
        app.Open(other);
        app.Tap("Read");
        Assert.Equal((false, false, true), (story.subtitles.HasText, story.player.HasAudio, story.page.Object.ActiveInTree));
        Assert.True(story.GetResult());
        app.Picture("story-arabic");

        // The voice ends when the pupil leaves the story in the middle.
        story = OpenStory(app, server);
        app.Pass(1);
        app.Tap("Play");
        app.Pass(1);
        Assert.True(float.IsFinite(app.Host.Sounds.SecondsToNextEnd));
        app.Host.Assets.LoadScene(nameof(PlayerSceneName.InGame));
        app.Pass(0.2f);
        Assert.False(float.IsFinite(app.Host.Sounds.SecondsToNextEnd));
        Assert.Empty(app.Problems);
    }

    [Theory]
    [InlineData(6.9f, false)]
    [InlineData(7.1f, true)]
    [InlineData(10.5f, true)]
    public void AStoryCountsOnceMostOfItWasHeard(float inSeconds, bool inCounts)
    {
        using var app = new ExerciseApp();
        using var server = ServerOf(app);
        var story = OpenStory(app, server);
        Assert.False(story.GetResult());
        // Some pupils press every button twice.
        app.Tap("Play");
        app.Tap("Play");
        app.Pass(inSeconds);
        // The pupil leaves for the list. The result is read after that, more than once.
        story.StopAudioSource();
        Assert.Equal((inCounts, inCounts, 0f), (story.GetResult(), story.GetResult(), story.player.Position));
    }

    /// <summary>A document counts as read once its last page was shown, even if the pupil has not listened.</summary>
    [Fact]
    public void AStoryInADocumentCountsOnceItWasRead()
    {
        using var app = new ExerciseApp();
        using var server = ServerOf(app);
        var story = OpenStory(app, server);
        var question = story.Question;
        question.Fields.RemoveAll(static field => field.QFType is not QuizFieldsType.Text);
        story = (StoryTemplate)app.Open(question)!;
        app.Pass(1);
        Assert.False(story.GetResult());
        app.Tap("Read");
        app.WaitFor(() => story.pdfViewer.State == DocumentState.Open);
        for (var i = 0; i < 9 && !story.pdfViewer.ShowsEnd; i++) app.Tap("PagesAfter");
        app.Pass(0.1f);
        app.Tap("Close");
        Assert.True(story.GetResult());
    }

    [Theory]
    [InlineData("1\n00:01:02,500 --> 00:01:04,000\nOne\ntwo \n\n\n\n2\n00:01:04,000 --> 00:01:05,000\nThree", 0, "62.5-64 One\ntwo", "64-65 Three")]
    [InlineData("1\r\n00:00:01,000 --> 00:00:02,000 X1:-5 X2:10 Y1:0 Y2:7\r\nBox\r\n\r\n", 0, "1-2 Box")]
    [InlineData("1\n00:00:01.000 --> 00:00:02,000\nA point\n\n2\n00:00:02,000 --> 00:00:03,000\nWell", 1, "2-3 Well")]
    [InlineData("99999999999\n00:00:01,000 --> 00:00:02,000\nToo many\n\nrest", 2)]
    [InlineData("1\n00:00:00,000 --> 00:00:01,000\n{i}He{/i} <font color=\"#ff0000\">red</font> <font color=\"#00ff00\">green</font>", 0, "0-1 <i>He</i> <color=#ff0000>red</color> <color=#00ff00>green</color>")]
    [InlineData("1\n00:00:00,000 --> 00:00:01,000\n{\\an8}<u>He</u> is <font color=red>red</font>, <b>2 < 3</b>", 0, "0-1 He is <color=red>red</color>, <b>2 < 3</b>")]
    [InlineData("1 \n0:00:00,000 --> 0:00:01,000 \nA blank behind its time", 0, "0-1 A blank behind its time")]
    [InlineData("1\n00:00:00,000 --> 00:00:01,000\nOne\n \n2\n00:00:01,000 --> 00:00:02,000\nTwo\n\t\n\n", 0, "0-1 One", "1-2 Two")]
    [InlineData("1\r00:00:00,000 --> 00:00:01,000\rOne\rline\r\r2\r00:00:01,000 --> 00:00:02,000\rTwo", 0, "0-1 One\nline", "1-2 Two")]
    [InlineData("<html>Not found</html>", 1)]
    [InlineData("", 0)]
    public void SubtitlesWithFaultsLoseOnlyWhatCannotBeRead(string inFile, int inFaults, params string[] inCaptions)
    {
        using var host = new GameHost();
        var faults = 0;
        host.Log.OnEntry += entry => faults += entry.Text.StartsWith("Invalid subtitle block: ", StringComparison.Ordinal) ? 1 : 0;
        var subtitles = new Subtitles(inFile, host.Log);
        Assert.Equal(inCaptions, subtitles.Select(static s => string.Create(System.Globalization.CultureInfo.InvariantCulture, $"{s.Start}-{s.End} {s.Text}")));
        Assert.Equal(inFaults, faults);
        Assert.Same(Subtitle.Empty, subtitles.GetSubtitleAt(500));
        // Where two subtitles meet, the earlier one is shown.
        if (subtitles.Count > 1) Assert.Same(subtitles[0], subtitles.GetSubtitleAt(subtitles[1].Start));
    }

    [Theory]
    [InlineData("utf-8", "كان يا ما كان، « été »", true)]
    [InlineData("utf-16", "كان يا ما كان", true)]
    [InlineData("utf-16BE", "Il était une fois", false)]
    [InlineData("windows-1256", "كانَ يا ما كان، café", true)]
    [InlineData("windows-1252", "L’œuf à la coque", false)]
    public void SubtitlesAreReadAsTheirProgramSavedThem(string inEncoding, string inText, bool inIsArabic)
    {
        var encoding = CodePagesEncodingProvider.Instance.GetEncoding(inEncoding) ?? Encoding.GetEncoding(inEncoding);
        Assert.Equal(inText, Subtitles.TextOf([.. encoding.GetPreamble(), .. encoding.GetBytes(inText)], inIsArabic));
        if (inEncoding == "utf-8") Assert.Equal(inText, Subtitles.TextOf(encoding.GetBytes(inText), inIsArabic));
    }

    static void Press(ExerciseApp inApp, Key inKey)
    {
        inApp.Host.Post(new InputEvent(InputKind.KeyDown) { Key = inKey });
        inApp.Host.Step(0.02f);
    }
}
