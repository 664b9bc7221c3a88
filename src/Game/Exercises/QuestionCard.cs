using System.Numerics;
using Norvel.App;
using Norvel.Figure;
using Norvel.Presentation;
using Norvel.Ui;

namespace Norvel.Exercises;

/// <summary>The card that a question is seen on: its header, what plays it, and a kind word in place of one that can't be shown.</summary>
public sealed class QuestionCard : SceneBehaviour
{
    bool isOnTutorial;

    public RectTransform templateHolder = null!;
    public QuestionHeader questionHeader = null!;
    /// <summary>Lies over the exercise while a tutorial runs or its answer is shown.</summary>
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

    /// <summary>For kinds with tools beside the question, before they place their pieces: a question that has less room is higher.</summary>
    /// <param name="inEndRoom">What the texts leave free for them.</param>
    /// <param name="inNote">What the question is just now, in brackets behind it.</param>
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

    /// <summary>In place of a question that can't be shown.</summary>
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

    /// <summary>While the hand shows how it is done, nobody else touches the pieces.</summary>
    public void LockForTutorial(bool inIsOn) => isOnTutorial = exerciseLock.IsTight = exerciseLock.Object.Active = inIsOn;

    /// <summary>A story has a title of its own in the place of the question.</summary>
    public void EnableMainQuestion(bool inState)
    {
        questionHeader.Object.Active = inState;
        templateHolder.SetTop(inState ? questionHeader.Growth : 0);
    }

    public override void ReleaseReferences() { }
}
