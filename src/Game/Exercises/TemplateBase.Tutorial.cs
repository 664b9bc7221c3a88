using System.Numerics;
using Norvel.Ui;

namespace Norvel.Exercises;

// The hand that shows a new kind of exercise.
partial class TemplateBase
{
    bool isInTutorial;

    /// <summary>
    /// Where the hand goes on the screen, and what it does there, from the first place to the last and then from the start
    /// again. A kind that names no place is never shown.
    /// </summary>
    protected virtual List<HandPosition> ShowHow() => [];

    /// <summary>Where the finger touches a thing without covering what is read on it.</summary>
    protected static Vector2 LowerEdge(Component inPiece) => inPiece.Rect.ToWorld(inPiece.Rect.Center + new Vector2(0, inPiece.Rect.Min.Y * 0.6f));

    /// <summary>Shows how it is done to a pupil who meets this kind for the first time.</summary>
    public virtual void PlayTutorial()
    {
        if (IPlay.Current is not { } play || ShowHow() is not { Count: > 0 } path) return;
        isInTutorial = true;
        play.StartTutorial(Question);
        play.SetIndicatorParent(this);
        play.MoveAnimation(path);
    }

    /// <summary>Undoes what the tutorial did to the pieces.</summary>
    public virtual void StopTutorial()
    {
        isInTutorial = false;
        IPlay.Current?.ResetIndicator();
        ClearAnswer();
    }
}
