using System.Globalization;
using Norvel.Data;

namespace Norvel.Tests;

public class FormTests
{
    static string Text(Form inForm) => string.Join('|', inForm.Select(pair => $"{pair.Key}={pair.Value}"));

    /// <summary>Order, key names and value texts are what the back-end reads, so each form is spelt out.</summary>
    public static TheoryData<Form, string> Forms => new()
    {
        { new LevelModel(2, "Five") { id = 5 }.ToForm(), "id=5|index=2|levelName=Five" },
        { new ChapterModel(10, 5, 1, "At home") { id = 301 }.ToForm(), "id=301|name=At home|index=1|subjectId=10|levelId=5|iconId=-1" },
        { new ExerciseModel(301, "Words", 0).ToForm(), "id=0|chapterId=301|title=Words|index=0|scoreId=0|enabled=True" },
        { new QuestionModel(301, 601, 1, 30, 10) { id = 7, time = -5, tags = { new() { id = 12 }, new() { id = 40 } } }.ToForm(),
            "id=7|index=1|templateId=30|exerciseId=601|languageId=10|situationId=-1|mainQuestion=|subQuestion=|hint=|time=-5|points=0|chapterId=301|additionalData=|useMathExpressions=False|mainQuestionVocalId=0|subQuestionVocalId=0|successVocalId=0|isAutoPlay=False|successMessage=|fontFamily=|successIconId=0|difficultyLevel=medium|tags=12,40" },
        { new QuizFieldModel(7, 30, 2) { type = "checkBox", xPos = -60.25f, yPos = 0.00002f, toggleA = true }.ToForm(),
            "id=0|questionId=7|templateId=30|parentId=-1|isParent=False|isChild=False|textA=|textB=|iconA=-1|iconB=-1|toggleA=True|toggleB=False|index=2|type=checkBox|xPos=-60.25|yPos=0.00002|groupId=|textAVocal=0|textBVocal=0|fontFamily=|audioData=|additionalData=" },
        { new IconModel(3, "hat", "icons_pet_items", 4) { id = 9 }.ToForm(), "id=9|index=3|name=hat|iconReference=icons_pet_items|iconCategory=4" },
        { new UserModel { fullName = "Pupil", levelId = 5, Gender = Gender.Female, birthDate = "2016-03-09", avatarId = 2 }.ToStudentForm(),
            "fullName=Pupil|levelId=5|gender=2|school=|birthDate=2016-03-09|avatarId=2" },
        { new TumboModel { level = 1, happiness = 99.9f, energy = 40.5f, coins = 3 }.ToUpdateForm(), "level=1|happiness=99|energy=40|cakes=0|coins=3|donuts=0|spending=|spentDonuts=0|spentCakes=0" },
        { new NotificationModel { title = "Gift", type = RewardTypes.Coins, amount = 5 }.ToForm(),
            "title=Gift|description=|actionParam=0|actionLabel=|isAuto=False|isSeen=False|redirectTo=|type=Coins|amount=5" },
    };

    [Theory]
    [MemberData(nameof(Forms))]
    public void FormsHoldTheServersKeysInOrder(Form inForm, string inExpected) => Assert.Equal(inExpected, Text(inForm));

    [Fact]
    public void NumbersAndDatesDontFollowTheDevice()
    {
        var device = CultureInfo.CurrentCulture;
        try
        {
            CultureInfo.CurrentCulture = new CultureInfo("ar-SA");
            var form = new Form { { "x", -2.5f }, { "n", -7 } };
            form.AddList("scores", [1.5f, 2f]);
            Assert.Equal("x=-2.5|n=-7|scores[0]=1.5|scores[1]=2", Text(form));

            var log = new LogsModel { loggedAt = new DateTime(2026, 3, 5, 14, 7, 9) };
            Assert.Contains("\"loggedAt\":\"03/05/2026 14:07:09\"", log.ToJson());
            Assert.Equal(log.loggedAt, Json.Read<LogsModelSerialized>(log.ToJson()).ToLogsModel().loggedAt);
        }
        finally { CultureInfo.CurrentCulture = device; }
    }
}
