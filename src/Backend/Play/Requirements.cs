namespace Norvel.Backend.Play;

/// <summary>Compares what an avatar or a reward requires with the pupil's counters.</summary>
static class Requirements
{
    /// <summary>The part of the requirement that is reached, from 0 to 1.</summary>
    public static double Progress(Achievements inPupil, int inType, int inAmount) => inType == 0 || inAmount <= 0 ? 1
        : Math.Min(1, Math.Round((double)Reached(inPupil, inType) / inAmount, 2, MidpointRounding.ToZero));

    /// <summary>
    /// True when the pupil can't reach the required amount in this school year. The number of chapters, questions and stars is limited, and the
    /// stars decide the pet's level. Playing time and right answers in a row can still grow.
    /// </summary>
    /// <param name="inMost">The pupil's counters once all chapters of the school year are done.</param>
    public static bool IsBeyond(Achievements inMost, int inType, int inAmount) => inType is 3 or 5 or 6 && Reached(inMost, inType) < inAmount;

    static int Reached(Achievements inPupil, int inType) => inType switch
    {
        1 => inPupil.totalTime,
        2 => inPupil.longestSessionTime,
        3 => inPupil.mostQuestions,
        4 => inPupil.bestQuestionCombo,
        5 => inPupil.tumboLevel,
        6 => inPupil.finishedChapters,
        _ => 0,
    };
}
