/*
 * Pairs one score with a text and a mood of the pet. Build wires up the button, BindData fills in
 * the text and the pose later, and a click only raises OnSelectEvaluation. The page that listens
 * then calls Select or Unselect, so no button needs to know the others.
 */
using Norvel.Figure;
using Norvel.Ui;

namespace Norvel.Play.OwnJudgement;

/// <summary>
/// The values are indexes into faces, so they must run from 0 without gaps. SubmitScore passes on
/// VeryGood minus the value: Good gives 1, Bad gives 3.
/// </summary>
public enum ManualEvaluationScore { Bad = 0, Pass = 1, Good = 2, VeryGood = 3 }

/// <summary>One of the faces with which the pupil judges the answer. The pet shows how close the answer came to the author's.</summary>
public sealed class EvaluationButton : Component
{
    /// <summary>
    /// Follows the order of the enum: Pass is 1 and so takes ManualALittle with the idle pet.
    /// </summary>
    static readonly (string textId, TumboState mood)[] faces =
        [("ManualNotYet", TumboState.WrongAnswer), ("ManualALittle", TumboState.Idle), ("ManualAlmost", TumboState.Happy), ("ManualYes", TumboState.RightAnswer)];

    PieceDress dress = null!;
    Text label = null!;
    TumboFigure tumbo = null!;

    public event Action<EvaluationButton>? OnSelectEvaluation;

    public ManualEvaluationScore ScoreValue { get; private set; }

    public static EvaluationButton Build(Builder inInside, ManualEvaluationScore inScore)
    {
        var button = inInside.Button(inScore.ToString(), Look.Paper, 38);
        var face = button.Object.Add(new EvaluationButton { ScoreValue = inScore });
        var content = button.Inside().Group("Content").Fill();
        face.tumbo = content.Inside().Tumbo("Tumbo").Size(226, 237).At(Anchor.Top, 0, -32);
        (face.tumbo.TakesTaps, face.tumbo.IsStill) = (false, true);
        face.label = content.Inside().Text("Label", "", 44, 800, Look.Ink).Edge(Anchor.Bottom, 72, 16, 16, 12);
        face.label.Overflow = TextOverflow.Shrink;
        face.dress = button.Get<Box>()!.AsPiece();
        face.dress.Content = content;
        face.dress.MarkOnCorner = true;
        face.dress.MarkSize = 56;
        face.dress.MarkReach = -10;
        button.OnClick += face.SelectEvaluation;
        return face;
    }

    public void BindData()
    {
        var (textId, mood) = faces[(int)ScoreValue];
        label.Value = PlayLanguage.Text(textId);
        tumbo.LookLikePet();
        tumbo.Play(mood);
    }

    /// <summary>
    /// The tutorial's hand is given this method too, so its choice takes the same path as a click.
    /// </summary>
    public void SelectEvaluation() => OnSelectEvaluation?.Invoke(this);
    public void Select() => dress.State = PieceState.Chosen;
    public void Unselect() => dress.State = PieceState.ToUse;
}
