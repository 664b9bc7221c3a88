using Norvel.App;

namespace Norvel.Play.Hud;

/// <summary>Counts down the time of a question, and updates the controls around it when another question is opened.</summary>
public sealed class InGameHUDSystem : AppSystem, IAssignable, ITick
{
    bool isRunning;
    float startValue, elapsedTime;

    public event Action? OnTimerEnded;
    /// <summary>Raised in every frame with the whole seconds that are left.</summary>
    public event Action<int>? OnTimeElapsed;

    public void Assign()
    {
        Need<InGameHUDPanel>().Assign();
        Need<GameplaySystem>().OnQuestionChange += UpdateHUD;
        // When a question can't be shown, the large button leads to the next one.
        IQuestionHost.Current.Stage.Broken += static _ => Need<InGameHUDPanel>().UpdateVisuals(true);
    }

    public void UpdateHUD(ExerciseModel inExercise, int inQuestionIndex)
    {
        Need<InGameHUDPanel>().UpdateVisuals(false);
        Need<InGameHUDPanel>().EnableInput();
    }

    public void OpenExerciseList() => IQuestionHost.Current.OpenExerciseList();

    public void StartTimer(float inStartValue) => (startValue, elapsedTime, isRunning) = (inStartValue, 0, true);
    public void StopTimer() => (startValue, elapsedTime, isRunning) = (0, 0, false);
    public void PauseTimer() => isRunning = false;
    public void ContinueTimer() => isRunning = startValue > 0;

    public void Tick()
    {
        if (!isRunning) return;
        elapsedTime += PlayClock.QuestionDelta;
        var left = startValue - elapsedTime;
        OnTimeElapsed?.Invoke((int)MathF.Round(left, MidpointRounding.ToEven));
        if (left > 0) return;
        StopTimer();
        OnTimerEnded?.Invoke();
    }

    public override void ReleaseReferences()
    {
        OnTimerEnded = null;
        OnTimeElapsed = null;
    }
}
