using Norvel.App;
using Norvel.Ui;

namespace Norvel.Exercises;

/// <summary>What an exercise needs from the system that plays it.</summary>
public interface IPlay
{
    /// <summary>Seconds since the last frame; 0 while the question can't be answered, such as behind a message.</summary>
    float QuestionDelta { get; }
    /// <summary>Whether the pupil sees the situation of this question before the question itself.</summary>
    bool Precedes(QuestionModel inQuestion);
    /// <summary>Sets whether the Escape key leaves the exercise or only closes what is open in it.</summary>
    void LeadOut(bool inLeavesExercise);
    /// <summary>Shows a picture as large as the screen allows.</summary>
    void Zoom(Picture inPicture);

    /// <summary>The hand that shows how an exercise is done.</summary>
    HandIndicator Hand { get; }
    void StartTutorial(QuestionModel inExercise);
    /// <summary>Moves the hand into the component that the tutorial explains.</summary>
    void SetIndicatorParent(Component inParent);
    void MoveAnimation(List<HandPosition> inPositions);
    /// <summary>Draws the hand above other layers until <see cref="ResetIndicator"/>.</summary>
    void OverrideIndicatorOrder(int inOrder);
    void ResetIndicator();

    static IPlay? Current => Application.FindSystem<IPlay>();
}
