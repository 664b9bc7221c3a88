using System.Numerics;
using Norvel.Ui;

namespace Norvel.Exercises;

// The tutorial: a hand shows how a new exercise kind is solved.
partial class TemplateBase
{
    bool isInTutorial;

    /// <summary>
    /// Returns the screen positions to which the hand moves, with its actions there. The hand repeats them from the start. Exercise kinds that return
    /// none have no tutorial.
    /// </summary>
    protected virtual List<HandPosition> ShowHow() => [];

    /// <summary>Returns a point near the lower edge of a piece, where the hand doesn't cover its text.</summary>
    protected static Vector2 LowerEdge(Component inPiece) => inPiece.Rect.ToWorld(inPiece.Rect.Center + new Vector2(0, inPiece.Rect.Min.Y * 0.6f));

    /// <summary>Starts the tutorial, if the exercise kind has one.</summary>
    public virtual void PlayTutorial()
    {
        if (IPlay.Current is not { } play || ShowHow() is not { Count: > 0 } path) return;
        isInTutorial = true;
        play.StartTutorial(Question);
        play.SetIndicatorParent(this);
        play.MoveAnimation(path);
    }

    /// <summary>Ends the tutorial and undoes what it did to the pieces.</summary>
    public virtual void StopTutorial()
    {
        isInTutorial = false;
        IPlay.Current?.ResetIndicator();
        ClearAnswer();
    }
}
