using Norvel.Data;

namespace Norvel.Tests;

public class RepairTests
{
    internal static readonly RemoteConfigModel Everything = new()
    {
        inGameParams =
        [
            new() { key = "1", toFix = true }, new() { key = "FixSituation", toFix = true }, new() { key = "FixQuizFields", toFix = true },
            new() { key = "FixTemplates", toFix = true, ids = [1, 7, 11, 12, 15, 30, 31, 41, 51, 57, 59, 60] },
            new() { key = "FixTemplates", toFix = false },
        ],
    };

    static ChapterModel Chapter(params QuestionModel[] inQuestions) => new() { language = 10, exercises = [new() { questions = [.. inQuestions] }] };

    static QuizFieldModel Field(string inType, string inText = "", int inIndex = 0, bool inIsOn = false, string inAudio = "") =>
        new() { type = inType, textA = inText, index = inIndex, toggleA = inIsOn, audioData = inAudio };

    static string Show(QuestionModel inQuestion) => inQuestion.templateId + ": "
        + string.Join(" | ", inQuestion.fields.Select(field => $"{field.index} {field.type} {field.textA}{(field.toggleA ? " on" : "")} {field.audioData}".Trim()));

    public static TheoryData<QuestionModel, string> Questions => new()
    {
        { new() { templateId = 1, fields = [Field("text", "x"), Field("text")] }, "1: 0 text x" },
        { new() { templateId = 11, fields = [Field("textImage", "x")] }, "11: 0 textImage x | 0 checkBox  on" },
        { new() { templateId = 12, fields = [Field("textImage", "x")] }, "11: 0 textImage x | 0 checkBox" },
        { new() { templateId = 15, fields = [Field("a", "I#like#"), Field("b", "x", 1)] }, "15: 0 fieldMaker I#like# 0#0# | 1 text x 0" },
        { new() { templateId = 30, fields = [Field("fieldMaker", "The cat@sat&_on the@mat&", inAudio: "0@12&_0@7&"), Field("text", "x", 2), Field("imageStaticText", inIndex: 1)] },
            "30: 0 fieldMaker The cat&sat@_on the&mat@ 0@12&_0@7& | 1 imageStaticText" },
        { new() { templateId = 31, fields = [Field("fieldMaker", "ab_\nc#"), Field("WrongfieldMaker", "dog##sun#", 2), Field("imageStaticText", inIndex: 1)] },
            "31: 0 fieldMaker ab&_c& 0&0& | 2 WrongfieldMaker dog&sun& 0&0& | 1 imageStaticText" },
        { new() { templateId = 30, skipFixingData = true, fields = [Field("fieldMaker", "a@b&")] }, "30: 0 fieldMaker a@b&" },
        { new() { templateId = 41, fields = [Field("textText", "x")] }, "6: 0 textText x" },
        { new() { templateId = 51, fields = [Field("imageCheckBox")] }, "51: 0 toggleImageText" },
        { new() { templateId = 57, fields = [Field("textCheckBox", "x", 0, true), Field("textCheckBox", "y", 1), Field("checkBox", "", 2, true)] },
            "57: 0 textCheckBox x | 1 textCheckBox y on | 2 checkBox  on" },
        { new() { templateId = 59, fields = [Field("fieldMaker", "x@y")] }, "59: 0 fieldMaker x@y 0@0" },
        { new() { templateId = 60, fields = [Field("parentText", "Fruit", 4), Field("childTextCheckBox", "pear", 2)] },
            "60: 0 checkBox | 1 parentText Fruit | 2 childTextCheckBox pear" },
        { new() { templateId = 100, mainQuestion = "Add", fields = [Field("text", "(3 / 4) and (3 / 4)")] }, "100: 0 text \\frac {3} {4} and \\frac {3} {4}" },
    };

    /// <summary>Repairing a question again changes nothing.</summary>
    [Theory]
    [MemberData(nameof(Questions))]
    public void StoredQuestionsBecomePlayableAndStaySo(QuestionModel inQuestion, string inExpected)
    {
        var chapter = Chapter(inQuestion);
        for (var time = 1; time <= 3; time++)
        {
            new ConvertOldDataToNew().Fix(chapter, Everything);
            Assert.Equal(inExpected, Show(inQuestion));
        }
    }

    /// <summary>Staff edit a text in the form in which it is played, while the back-end goes on storing its own form.</summary>
    [Theory]
    [InlineData(30, "fieldMaker", "The cat@sat&", "0@12&", "The cat&sat@", "The dog&sat@_down&", "The dog@sat&_down@")]
    [InlineData(31, "fieldMaker", "ab_\nc#", "", "ab&_c&", "ab&_c&", "ab_\nc#")]
    [InlineData(31, "WrongfieldMaker", "dog##sun#", "", "dog&sun&", "dog%sun%", "dog%sun%")]
    [InlineData(59, "fieldMaker", "x@y", "", "x@y", "x@z&", "x@z&")]
    public void EditedTextsGoBackInTheirStoredForm(int inTemplate, string inType, string inStored, string inAudio, string inPlayed, string inTyped, string inExpected)
    {
        var field = Field(inType, inStored, inAudio: inAudio);
        field.templateId = inTemplate;
        new ConvertOldDataToNew().Fix(Chapter(new QuestionModel { templateId = inTemplate, fields = [field] }), Everything, static (_, _) => { });
        Assert.Equal(inPlayed, field.textA);
        Assert.Equal((inStored, inAudio), (field.ToForm()["textA"], field.ToForm()["audioData"]));
        field.textA = inTyped;
        Assert.Equal(inExpected, field.ToForm()["textA"]);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void TogglesThatAreStoredInvertedGoBackInverted(bool inStored)
    {
        var field = Field("textCheckBox", "x", inIsOn: inStored);
        field.templateId = 57;
        new ConvertOldDataToNew().Fix(Chapter(new QuestionModel { templateId = 57, fields = [field] }), Everything, static (_, _) => { });
        Assert.Equal((!inStored, inStored.ToString()), (field.toggleA, field.ToForm()["toggleA"]));
        field.toggleA = inStored;
        Assert.Equal((!inStored).ToString(), field.ToForm()["toggleA"]);
        Assert.Equal("True", new QuizFieldModel(1, 57, 0) { type = "textCheckBox" }.ToForm()["toggleA"]);
    }

    /// <summary>
    /// An older question lacks a switch that its exercise kind has now. The switch is created only once, even if the question is repaired again before
    /// the back-end has responded.
    /// </summary>
    [Theory]
    [InlineData(60, "parentText")]
    [InlineData(11, "textImage")]
    public void AFieldThatStaffLackIsCreatedOnceAndComesFirst(int inTemplate, string inType)
    {
        var question = new QuestionModel { templateId = inTemplate, fields = [Field(inType, "Fruit")] };
        var created = new List<Action<QuizFieldModel>>();
        for (var time = 1; time <= 2; time++) new ConvertOldDataToNew().Fix(Chapter(question), Everything, (_, stored) => created.Add(stored));
        created.Single()(new(7) { type = "checkBox" });
        Assert.Equal($"{inTemplate}: 0 checkBox | 1 {inType} Fruit", Show(question));
    }

    /// <summary>The question was created a moment ago. The tool creates its fields when an author opens the question.</summary>
    [Theory]
    [InlineData(11)]
    [InlineData(60)]
    public void AQuestionWithoutFieldsIsLeftAloneForStaff(int inTemplate)
    {
        var question = new QuestionModel { templateId = inTemplate };
        new ConvertOldDataToNew().Fix(Chapter(question), Everything, static (_, _) => Assert.Fail("nothing is to be created"));
        Assert.Empty(question.Fields);
    }

    [Theory]
    [InlineData(-5, 2)]
    [InlineData(0, 0)]
    [InlineData(30, 1)]
    public void TheTimeOfAQuestionDeterminesTheKindOfItsTimer(int inTime, int inTimer)
    {
        var question = new QuestionModel { time = inTime, timerType = 7, fields = [new()] };
        new ConvertOldDataToNew().Fix(Chapter(question), Everything);
        Assert.Equal(inTimer, question.timerType);
    }

    [Fact]
    public void WithoutSettingsTheRepairOnlyRemovesIncompleteQuestions()
    {
        var kept = new QuestionModel { templateId = 12, mainQuestion = "@(1/2)", fields = [Field("textImage", "(1/2)")] };
        var chapter = Chapter(new QuestionModel { isComplete = false }, kept);
        new ConvertOldDataToNew().Fix(chapter, null);
        Assert.Equal([kept], chapter.exercises[0].questions);
        Assert.Equal(("@(1/2)", "12: 0 textImage (1/2)"), (kept.mainQuestion, Show(kept)));
    }

    [Theory]
    [InlineData("x=(1/2)", LayoutType.LTR, @"x=\frac {1} {2}")]
    [InlineData("x=(1/2)", LayoutType.RTL, @"x= {2} {1} \frac ")]
    [InlineData("(1/2/3)", LayoutType.LTR, @"\frac {1} {2}")]
    [InlineData("((1/2)/3)", LayoutType.LTR, @"\frac {\frac {1} {2}} {3}")]
    [InlineData("a) (1/2)", LayoutType.LTR, "a) (1/2)")]
    [InlineData("/)(", LayoutType.LTR, "/)(")]
    [InlineData("(/)", LayoutType.LTR, @"\frac {} {}")]
    [InlineData(")(1/2", LayoutType.LTR, ")(1/2")]
    public void FractionsAreWrittenInTheirDirection(string inText, LayoutType inLayout, string inExpected) =>
        Assert.Equal(inExpected, FractionText.ConvertFractions(inText, inLayout));

    [Theory]
    [InlineData("@x=(1/2)#", 0, 0, @"x=\frac {1} {2}", 11, false)]
    [InlineData("Farm", 111, 209, "Farm", 21, true)]
    [InlineData("#", 0, 0, "", 8, false)]
    [InlineData("", 111, 0, "", 0, false)]
    public void SituationsListTheirParts(string inText, int inIcon, int inClip, string inExpected, int inElements, bool inHasAudio)
    {
        var situation = new SituationModel { text = inText, iconId = inIcon, vocalNameId = inClip };
        var repair = new ConvertOldDataToNew { layout = LayoutType.LTR };
        repair.FixSituations([situation]);
        repair.FixSituations([situation]);
        Assert.Equal((inExpected, inElements, inIcon > 0, inHasAudio), (situation.text, situation.elements, situation.hasIcon, situation.hasAudio));
    }

    [Fact]
    public void AnOldChapterBecomesRecords()
    {
        var old = new ConvertOldDataToNew
        {
            jsonData = """
                {"ID":"7","Name":"Farm","SubjectID":"10","order":2,"isUnlocked":true,"AllGroups":[{"ID":"8","Name":"Sorting","Index":"1","optional":true,"ChapterID":"7","AllQuestions":[
                {"id":"9","mainQuestion":"Sort","situation":"NULL","SituationImage":"","template":{"ID":"SortItems"},"allJquiz":[
                {"id":"1","field_type":"parentText","text_a":"Animals","is_parent":"1","parent_id":"5"},
                {"id":"2","field_type":"fieldMaker","text_b":"a@b&c#","is_child":true,"parent_id":"5","block_a_x":"-2.5","sprite_a":"x"}]}]}]}
                """,
        };
        old.GenerateData();
        old.GenerateTemplateMap();
        old.templateMap.Single().id = 12;
        old.GenerateCorrectData();

        var exercise = old.GetData()!.exercises.Single();
        var question = exercise.questions.Single();
        Assert.Equal((7, "Farm", "Sorting", true), (old.GetData()!.id, old.GetData()!.title, exercise.title, exercise.enabled));
        Assert.Null(question.situation);
        Assert.Equal("11: 0 parentText Animals | 0 fieldMaker ab@c& | 0 checkBox  on", Show(question));
        Assert.Equal((1, -2.5f, 0), (question.fields[1].parentId, question.fields[1].xPos, question.fields[1].iconA));
    }
}
