using Norvel.App;
using Norvel.Data;
using Norvel.Engine;
using Norvel.Exercises;
using Norvel.Exercises.Pieces;
using Norvel.Presentation;
using Norvel.Ui;

namespace Norvel.Tests;

/// <summary>What all exercise kinds have in common.</summary>
public class FrameTests
{
    const string NoGap = "The text has no gap yet: write a piece of it as a “Gap”.", NoPicture = "The picture has not arrived.";

    static readonly string manyWords = string.Join("&", Enumerable.Range(0, 400).Select(static i => i % 8 == 7 ? $"gap{i}@" : "word" + i)) + "&";

    static readonly string longAnswer = string.Concat(Enumerable.Repeat("une phrase de vingt ", 10)).Trim();

    [Theory]
    [InlineData(31, "fieldMaker|", NoGap)]
    [InlineData(31, "fieldMaker| & @_", NoGap)]
    [InlineData(31, "text|lonely&", NoGap)]
    [InlineData(1, "textCheckBox|A|right;textCheckBox| ", "Give at least two answers to choose from.")]
    [InlineData(1, "textCheckBox|A;textCheckBox|B", "No answer is right yet: switch on the one that is.")]
    [InlineData(144, "imageCheckBox|;textCheckBox|cow|right", NoPicture)]
    [InlineData(4, "imageStaticText|", NoPicture)]
    [InlineData(135, "imageCheckBox|;text|leaf", NoPicture)]
    [InlineData(54, "text|", "Choose the picture.")]
    [InlineData(12345, "textCheckBox|A", "template reference must be not null !")]
    [InlineData(31, "fieldMaker|a gap without a word& @end&", NoGap)]
    [InlineData(31, "fieldMaker|nothing to fill in&", NoGap)]
    [InlineData(31, "imageStaticText||", NoGap)]
    [InlineData(123, "imageStaticText|;text|;networkArrows|R#X", "No arrow stands for the step “X”: draw the path again.")]
    [InlineData(123, "imageStaticText|", "Show the path with the arrows.")]
    [InlineData(131, "text|3;TxtImgTxtImg|alone", "Make at least two pairs, with a picture or a text on both cards.")]
    [InlineData(59, "fieldMaker|alone&", "There are no two words to part yet: write them as “Word ends”.")]
    [InlineData(15, "fieldMaker|# #;WrongfieldMaker|other", "Write the sentence, word by word.")]
    [InlineData(110, "text|", "Nothing is wrong yet: switch on the mistake and its right correction.")]
    [InlineData(30, "fieldMaker| @_", NoGap)]
    [InlineData(30, "fieldMaker|a gap without a word& @end@", "")]
    [InlineData(57, "textCheckBox|no picture", "")]
    [InlineData(153, "parentImage|", "Nothing is left to write yet: add a place that isn’t “Given”.")]
    [InlineData(128, "text| ", "Write the number.")]
    [InlineData(128, "text|10 €", "Write only the number: pupils have no keys for letters or units.")]
    [InlineData(122, "text|", "Write the word.")]
    [InlineData(122, "text|word", "")]
    [InlineData(125, "text|", "Write the word.")]
    [InlineData(125, "text|  ", "Write the word.")]
    [InlineData(125, "text|ah;text|aha", "")]
    [InlineData(60, "checkBox|", "No word is left to drag yet: add one that isn’t “In its place”.")]
    [InlineData(119, "parentText|no parts", "Write a calculation: two numbers, their sign and the result.")]
    [InlineData(132, "text|@@_", "Write the letters of the crossword.")]
    [InlineData(132, "text|A99&B&;paragraphetext|99. It has no end.", "")]
    public void ACarelessQuestionPlaysOrSaysWhatIsWrong(int inTemplate, string inField, string inError)
    {
        using var app = new ExerciseApp { ExpectsErrors = true };
        var question = ExerciseApp.Question(inTemplate, 10, inField.Split(';'));
        question.Fields[0].iconA = 999_999;
        var template = app.Open(question);
        Assert.Equal(inError, string.Join('|', app.Errors));
        Assert.True(Application.Interactive);
        // The next question can be played all the same.
        template = app.Open(ExerciseApp.Question(1, 10, "textCheckBox|A|right", "textCheckBox|B"))!;
        app.Tap(template.Object.GetAll<SelectablePhraseBlock>().First());
        Assert.True(template.GetResult());
    }

    /// <summary>Stored texts write fractions (here F) as formulas, which pupils must see as drawn fractions.</summary>
    [Theory]
    [InlineData(31, "fieldMaker|half is&F@and&F&", "WrongfieldMaker|F&")]
    [InlineData(30, "fieldMaker|half is F&F@")]
    [InlineData(15, "fieldMaker|F#and#half#", "WrongfieldMaker|F#")]
    [InlineData(130, "fieldMaker|F@and&F&")]
    [InlineData(131, "text|", "TxtImgTxtImg|F", "TxtImgTxtImg|half")]
    [InlineData(26, "text|Is F a half?", "paragraphetext|F is.")]
    [InlineData(20, "text|F and F", "text|F and", "text|2", "textCheckBox|F cm", "paragraphetext|F")]
    [InlineData(119, "parentText|F of 4", "childTextCheckBox|F", "childTextCheckBox|*", "childTextCheckBox|4", "childTextCheckBox|2|right", "childTextCheckBox|F cm")]
    [InlineData(60, "checkBox|", "parentText|F", "childTextCheckBox|F")]
    [InlineData(102, "textImage|F is a half", "textCheckBox|Yes|right", "textCheckBox|No")]
    [InlineData(6, "textText|F", "textText|half")]
    public void FractionsAreDrawn(int inTemplate, params string[] inFields)
    {
        using var app = new ExerciseApp();
        foreach (var (language, fraction) in new[] { (10, "(1/2)"), (10, @"\frac {1} {2}"), (1, @" {2} {1} \frac ") })
        {
            var question = ExerciseApp.Question(inTemplate, language, [.. inFields.Select(field => field.Replace("F", fraction))]);
            Relate(question);
            var template = app.Open(question)!;
            app.Picture($"fractions-{template.GetType().Name}-{language}");
            AssertDrawn();
            template.ShowCorrectAnswer();
            AssertDrawn();

            void AssertDrawn()
            {
                var texts = template.Object.GetAll<Text>().Where(static text => FractionText.IsIn(text.Value)).ToList();
                Assert.NotEmpty(texts);
                Assert.All(texts, static text => Assert.Equal(TextMode.Math, text.Mode));
            }
        }
    }

    // Makes all child fields belong to the only parent field.
    static void Relate(QuestionModel inQuestion)
    {
        foreach (var field in inQuestion.Fields)
        {
            field.textB = field.textA;
            field.isParent = field.type.StartsWith("parent", StringComparison.Ordinal);
            field.isChild = field.type.StartsWith("child", StringComparison.Ordinal);
            if (field.isChild) field.parentId = inQuestion.Fields.First(static other => other.isParent).id;
        }
    }

    [Theory]
    [InlineData(123, "imageStaticText|", "text|", "networkArrows|L#U")]
    [InlineData(123, "imageStaticText|", "text|", "networkArrows|L")]
    [InlineData(119, "parentText|", "childTextCheckBox|15|right", "childTextCheckBox|+", "childTextCheckBox|9|right", "childTextCheckBox|24", "childTextCheckBox|")]
    public void TheHandNeverShowsTheAnswer(int inTemplate, params string[] inFields)
    {
        using var app = new ExerciseApp();
        var question = ExerciseApp.Question(inTemplate, 10, inFields);
        Relate(question);
        var template = app.Open(question)!;
        template.PlayTutorial();
        for (var i = 0; i < 50; i++)
        {
            app.Pass(0.1f);
            Assert.False(template.GetResult());
        }
    }

    [Fact]
    public void APieceThatCannotBeMadeEndsTheQuestionNotTheGame()
    {
        using var app = new ExerciseApp { ExpectsErrors = true };
        app.Host.Assets.Fail(ExerciseAssets.KeyOf(BlockName.ParagraphStaticSlot), "no such piece");
        app.Open(ExerciseApp.Question(31, 10, "fieldMaker|The cat&sits@"));
        Assert.Equal(["no such piece"], app.Errors);
        Assert.True(Application.Interactive);
        app.Host.Assets.Fail(ExerciseAssets.KeyOf(BlockName.ParagraphStaticSlot), "");
        Assert.True(app.Open(ExerciseApp.Question(31, 10, "fieldMaker|The cat&sits@"))!.IsReady);
    }

    [Theory]
    [InlineData(0)]
    [InlineData(1)]
    [InlineData(3)]
    public void AQuestionCanBeAnsweredAndLeftWhileItAppears(int inFrames)
    {
        using var app = new ExerciseApp();
        var question = ExerciseApp.Question(31, 10, "fieldMaker|The cat&sits@");
        var template = app.Open(question)!;
        for (var i = 0; i < inFrames; i++) app.Host.Step(0.02f);
        Assert.True(template.IsReady && Application.Interactive && template.CanvasGroup.Alpha < 1);
        app.Close();
        Assert.True(Application.Interactive);
        // The same screen fades in again from the start, although its first fade was interrupted.
        template = app.Open(question)!;
        Assert.InRange(template.CanvasGroup.Alpha, 0, 0.5f);
        app.Pass(0.2f);
        Assert.Equal((true, 1f), (template.IsReady, template.CanvasGroup.Alpha));
    }

    /// <summary>Authors can switch on mathematical notation, such as powers, for a whole question. Fractions don't need the switch.</summary>
    [Theory]
    [InlineData(1, "textCheckBox|5^2|right", "textCheckBox|no")]
    [InlineData(113, "textCheckBox|5^2|right", "textCheckBox|2")]
    [InlineData(114, "imageStaticText|", "textCheckBox|5^2|right", "textCheckBox|no")]
    [InlineData(102, "textImage|one", "textCheckBox|5^2|right", "textCheckBox|no")]
    [InlineData(141, "textImage|one", "textCheckBox|5^2|right", "textCheckBox|no")]
    [InlineData(51, "textCheckBox|5^2|right", "toggleImageText|one|right", "toggleImageText|two")]
    [InlineData(7, "textImage|5^2", "textImage|one")]
    [InlineData(121, "checkBox|", "text|5^2", "text|2")]
    [InlineData(135, "imageCheckBox|", "textImage|5^2")]
    [InlineData(60, "parentText|one", "childTextCheckBox|5^2")]
    [InlineData(123, "imageStaticText|", "text|5^2", "networkArrows|L")]
    [InlineData(58, "text|one", "paragraphetext|5^2", "textImage|5^2")]
    [InlineData(129, "text|one", "textImage|5^2")]
    [InlineData(15, "fieldMaker|5^2#", "WrongfieldMaker|one#")]
    [InlineData(110, "parenttextcheckbox|5^2|right", "childTextCheckBox|one|right")]
    public void AuthorsSwitchMathsOn(int inTemplate, params string[] inFields)
    {
        using var app = new ExerciseApp();
        Application.GetDataModel()!.chapterIconsHolder.Icons = [new IconModel(1) { sprite = app.Host.Pictures.Get("tumbo") }];
        var question = ExerciseApp.Question(inTemplate, 10, inFields);
        foreach (var field in question.Fields)
        {
            field.iconA = 1;
            field.isParent = field.type.StartsWith("parent", StringComparison.Ordinal);
            field.isChild = field.type == "childTextCheckBox";
            if (field.isChild) field.parentId = 1;
        }
        foreach (var isOn in new[] { true, false })
        {
            question.useMathExpressions = isOn;
            var texts = app.Open(question)!.Object.GetAll<Text>().Where(static text => text.Value == "5^2").ToList();
            Assert.NotEmpty(texts);
            Assert.All(texts, text => Assert.Equal(isOn, text.Mode == TextMode.Math));
            if (isOn) app.Picture($"math-{inTemplate}");
        }
    }

    /// <summary>
    /// What is spoken when a question appears, without a tap. A picture's name would be the answer, and the cover of a story is silent.
    /// </summary>
    /// <param name="inVoice">The index of the field that has a clip.</param>
    [Theory]
    [InlineData(113, 0, true, "textCheckBox|2|right", "textCheckBox|5")]
    [InlineData(103, 0, false, "imageCheckBox|cat|right", "imageCheckBox|dog")]
    [InlineData(51, 0, true, "textCheckBox|Miaow!|right", "toggleImageText|cat|right", "toggleImageText|dog")]
    [InlineData(51, 1, false, "textCheckBox|Miaow!|right", "toggleImageText|cat|right", "toggleImageText|dog")]
    [InlineData(102, 0, true, "textImage|This is a cat.", "textCheckBox|Yes|right", "textCheckBox|No")]
    [InlineData(141, 0, false, "textImage|This is a cat.", "textCheckBox|Yes|right", "textCheckBox|No")]
    [InlineData(70, 2, false, "text|A story", "paragraphetext|Once upon a time", "textImage|It liked fish.")]
    public void SomeVoicesAreSpokenWithoutATap(int inTemplate, int inVoice, bool inSpeaks, params string[] inFields)
    {
        using var app = new ExerciseApp();
        Application.GetDataModel()!.audioModelHolder.AudioClips = [new AudioModel { id = 210, audioClip = AudioTests.Clip("voice", 10) }];
        var question = ExerciseApp.Question(inTemplate, 10, inFields);
        foreach (var field in question.Fields) field.iconA = 1;
        question.Fields[inVoice].textAVocal = 210;
        question.isAutoPlay = true;
        app.Open(question);
        app.Pass(0.5f);
        Assert.Equal(inSpeaks, AudioSystem.IsSpeaking);
    }

    [Fact]
    public void ClosedQuestionsLeaveNoObjectsBehind()
    {
        using var app = new ExerciseApp();
        int Objects() => app.Host.Scenes.Active.GetAll<Component>(inInactive: true).Count();
        void Play()
        {
            app.Open(ExerciseApp.Question(31, 10, "fieldMaker|The cat&sits@on the&mat@_and&sleeps@there.&", "WrongfieldMaker|flies&"));
            var template = app.Open(ExerciseApp.Question(1, 10, "textCheckBox|A|right", "textCheckBox|B"))!;
            app.Tap(template.Object.GetAll<SelectablePhraseBlock>().First());
        }
        Play();
        Play();
        var before = Objects();
        for (var i = 0; i < 20; i++) Play();
        Assert.Equal(before, Objects());
    }

    [Fact]
    public void AKindThatIsMissingInTheTableIsReported()
    {
        var known = ExerciseAssets.References.ToList();
        Assert.Null(ExerciseAssets.WhyUnknown(known[0], known));
        Assert.Equal("SortTemplate has no line in ExerciseAssets", ExerciseAssets.WhyUnknown("SortTemplate", known));
        Assert.Equal($"SortTemplate has no line in ExerciseAssets; no kind in templates.json has the reference {known[0]}", ExerciseAssets.WhyUnknown("SortTemplate", known.Skip(1)));
    }

    /// <summary>The names of all exercise kinds that can be played.</summary>
    public static TheoryData<string> Kinds => [.. ExerciseAssets.References];

    /// <summary>
    /// Plays every question of this kind in the course, and for many kinds also questions with very long or very short texts. All texts must be
    /// inside the card and large enough to read, before and after the answer is shown.
    /// </summary>
    [Theory]
    [MemberData(nameof(Kinds))]
    public void TheWholeCoursePlays(string inReference)
    {
        using var app = new ExerciseApp();
        var id = Application.GetSystem<TemplatesSystem>()!.Templates.First(map => map.reference == inReference).model.id;
        var scene = app.Course.SelectMany(static q => q.Fields).First(static f => f.QFType == QuizFieldsType.Image && f.HasIconA).iconA;
        foreach (var question in app.Course.Where(q => q.templateId == id).Concat(Long(id, scene)))
        {
            app.ShowPictures(question);
            var template = app.Open(ExerciseApp.Fixed(question))!;
            Assert.True(template.IsReady, question.mainQuestion);
            AssertReadable(template, question);
            if (question.id == 7)
            {
                // The question appears gradually.
                app.Pass(0.6f);
                app.Picture($"full-{inReference}-{question.Fields.Count}");
            }
            var options = template.Object.GetAll<SelectableBlock>().ToList();
            foreach (var option in options.Where(static o => o.IsToggle)) app.Tap(option);
            if (!options.Exists(static o => o.IsToggle)) template.ShowCorrectAnswer();
            app.Pass(0.4f);
            if (template.Model.verificationType == TemplateVerificationType.Auto)
            {
                Assert.True(template.IsFinished(), $"{question.mainQuestion}: its right answer isn't taken for a whole one");
                Assert.True(template.GetResult(), $"{question.mainQuestion}: its right answer counts as wrong");
            }
            template.ShowCorrectAnswer();
            app.Pass(0.4f);
            AssertReadable(template, question);
        }
        Assert.Empty(app.Problems);
    }

    static IEnumerable<QuestionModel> Long(int inTemplate, int inPicture) => inTemplate switch
    {
        1 => [ExerciseApp.Question(1, 10, [.. Enumerable.Range(0, 8).Select(static i => $"textCheckBox|A rather long phrase to choose, number {i}, with many words|{(i == 3 ? "right" : "")}")])],
        31 => [ExerciseApp.Question(31, 10, "fieldMaker|" + manyWords)],
        30 => [ExerciseApp.Question(30, 10, "fieldMaker|" + manyWords), ExerciseApp.Question(30, 14, $"fieldMaker|Lina dit&{longAnswer}@et s’en va.&")],
        57 => [ExerciseApp.Question(57, 14, $"textCheckBox|{longAnswer}|right")],
        122 => [ExerciseApp.Question(122, 14, "text|anticonstitutionnellement", "text|abcdefghijklmno")],
        125 => [ExerciseApp.Question(125, 14, "text|anticonstitutionnellement", "text|abcdefghijklmno"), ExerciseApp.Question(125, 10, "text|I", "text|a")],
        128 => [ExerciseApp.Question(128, 14, "text|" + string.Concat(Enumerable.Repeat("123 456 789 ", 16)))],
        130 => [ExerciseApp.Question(130, 10, "fieldMaker|" + string.Join('&', manyWords.Split('&').Take(70)) + "&"), ExerciseApp.Question(130, 10, "fieldMaker|" + string.Concat(Enumerable.Repeat("a long way home ", 12)) + "&end@")],
        51 => [Many(51, inPicture, "toggleImageText", "the snail ", 9)],
        102 => [Many(102, inPicture, "textCheckBox", "It is a rather long answer that nobody expects here", 2, "textImage|" + string.Concat(Enumerable.Repeat("A statement of many words. ", 8)))],
        103 => [Many(103, inPicture, "imageCheckBox", "la pastèque", 14), Many(103, inPicture, "imageCheckBox", "one", 2)],
        113 => [Many(113, inPicture, "textCheckBox", "1 000 00", 10)],
        114 => [Many(114, inPicture, "textCheckBox", "A cow, a cock and a dog stand before the house, and the weather is very fine", 6, "imageStaticText|")],
        141 => [Many(141, inPicture, "textCheckBox", "Certainly not", 2, "textImage|" + string.Concat(Enumerable.Repeat("A statement of many words. ", 8)))],
        143 => [Many(143, inPicture, "textCheckBox", "cow", 6, "imageStaticText|")],
        6 => [Pairs(6, inPicture, "textText", "La maîtresse ouvre la fenêtre pour que ", 6)],
        7 => [Many(7, inPicture, "textImage", "la lune au-dessus du village ", 6), Many(7, inPicture, "textImage", "la mer", 2)],
        11 => [Many(11, inPicture, "textImage", "la pomme ", 9), Many(11, inPicture, "textImage", "", 6)],
        100 => [Many(100, inPicture, "text", "Une semaine plus tard, une pousse verte apparaît dans le jardin ", 8)],
        121 => [Many(121, inPicture, "text", "1 000 00", 9), Many(121, inPicture, "text", "1", 2)],
        105 => [Pairs(105, inPicture, "TxtImgTxtImg", "le tournesol ", 8), Pairs(105, inPicture, "TxtImgTxtImg", "", 8), Pairs(105, inPicture, "TxtImgTxtImg", "la clé", 2)],
        147 => [Pairs(147, inPicture, "text", "le tournesol ", 6)],
        15 => [ExerciseApp.Question(15, 10, "fieldMaker|" + fortyWords), ExerciseApp.Question(15, 1, "fieldMaker|alone", "text|")],
        49 => [ExerciseApp.Question(49, 10, "fieldMaker|" + fortyWords), ExerciseApp.Question(49, 1, "fieldMaker|alone", "text|")],
        148 => [ExerciseApp.Question(148, 10, "fieldMaker|" + string.Join('&', manyWords.Split('&').Take(40)) + "&")],
        59 => [ExerciseApp.Question(59, 10, "fieldMaker|" + fortyWords.Replace('#', '@') + "&")],
        131 => [Pairs(131, inPicture, "TxtImgTxtImg", "le tournesol ", 8), Pairs(131, inPicture, "TxtImgTxtImg", "la clé", 2)],
        123 => [ExerciseApp.Question(123, 10, "text|", "text|" + string.Concat(Enumerable.Repeat("One step on. ", 12)), "networkArrows|" + string.Concat(Enumerable.Repeat("R#U#", 20)))],
        110 => [Mistake(10, 5)],
        _ => [],
    };

    static readonly string fortyWords = string.Join('#', Enumerable.Range(0, 40).Select(static i => i % 9 == 4 ? "considerable" : "word" + i));

    static QuestionModel Mistake(int inPhrases, int inAnswers)
    {
        var question = Many(110, 0, "parenttextcheckbox", "a part of the sentence ", inPhrases);
        foreach (var phrase in question.Fields) phrase.isParent = true;
        for (var i = 0; i < inAnswers; i++) question.Fields.Add(new(7, 110, 20 + i) { id = 20 + i, isChild = true, parentId = inPhrases, textA = "something else " + i, toggleA = i == 2 });
        return question;
    }

    static QuestionModel Many(int inTemplate, int inPicture, string inType, string inText, int inCount, params string[] inBefore)
    {
        var question = ExerciseApp.Question(inTemplate, 14, [.. inBefore, .. Enumerable.Range(0, inCount).Select(i => $"{inType}|{inText}{i}|{(i == inCount - 1 ? "right" : "")}")]);
        foreach (var field in question.Fields) field.iconA = inPicture;
        return question;
    }

    static QuestionModel Pairs(int inTemplate, int inPicture, string inType, string inText, int inCount)
    {
        var question = Many(inTemplate, inPicture, inType, inText, inCount);
        foreach (var field in question.Fields) (field.textA, field.textB, field.iconB) = (inText.Length > 0 ? field.textA : "", inText, inPicture);
        return question;
    }

    static void AssertReadable(TemplateBase inTemplate, QuestionModel inQuestion)
    {
        var scrolls = inTemplate.Object.GetAll<ScrollView>().Any(static v => v.IsActiveAndEnabled);
        foreach (var text in inTemplate.Object.GetAll<Text>().Where(static t => t.Value.Length > 0))
        {
            var size = text.Layout.Size * text.Rect.WorldScale.X;
            Assert.True(size >= 25.5f, $"{size} for \"{text.Value}\" in {inQuestion.mainQuestion}");
            // Only the size matters if the question scrolls, if the text is outside the area of the pieces, or if it is a letter on a wheel.
            if (scrolls || !text.Object.IsWithin(inTemplate.Area.Object) || text.Object.GetUpwards<DraggableHolder>() != null) continue;
            foreach (var corner in new[] { text.Rect.Min, text.Rect.Max })
                Assert.True(inTemplate.Area.Rect.Contains(text.Rect.ToWorld(corner)), $"\"{text.Value}\" lies outside in {inQuestion.mainQuestion}");
        }
    }
}
