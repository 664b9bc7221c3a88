namespace Norvel.Editor.Fields;

/// <summary>
/// Runs the changes of a whole question, such as another exercise kind, one after the other. Each change waits until
/// the question's new fields exist. Fields that are added during a change are created after it.
/// </summary>
/// <param name="inNumber">A different number for each lock. A change of several questions takes their locks in this order.</param>
sealed class QuestionLock(int inNumber)
{
    readonly int number = inNumber;
    readonly Queue<Action<Action>> waiting = [];
    bool hasNewFields;

    /// <summary>True while a change of the whole question runs. New fields must then wait until it ends.</summary>
    public bool IsChanging { get; private set; }

    public void BeginFields() => hasNewFields = true;

    public void EndFields()
    {
        hasNewFields = false;
        ChangeNext();
    }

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
        if (IsChanging || hasNewFields || !waiting.TryDequeue(out var change)) return;
        IsChanging = true;
        change(() =>
        {
            IsChanging = false;
            ChangeNext();
        });
    }
}
