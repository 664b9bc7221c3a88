using Norvel.Exercises;
using Norvel.Exercises.Pieces;

namespace Norvel.Tests;

public class PhrasesTests
{
    static SelectablePhraseBlock[] Options(TemplateBase inTemplate) => [.. inTemplate.Object.GetAll<SelectablePhraseBlock>()];

    [Theory]
    // With a single right answer, a tap moves the choice, which can't be removed.
    [InlineData("x|ok", "1", "1", true, true)]
    [InlineData("x|ok", "1 1", "1", true, true)]
    [InlineData("x|ok", "1 0", "0", true, false)]
    // With several right answers, each tap selects or deselects one option.
    [InlineData("ok|x|ok", "0", "0", true, false)]
    [InlineData("ok|x|ok", "0 1 2 1", "0 2", true, true)]
    [InlineData("ok|x|ok", "0 0", "", false, false)]
    public void TapsChooseAnswers(string inOptions, string inTaps, string inChosen, bool inIsFinished, bool inIsRight)
    {
        using var app = new ExerciseApp();
        var template = app.Open(ExerciseApp.Question(1, 10, [.. inOptions.Split('|').Select((o, i) => $"textCheckBox|Option {i}|{(o == "ok" ? "right" : "")}")]))!;
        var options = Options(template);
        foreach (var tap in inTaps.Split(' '))
        {
            app.Tap(options[int.Parse(tap)]);
            app.Pass(Ui.Pressing.DoubleClick);
        }
        Assert.Equal(inChosen, string.Join(' ', options.Index().Where(static o => o.Item.IsSelected).Select(static o => o.Index)));
        Assert.Equal((inIsFinished, inIsRight), (template.IsFinished(), template.GetResult()));
        template.RestartTemplate();
        Assert.False(template.IsFinished());
        Assert.Empty(app.Problems);
    }

    [Theory]
    [InlineData(3, "", 110, 50)]
    [InlineData(5, "", 110, 50)]
    [InlineData(6, "", 100, 42)]
    [InlineData(3, "{\"height\":50,\"fontSize\":80}", 100, 70)]
    [InlineData(3, "{\"height\":1000000,\"fontSize\":0}", 300, 26)]
    [InlineData(3, "{}", 110, 50)]
    [InlineData(3, "{\"height\":\"tall\"}", 110, 50)]
    [InlineData(3, "not a record", 110, 50)]
    public void AuthorsSetHeightAndFont(int inCount, string inStored, float inHeight, int inFont)
    {
        using var app = new ExerciseApp();
        var question = ExerciseApp.Question(1, 10, [.. Enumerable.Range(0, inCount).Select(static i => $"textCheckBox|Option {i}|right")]);
        question.additionalData = inStored;
        var option = Options(app.Open(question)!)[0];
        Assert.Equal((inHeight, inFont), (option.Rect.Height, option.mlText.GetFontSize()));
    }

    [Fact]
    public void OnlyTheOptionsOfTheQuestionAreThereAndATapActsOnce()
    {
        using var app = new ExerciseApp();
        app.Open(ExerciseApp.Question(1, 10, "textCheckBox|A|right", "textCheckBox|B|right", "textCheckBox|C", "textCheckBox|D"));
        var template = app.Open(ExerciseApp.Question(1, 10, "textCheckBox|E|right", "textCheckBox| |right", "textCheckBox|F"))!;
        var options = Options(template);
        Assert.Equal(["E", "F"], options.Select(static o => o.GetCurrentText()));
        // The second field is empty and has no option. Although it is marked as right, no second answer is expected.
        app.Tap(options[1]);
        var heard = 0;
        options[0].OnSelectPhrase += _ => heard++;
        app.Tap(options[0]);
        Assert.Equal((true, true, 1), (options[0].IsSelected, template.GetResult(), heard));
    }
}
