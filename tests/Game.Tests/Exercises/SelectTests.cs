using Norvel.App;
using Norvel.Data;
using Norvel.Exercises;
using Norvel.Exercises.Pieces;

namespace Norvel.Tests;

/// <summary>Exercises in which pupils choose between answers.</summary>
public class SelectTests
{
    static List<SelectableBlock> Options(TemplateBase inTemplate) => [.. inTemplate.Object.GetAll<SelectableBlock>()];

    static SelectableBlock Find(TemplateBase inTemplate, string inText) =>
        Options(inTemplate).Single(option => (option as SelectableWordBlock)?.Content == inText || option.Model?.textA == inText);

    /// <param name="inTaps">The texts of the options to tap, first for a wrong answer, then, after a bar, for the right one.</param>
    [Theory]
    [InlineData(113, "textCheckBox|2|right;textCheckBox|5;textCheckBox|8|right", "2 5|2 8", "PlayChooseMore")]
    [InlineData(113, "textCheckBox|2|right;textCheckBox|5", "5|2", "")]
    [InlineData(103, "imageCheckBox|cat|right;imageCheckBox|car;imageCheckBox|dog|right", "cat car|cat dog", "PlayChooseMore")]
    [InlineData(114, "imageStaticText|;textCheckBox|in|right;textCheckBox|on", "on|in", "")]
    [InlineData(143, "imageStaticText|;textCheckBox|cat;textCheckBox|dog|right;textCheckBox|cow|right", "cow cat|cow dog", "PlayChooseMore")]
    [InlineData(51, "textCheckBox|Miaow!|right;toggleImageText|cat|right;toggleImageText|dog", "dog|cat", "")]
    [InlineData(130, "fieldMaker|The&dog&runs@in&the&park.&_The&bird&sings@", "sings dog|runs sings", "")]
    [InlineData(102, "textImage|Fish swim.;textCheckBox|True|right;textCheckBox|False", "False|True", "")]
    [InlineData(102, "text|Fish swim.;textCheckBox|True;textCheckBox|False|right", "True|False", "")]
    [InlineData(141, "textImage|This is a bird.;textCheckBox|Yes|right;textCheckBox|No", "No|Yes", "")]
    public void PupilsChooseAndTryAgain(int inTemplate, string inFields, string inTaps, string inAfterOne)
    {
        using var app = new ExerciseApp();
        var wrongAndRight = inTaps.Split('|').Select(static taps => taps.Split(' ')).ToList();
        // The second round uses the same screen again.
        for (var round = 0; round < 2; round++)
        {
            var question = ExerciseApp.Question(inTemplate, round == 0 ? 10 : 1, inFields.Split(';'));
            foreach (var field in question.Fields) field.iconA = 1;
            var template = app.Open(question)!;
            template.PlayTutorial();
            app.Pass(2.5f);
            Assert.Contains(Options(template), static option => option.IsSelected);
            app.Picture($"how-{inTemplate}-{round}");
            template.StopTutorial();
            // The hand looks for the play screen, which doesn't exist here, and logs that as a problem.
            app.Problems.Clear();
            Assert.Equal((false, "PlayChooseAnswer"), (template.IsFinished(), template.UnfinishedTextId));
            Choose(wrongAndRight[0], inAfterOne);
            Assert.False(template.GetResult());
            template.HighlightAnswers(true);
            Assert.All(Options(template), option => Assert.Equal(option.IsSelected, option.Dress.State is Ui.PieceState.Right or Ui.PieceState.Wrong));
            template.RestartTemplate();
            app.Pass(0.5f);
            Assert.False(template.IsFinished());
            Choose(wrongAndRight[1], inAfterOne);
            Assert.True(template.GetResult());
            template.ShowCorrectAnswer();
            Assert.All(Options(template).Where(static option => option.IsToggle), static option => Assert.Equal(Ui.PieceState.Right, option.Dress.State));

            void Choose(string[] inTexts, string inUnfinished)
            {
                foreach (var (place, text) in inTexts.Index())
                {
                    app.Tap(Find(template, text));
                    var isWhole = place > 0 || inUnfinished.Length == 0;
                    Assert.Equal(isWhole, template.IsFinished());
                    // The first of two right answers is partly right.
                    Assert.Equal(place < inTexts.Length - 1, template.OnlyLacksSomething);
                    if (!isWhole) Assert.Equal(inUnfinished, template.UnfinishedTextId);
                }
            }
        }
        Assert.Empty(app.Problems);
    }

    /// <summary>Rounding can make such a picture slightly higher than the card. The question must open all the same.</summary>
    [Theory]
    [InlineData(114)]
    [InlineData(143)]
    public void APictureMayBeAsHighAsTheCard(int inTemplate)
    {
        using var app = new ExerciseApp();
        Application.GetDataModel()!.chapterIconsHolder.Icons = [new IconModel(1) { sprite = app.Host.Pictures.Get("tumbo") }];
        var question = ExerciseApp.Question(inTemplate, 10, "imageStaticText|", "textCheckBox|cat|right", "textCheckBox|dog");
        question.Fields[0].iconA = 1;
        question.subQuestion = "";
        Assert.Equal(app.Open(question)!.Area.Rect.Height, app.Template!.Object.GetAll<PictureFrame>().Single().Rect.Height, 0.01f);
    }

    [Fact]
    public void SoundsToChooseAreReadWhileTheVoicesAreOff()
    {
        using var app = new ExerciseApp();
        PermanentController.GetSystem<Presentation.AudioSystem>()!.inGameVolume = 0;
        var template = app.Open(ExerciseApp.Question(143, 10, "textCheckBox|cat|right", "textCheckBox|dog"))!;
        Assert.Equal(["cat", "dog"], template.Object.GetAll<Engine.Text>().Select(static text => text.Value).Order());
    }

    [Theory]
    [InlineData(113, "textCheckBox|2|right", "textCheckBox|5", "textCheckBox|8|right")]
    [InlineData(130, "fieldMaker|2@5&8@")]
    public void ADoubleClickChoosesOnce(int inTemplate, params string[] inFields)
    {
        using var app = new ExerciseApp();
        var option = Find(app.Open(ExerciseApp.Question(inTemplate, 10, inFields))!, "8");
        foreach (var isSelected in new[] { true, false })
        {
            app.Tap(option);
            app.Pass(0.1f);
            app.Tap(option);
            Assert.Equal(isSelected, option.IsSelected);
            app.Pass(0.6f);
        }
    }

    /// <summary>The author has created the large place last. Even so, it must not cover the small one.</summary>
    [Theory]
    [InlineData(144, "imageCheckBox|", "textCheckBox|eye|right", "textCheckBox|face")]
    [InlineData(4, "imageStaticText|", "text|eye", "text|face")]
    public void ASmallPlaceWithinALargeOneCanBeTapped(int inTemplate, params string[] inFields)
    {
        using var app = new ExerciseApp();
        Application.GetDataModel()!.chapterIconsHolder.Icons = [new IconModel(1) { sprite = app.Host.Pictures.Get("tumbo") }];
        var question = ExerciseApp.Question(inTemplate, 10, inFields);
        question.Fields[0].iconA = 1;
        question.Fields[1].additionalData = """{"width":80,"height":80}""";
        question.Fields[2].additionalData = """{"width":300,"height":300}""";
        var template = app.Open(question)!;
        app.Tap(Find(template, "eye"));
        Assert.Equal((true, false), (Find(template, "eye").IsSelected, Find(template, "face").IsSelected));
    }

    [Theory]
    [InlineData(7)]
    [InlineData(11)]
    [InlineData(58)]
    [InlineData(105)]
    [InlineData(113)]
    [InlineData(121)]
    [InlineData(124)]
    [InlineData(129)]
    [InlineData(131)]
    [InlineData(143)]
    public void AnEmptyFieldIsNotShownAsAPiece(int inTemplate)
    {
        using var app = new ExerciseApp();
        var question = ExerciseApp.Fixed(app.Course.First(question => question.templateId == inTemplate));
        app.ShowPictures(question);
        int Pieces() => app.Open(question)!.Object.GetAll<BlockBase>().Count();
        var full = Pieces();
        var last = question.Fields[^1];
        question.Fields.Add(new QuizFieldModel(question.id, inTemplate, last.index + 1) { id = 99, type = last.type, textA = inTemplate switch { 7 => "no picture", 124 => "1", _ => "" } });
        Assert.Equal(full, Pieces());
    }

    /// <summary>Pupils can't know which of two equal answers the author has marked as right.</summary>
    [Theory]
    [InlineData(1, "cow cow* dog", "0", true)]
    [InlineData(103, "cow cow* dog* cat", "0 2", true)]
    [InlineData(113, "2 2* 8* 5", "0 1", false)]
    [InlineData(113, "2* 2* 8 5", "0 1", true)]
    public void EqualAnswersAreEquallyRight(int inTemplate, string inAnswers, string inTaps, bool inIsRight)
    {
        using var app = new ExerciseApp();
        var question = ExerciseApp.Question(inTemplate, 10, [.. inAnswers.Split(' ').Select(answer => $"{(inTemplate == 103 ? "imageCheckBox" : "textCheckBox")}|{answer.TrimEnd('*')}|{(answer.EndsWith('*') ? "right" : "")}")]);
        foreach (var field in question.Fields) field.iconA = 1;
        var template = app.Open(question)!;
        foreach (var place in inTaps.Split(' ')) app.Tap(Options(template).Single(option => option.Model == question.Fields[place[0] - '0']));
        Assert.Equal(inIsRight, template.GetResult());
        template.HighlightAnswers(inIsRight);
        Assert.Equal(inIsRight, Options(template).TrueForAll(static option => option.Dress.State != Ui.PieceState.Wrong));
    }

    [Theory]
    [InlineData(102, "textImage|Who is it?")]
    [InlineData(113)]
    public void AnAnswerMayConsistOfAVoiceOnly(int inTemplate, params string[] inBefore)
    {
        using var app = new ExerciseApp();
        var question = ExerciseApp.Question(inTemplate, 10, [.. inBefore, "textCheckBox||right", "textCheckBox|"]);
        foreach (var field in question.Fields.Where(static field => field.textA.Length == 0)) field.textAVocal = field.id;
        var template = app.Open(question)!;
        app.Tap(Options(template).Single(static option => option.IsToggle));
        Assert.True(template.GetResult());
    }

    /// <summary>Long texts use the room that is free, and leave enough for the pictures.</summary>
    [Fact]
    public void LongTextsCanBeRead()
    {
        using var app = new ExerciseApp();
        var text = string.Join(' ', Enumerable.Repeat("The old keeper climbed the steps every evening.", 4));
        var phrases = app.Open(ExerciseApp.Question(1, 10, $"textCheckBox|{text}|right", $"textCheckBox|{text}", "textCheckBox|No"))!;
        Assert.All(phrases.Object.GetAll<SelectablePhraseBlock>(), static phrase => Assert.True(phrase.mlText.Renderer.Layout.Size > 34));

        var who = ExerciseApp.Question(51, 10, [$"textCheckBox|{text}|right", "toggleImageText|cat|right", .. Enumerable.Range(0, 7).Select(static i => $"toggleImageText|dog {i}")]);
        foreach (var field in who.Fields) field.iconA = 1;
        var dialogue = app.Open(who)!;
        var pictures = dialogue.Object.GetAll<SelectableImageBlock>().ToList();
        Assert.All(pictures, static picture => Assert.True(picture.Rect.Parent!.Scale.X * picture.Rect.Width > 150));
        Assert.True(dialogue.Object.GetAll<DialogBlock>().Single().defaultMlText.Renderer.Layout.Size >= 28);
    }
}
