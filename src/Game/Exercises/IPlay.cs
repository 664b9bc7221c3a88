using Norvel.App;
using Norvel.Ui;

namespace Norvel.Exercises;

/// <summary>What an exercise asks of the play around it.</summary>
public interface IPlay
{
    /// <summary>Seconds since the last frame in which the question could be answered.</summary>
    float QuestionDelta { get; }
    /// <summary>Whether the situation of a question that is about to be seen comes before it.</summary>
    bool Precedes(QuestionModel inQuestion);
    /// <summary>The Escape key leaves the exercise, or only what is open in it.</summary>
    void LeadOut(bool inLeavesExercise);
    /// <summary>Shows a picture as large as the screen allows.</summary>
    void Zoom(Picture inPicture);

    /// <summary>The hand that shows how an exercise is done.</summary>
    HandIndicator Hand { get; }
    void StartTutorial(QuestionModel inExercise);
    /// <summary>Lends the hand to whoever shows something with it.</summary>
    void SetIndicatorParent(Component inParent);
    void MoveAnimation(List<HandPosition> inPositions);
    /// <summary>Lifts the hand above other layers until it is given back.</summary>
    void OverrideIndicatorOrder(int inOrder);
    void ResetIndicator();

    static IPlay? Current => Application.FindSystem<IPlay>();
}
