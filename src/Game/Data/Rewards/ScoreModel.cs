namespace Norvel.Data;

/// <summary>A pupil's result in one exercise. Results are stored and sent as JSON, several at a time.</summary>
public sealed class ScoreModel : AppModel
{
    public int id;
    public int exerciseId;
    public int score;
    /// <summary>The seconds of all attempts together.</summary>
    public int time;
    public bool isDone;
    public int totalMistakes;
    public int stars;
    /// <summary>Whether the result can still improve and earn rewards.</summary>
    public bool canUpdate = true;
    public int attemptTime;
    public int attemptMistakes;
    /// <summary>Whether the exercise was done when the exercise list was built.</summary>
    public bool initialStatus;
    /// <summary>When <see cref="canUpdate"/> becomes true again. Empty while it is true, and until the back-end has sent the time.</summary>
    public string nextTimeResetAt = "";
    /// <summary>The number of the <see cref="Gain"/> for this result. If several devices finish the exercise, only one gain is paid.</summary>
    public string payment = "";
    /// <summary>When the exercise was last played, in seconds of this device's clock. The back-end may get the result days later.</summary>
    public long endedAt;
    /// <summary>The number of the exam's round, as the back-end last sent it. Another device may have started a new one since.</summary>
    public int round;
    /// <summary>When this round of the exam began, by the back-end's clock; empty for the first one.</summary>
    public string roundBegunAt = "";

    public override string ToJson() => "";
    public override Form ToForm() => throw new NotSupportedException("Scores travel as JSON within one form");
    public override int GetId() => throw new NotSupportedException("Scores are addressed by their pupil");
    public override string GetUri(bool includeBase) => throw new NotSupportedException("Scores are addressed by their pupil");
}
