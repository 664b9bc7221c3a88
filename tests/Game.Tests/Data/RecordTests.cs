using Norvel.Data;
using Norvel.Engine;

namespace Norvel.Tests;

public class RecordTests
{
    [Theory]
    [InlineData(false, new[] { 4, 70, 58 }, ExerciseButtonType.Text)]
    [InlineData(false, new[] { 50, 39 }, ExerciseButtonType.Exam)]
    [InlineData(false, new[] { 1, 4 }, ExerciseButtonType.Image)]
    [InlineData(false, new int[0], ExerciseButtonType.Index)]
    [InlineData(true, new[] { 70, 70 }, ExerciseButtonType.Index)]
    [InlineData(true, new[] { 50 }, ExerciseButtonType.Image)]
    [InlineData(true, new[] { 71 }, ExerciseButtonType.Index)]
    [InlineData(true, new int[0], ExerciseButtonType.Index)]
    public void TheKindsOfItsQuestionsDetermineTheTileOfAnExercise(bool inIsSingle, int[] inTemplates, ExerciseButtonType inExpected)
    {
        var exercise = new ExerciseModel { questions = [.. inTemplates.Select(template => new QuestionModel { templateId = template, mainQuestion = "Read", fields = [new()] })] };
        var kinds = TemplateTable.Read(Path.Combine(AppContext.BaseDirectory, "assets", "templates.json")).templates;
        Assert.Equal(inExpected, exercise.SetType(inIsSingle, id => kinds.Find(kind => kind.model.id == id)?.model.tile ?? default));
        Assert.Equal(inExpected, exercise.ButtonType);
    }

    [Fact]
    public void TwoExercisesWithOneIdDontBreakTheLookUp()
    {
        using var host = new GameHost();
        var errors = new List<string>();
        host.Log.OnEntry += entry => errors.Add(entry.Text);
        var chapter = new ChapterModel { exercises = [new(5) { title = "first" }, new(5) { title = "second" }] };
        Assert.Equal("first", chapter.GetExercise(5)!.title);
        Assert.Single(errors);
    }

    [Theory]
    [InlineData("paragraphetextbutton", QuizFieldsType.WordsGenerator, "fieldMaker")]
    [InlineData("parentTextCheckBox", QuizFieldsType.ParentToggleTextField, "parenttextcheckbox")]
    [InlineData("CheckBox", QuizFieldsType.Text, "text")]
    [InlineData(null, QuizFieldsType.Text, "text")]
    public void FieldKindsAreNamedByTheirExactTexts(string? inText, QuizFieldsType inKind, string inWritten)
    {
        Assert.Equal(inKind, QuizFieldHelper.GetQuizFieldType(inText));
        Assert.Equal(inWritten, QuizFieldHelper.GetQuizFieldType(inKind));
    }

    [Fact]
    public void EveryFieldKindIsFoundAgainByItsText()
    {
        QuizFieldsType[] withoutText = [QuizFieldsType.ExtraWord, QuizFieldsType.Tab_C1, QuizFieldsType.DesignSelector];
        foreach (var kind in Enum.GetValues<QuizFieldsType>().Except(withoutText))
            Assert.Equal(kind, QuizFieldHelper.GetQuizFieldType(QuizFieldHelper.GetQuizFieldType(kind)));
    }

    [Theory]
    [InlineData(RequirementTypes.None, 5, true, 0f)]
    [InlineData(RequirementTypes.CorrectQuestion, 50, false, 0.5f)]
    [InlineData(RequirementTypes.CorrectQuestion, 25, true, 1f)]
    [InlineData(RequirementTypes.CorrectQuestion, 0, true, 1f)]
    [InlineData(RequirementTypes.Time, 600, false, 0.1f)]
    [InlineData(RequirementTypes.TumboLevel, 2, false, 0f)]
    [InlineData((RequirementTypes)9, 1, false, 0f)]
    public void ARewardUnlocksWhenItsRequirementIsReached(RequirementTypes inType, int inAmount, bool inUnlocks, float inProgress)
    {
        var reward = new RewardModel { RequirementType = inType, requiredAmount = inAmount };
        var heard = 0;
        reward.OnUpdateReward += () => heard++;
        // The pupil takes an exam of 5 questions again.
        var counters = new AchievementsModel { totalQuestions = 20, mostQuestions = 25, totalTime = 60, tumboLevel = 1 };

        Assert.Equal(inUnlocks, reward.TryUnlock(counters));
        Assert.Equal((inUnlocks, inProgress), (reward.isUnlocked, reward.progress));
        Assert.Equal(inType == RequirementTypes.Time ? 1 : 0, heard);
        if (inUnlocks) Assert.False(reward.TryUnlock(counters));
    }

    /// <summary>The pet reaches level 2 with 60 stars. A pupil who takes an exam again has fewer, but keeps the level.</summary>
    [Theory]
    [InlineData(45, 1, false, 0.75f)]
    [InlineData(60, 1, true, 1f)]
    [InlineData(57, 2, true, 1f)]
    public void ATrophyForALevelCountsStars(int inStars, int inLevel, bool inUnlocks, float inProgress)
    {
        var reward = new RewardModel { RequirementType = RequirementTypes.TumboLevel, requiredAmount = 2 };
        Assert.Equal((inUnlocks, inProgress), (reward.TryUnlock(new() { stars = inStars, tumboLevel = inLevel }), reward.progress));
    }

    [Fact]
    public void ThePetLosesPointsOnceAMinute()
    {
        var pet = new TumboModel { happiness = 3, energy = 80, pointPerMinute = 5 };
        pet.DecreaseStatsByTime(20);
        pet.DecreaseStatsByTime(20);
        Assert.Equal(80, pet.energy);
        pet.DecreaseStatsByTime(20);
        Assert.Equal((0f, 75f), (pet.happiness, pet.energy));
        pet.DecreaseStatsByTime(150);
        Assert.Equal(70, pet.energy);
        pet.DecreaseStatsByTime(59);
        Assert.Equal(70, pet.energy);
    }

    [Fact]
    public void TheProgramsTemplatesCanBeUsed()
    {
        var table = TemplateTable.Read(Repository.PathOf("content/templates.json"));

        Assert.Equal(Enum.GetValues<TemplateName>().ToHashSet(), table.templates.Select(entry => entry.model.templateName).ToHashSet());
        Assert.Equal(table.templates.Count, table.templates.Select(entry => entry.model.id).Distinct().Count());
        var sorting = table.templates[0].model;
        Assert.Equal((3, 8), (sorting.fieldsBoundaries.x, sorting.fieldsBoundaries.y));
        Assert.False(sorting.GetType(7).isPermanent);
        Assert.Equal("Trier", table.categories[0].GetName(ContentLanguage.French));
        Assert.Contains("SortingPhrases", Assert.Throws<KeyNotFoundException>(() => sorting.GetName(ContentLanguage.None)).Message);
    }

    public static TheoryData<string, string> Addresses => new()
    {
        { ApiList.UserSubjects(12, false), "students/12/subjects" },
        { ApiList.Login(false), "auth/login" },
        { ApiList.UpdateLabel(0, false), "labels" },
        { ApiList.UpdateLabel(9, false), "labels/9" },
        { ApiList.GetTumbo(3, 50, 99.5f, false), "students/3/tumbo?happiness=50&energy99.5" },
        { ApiList.VocalsSearch("a b&c", false), "vocals/search?key=a%20b%26c" },
        { ApiList.LevelIcons(5, false, false, 0, null, 30), "/v2/icons/level/5" },
        { ApiList.LevelIcons(5, false, true, -1, "", 30), "/v2/icons/level/5?withPagination=true&itemsPerPage=30" },
        { ApiList.LevelIcons(5, false, true, 7, "ab", 30), "/v2/icons/level/5?withPagination=true&categoryId=7&key=ab&itemsPerPage=30" },
    };

    [Theory]
    [MemberData(nameof(Addresses))]
    public void AddressesHoldTheirArguments(string inAddress, string inExpected) => Assert.Equal(inExpected, inAddress);

    [Fact]
    public void AChangedBaseAddressIsUsedAtOnce()
    {
        using var host = new GameHost();
        var database = host.Service<AppParameters>().database;
        database._baseUrl = "http://127.0.0.1:1";
        Assert.Equal("http://127.0.0.1:1/v3/sever-failed", ApiList.ServerUnavailableReport());
        database._baseUrl = "http://127.0.0.1:2";
        Assert.Equal("http://127.0.0.1:2/v2/fields", new QuizFieldModel().GetUri(true));
    }
}
