using System.Numerics;
using Norvel.App;
using Norvel.Figure;
using Norvel.Presentation;
using Norvel.Ui;

namespace Norvel.Exercises;

/// <summary>The card that shows a question: its header, the exercise and, for a question that can't be shown, a friendly message.</summary>
public sealed class QuestionCard : SceneBehaviour
{
    bool isOnTutorial;

    public RectTransform templateHolder = null!;
    public QuestionHeader questionHeader = null!;
    /// <summary>Covers the exercise while pupils can't change it, such as during a tutorial.</summary>
    public ExerciseLock exerciseLock = null!;
    public SceneObject brokenMessage = null!;
    public TumboFigure brokenTumbo = null!;
    public Text brokenText = null!;

    public static QuestionCard Build(Builder inInside)
    {
        var box = inInside.Card("Card", 40, inFloats: true);
        var card = box.Object.Add<QuestionCard>();
        box.Object.Add<TabGroup>();
        var inside = box.Inside();
        card.templateHolder = inside.Group("Template").Fill().Rect;
        card.questionHeader = QuestionHeader.Build(inside);
        var message = inside.Group("Broken").Fill().Hidden();
        card.brokenMessage = message.Object;
        card.brokenTumbo = message.Inside().Tumbo("Tumbo").Size(330, 346).At(Anchor.Top, 0, -84);
        card.brokenText = message.Inside().Text("Text", "", 44, 700, Look.Ink).Size(1200, 140).At(Anchor.Bottom, 0, 80);
        card.exerciseLock = inside.Add<ExerciseLock>("Lock").Fill().Hidden();
        return card;
    }

    public void BindData(QuestionModel inQuestion)
    {
        brokenMessage.Active = false;
        questionHeader.Object.Active = true;
        questionHeader.Initialize(inQuestion);
        templateHolder.SetTop(questionHeader.Growth);
        Unlock();
    }

    /// <summary>
    /// Leaves space beside the question, where some exercise kinds show a clock, a picture or tools. Call this before the pieces are placed, because
    /// a question with less width becomes higher.
    /// </summary>
    /// <param name="inEndRoom">The width that the texts leave free at the end of their lines.</param>
    /// <param name="inNote">A remark in brackets after the question, such as that the correction of an exam is shown.</param>
    public void LeaveRoom(float inEndRoom, string inNote = "")
    {
        questionHeader.LeaveRoom(inEndRoom, inNote);
        templateHolder.SetTop(questionHeader.Growth);
    }

    public void AttachTemplate(TemplateBase inTemplate)
    {
        inTemplate.Object.SetParent(templateHolder.Object);
        inTemplate.Rect.Scale = Vector2.One;
        inTemplate.Rect.StretchToParent();
        Unlock();
    }

    /// <summary>Shows a message in place of a question that can't be shown.</summary>
    public void ShowBroken()
    {
        questionHeader.Object.Active = false;
        brokenMessage.Active = true;
        brokenText.Value = PlayLanguage.Text("PlayQuestionBroken");
        brokenTumbo.LookLikePet();
        brokenTumbo.Play(TumboState.WrongAnswer);
    }

    public void Lock() => exerciseLock.Object.Active = true;

    public void Unlock()
    {
        if (!isOnTutorial) exerciseLock.Object.Active = false;
    }

    /// <summary>Blocks all input to the card while the hand shows how the exercise is solved.</summary>
    public void LockForTutorial(bool inIsOn) => isOnTutorial = exerciseLock.IsTight = exerciseLock.Object.Active = inIsOn;

    /// <summary>Shows or hides the header. A story has a title of its own instead.</summary>
    public void EnableMainQuestion(bool inState)
    {
        questionHeader.Object.Active = inState;
        templateHolder.SetTop(inState ? questionHeader.Growth : 0);
    }

    public override void ReleaseReferences() { }
}
