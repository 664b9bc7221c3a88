/*
 * Keeps at most one face chosen, and counts as finished through that choice, not by being opened.
 * Each button raises OnSelectEvaluation, and SelectEvaluation moves the highlight.
 * ManualAnswerPanel reads Chosen when it marks the tabs and when it submits the judgement.
 */
using Norvel.Ui;

namespace Norvel.Play.OwnJudgement;

/// <summary>Lets the pupil judge the answer by choosing one of four faces.</summary>
public sealed class EvaluateAnswerManualPanel : ManualPanelBase
{
    /// <summary>
    /// Four faces and three gaps fill the inner width: (1488 - 72) / 4 = 354 for each face.
    /// </summary>
    const float Gap = 24, Width = (ManualAnswerPanel.Inner - 3 * Gap) / 4, Height = 366;

    Text question = null!;

    public EvaluationButton[] reviewButtons = [];

    public override ManualView PanelTarget => ManualView.EvaluateAnswer;
    public EvaluationButton? Chosen { get; private set; }

    public static EvaluateAnswerManualPanel Build(Builder inInside)
    {
        var page = inInside.Group("Opinion").Object.Add<EvaluateAnswerManualPanel>();
        page.question = page.Inside().Text("Question", "", 52, 800, Look.Ink).Edge(Anchor.Top, 84);
        page.question.Overflow = TextOverflow.Shrink;
        page.reviewButtons = [.. Enum.GetValues<ManualEvaluationScore>().Select(score => EvaluationButton.Build(page.Inside(), score).Size(Width, Height))];
        foreach (var button in page.reviewButtons) button.OnSelectEvaluation += page.SelectEvaluation;
        return page;
    }

    public void BindData()
    {
        question.Value = PlayLanguage.Text("ManualQuestion");
        foreach (var (place, button) in reviewButtons.Index())
        {
            button.At(Reading.Chapter, Anchor.LowerLeft, place * (Width + Gap), 4);
            button.BindData();
        }
        ClearChoice();
    }

    public void SelectEvaluation(EvaluationButton inButton)
    {
        // Unselecting comes first, so that a face chosen twice in a row stays lit.
        Chosen?.Unselect();
        Chosen = inButton;
        inButton.Select();
        // Chosen must be set by now, because this setter makes the parent refresh its tabs, which
        // depend on it.
        IsVisited = true;
    }

    /// <summary>
    /// Leaves IsVisited as it is; ManualAnswerPanel resets that itself after calling this.
    /// </summary>
    public void ClearChoice()
    {
        Chosen?.Unselect();
        Chosen = null;
    }

    /// <summary>Returns this page's steps of the tutorial: the hand chooses the first face, then the last.</summary>
    public IEnumerable<HandPosition> GetTutorialPositions() =>
        new[] { reviewButtons[0], reviewButtons[^1] }.Select(static button => new HandPosition(ManualAnswerPanel.LowerEdge(button), button.SelectEvaluation));
}
