namespace Norvel.Editor.Fields;

/// <summary>
/// Runs the changes of a whole question one after the other. The creation of its new fields is one of them, another exercise kind a second one.
/// </summary>
/// <param name="inNumber">A different number for each lock. A change of several questions takes their locks in this order.</param>
sealed class QuestionLock(int inNumber)
{
    readonly int number = inNumber;
    readonly Queue<Action<Action>> waiting = [];
    bool isChanging;

    /// <summary>Runs a change of the whole question as soon as possible.</summary>
    /// <param name="inChange">Gets the action that ends the change. It has to be called when the back-end has answered.</param>
    public void Change(Action<Action> inChange)
    {
        waiting.Enqueue(inChange);
        ChangeNext();
    }

    /// <summary>Runs one change of several questions, as soon as possible for all of them.</summary>
    public static void Change(IEnumerable<QuestionLock> inQuestions, Action<Action> inChange)
    {
        // All changes take the locks in the same order. Otherwise two changes could each hold a lock that the other one waits for.
        foreach (var question in inQuestions.OrderBy(static question => question.number))
        {
            var next = inChange;
            inChange = endOthers => question.Change(end => next(endOthers + end));
        }
        inChange(static () => { });
    }

    void ChangeNext()
    {
        if (isChanging || !waiting.TryDequeue(out var change)) return;
        isChanging = true;
        change(() =>
        {
            isChanging = false;
            ChangeNext();
        });
    }
}
