namespace Norvel.Data;

/// <summary>A pupil's result in one exercise. It is kept and sent as JSON, many at a time.</summary>
public sealed class ScoreModel : AppModel
{
    public int id;
    public int exerciseId;
    public int score;
    /// <summary>Seconds of all plays.</summary>
    public int time;
    public bool isDone;
    public int totalMistakes;
    public int stars;
    /// <summary>The result may still improve and pay rewards.</summary>
    public bool canUpdate = true;
    public int attemptTime;
    public int attemptMistakes;
    /// <summary>Whether the exercise was done when the exercise list opened.</summary>
    public bool initialStatus;
    /// <summary>When a closed result opens again.</summary>
    public string nextTimeResetAt = "";
    /// <summary>The number of the <see cref="Gain"/> that the finished exercise has paid: finished on two devices, it pays once.</summary>
    public string payment = "";
    /// <summary>When it was played last, in seconds by this device's clock: it may take days until somebody hears of it.</summary>
    public long endedAt;
    /// <summary>Which time the chapter is taken, as the back-end has said: another device may have begun it anew since.</summary>
    public int round;
    /// <summary>When that time began, by the back-end's clock; empty for the first.</summary>
    public string roundBegunAt = "";

    public override string ToJson() => "";
    public override Form ToForm() => throw new NotSupportedException("Scores travel as JSON within one form");
    public override int GetId() => throw new NotSupportedException("Scores are addressed by their pupil");
    public override string GetUri(bool includeBase) => throw new NotSupportedException("Scores are addressed by their pupil");
}
