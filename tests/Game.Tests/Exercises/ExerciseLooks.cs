using Norvel.Data;
using Norvel.Engine;
using Norvel.Exercises.Pieces;

namespace Norvel.Tests;

/// <summary>Every state of the exercises, as pictures to lay beside the design.</summary>
public class ExerciseLooks
{
    static QuestionModel FromCourse(int inTemplate, int inLanguage, int inPlace = 0) =>
        ExerciseApp.Fixed(ExerciseApp.Course.Where(q => q.templateId == inTemplate && q.languageId == inLanguage).ElementAt(inPlace));

    [Theory]
    [InlineData(14, 1920, 1080)]
    [InlineData(1, 1920, 1080)]
    [InlineData(10, 1024, 768)]
    public void Phrases(int inLanguage, int inWidth, int inHeight)
    {
        using var app = new ExerciseApp(inWidth, inHeight);
        var name = $"phrases-{inLanguage}-";
        var template = app.Open(FromCourse(1, inLanguage))!;
        var options = template.Object.GetAll<SelectablePhraseBlock>().ToArray();
        app.Tap(options[1]);
        app.Pass(0.5f);
        app.Picture(name + "chosen");
        template.HighlightAnswers(true);
        app.Picture(name + "judged");
        template.ShowCorrectAnswer();
        app.Picture(name + "correction");
        Assert.Empty(app.Problems);
    }

    [Theory]
    [InlineData(1, 0, 1920, 1080)]
    [InlineData(14, 3, 1920, 1080)]
    [InlineData(10, 1, 1024, 768)]
    public void Words(int inLanguage, int inPlace, int inWidth, int inHeight)
    {
        using var app = new ExerciseApp(inWidth, inHeight);
        var name = $"words-{inLanguage}-";
        var question = FromCourse(31, inLanguage, inPlace);
        app.ShowPictures(question);
        var template = app.Open(question)!;
        app.Picture(name + "to-use");
        var words = template.Object.GetAll<DraggableParagraphBlock>().OrderBy(w => w.ParentID).Where(w => w.ParentID >= 0).ToArray();
        var gaps = template.Object.GetAll<SlotParagraphBlock>().ToArray();
        app.Drag(words[0], ExerciseApp.Middle(gaps[0]));
        app.Hold(words[^1], ExerciseApp.Middle(gaps[^1]) + new System.Numerics.Vector2(20, -20));
        app.Picture(name + "held");
        app.Drop();
        var decoy = template.Object.GetAll<DraggableParagraphBlock>().FirstOrDefault(w => w.ParentID < 0);
        if (decoy != null && gaps.Length > 2) app.Drag(decoy, ExerciseApp.Middle(gaps[2]));
        app.Picture(name + "placed");
        template.HighlightAnswers(true);
        app.Picture(name + "judged");
        template.ShowCorrectAnswer();
        app.Pass(1);
        app.Picture(name + "correction");
        Assert.Empty(app.Problems);
    }
}
