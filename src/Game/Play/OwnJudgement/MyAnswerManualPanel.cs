/*
 * Fills and places the pupil's portrait and the answer bubble in BindData, so that OpenPanel only
 * has to show the page and mark it as visited.
 */
using Norvel.App;
using Norvel.Exercises;
using Norvel.Pupil;
using Norvel.Ui;
using SkiaSharp;

namespace Norvel.Play.OwnJudgement;

/// <summary>Shows the answer that the pupil has written.</summary>
public sealed class MyAnswerManualPanel : ManualPanelBase
{
    const string Nobody = "hatching-chick";

    Speaker pupil = null!;
    AnswerBubble bubble = null!;

    public override ManualView PanelTarget => ManualView.UserAnswer;

    public static MyAnswerManualPanel Build(Builder inInside)
    {
        var page = inInside.Group("MyAnswer").Object.Add<MyAnswerManualPanel>();
        page.pupil = Speaker.Build(page.Inside(), "Pupil", new SKColor(0xFFFFE7C2));
        page.bubble = AnswerBubble.Build(page.Inside());
        return page;
    }

    public void BindData(string inUserAnswer)
    {
        // When an author tries the question, there is no pupil whose portrait could be shown.
        pupil.Show((PermanentController.GetModels() as PlayerModels)?.currentStudent?.Portrait() ?? Host.Pictures.Get(Nobody));
        pupil.Resize(new(265, 300));
        pupil.At(Reading.Chapter, Anchor.UpperLeft, 0, -50);
        // The text is not treated as maths here. The bubble starts at 50, is at least 340 high and
        // may grow up to 0 for a long answer.
        bubble.Show(inUserAnswer, false, 326, 50, 0, 340);
    }

    public override void OpenPanel()
    {
        base.OpenPanel();
        // Opening is enough to finish this page; the setter also refreshes the tabs and the submit
        // button.
        IsVisited = true;
    }
}
