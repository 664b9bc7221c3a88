/*
 * Collects a pupil's gains and records on the device and turns them into the form for the
 * back-end. Gains are summed up only when the form is made, while records are kept as maximums.
 */
namespace Norvel.Pupil.Counters;

partial class UserProgressTracker
{
    /// <summary>The part of a pupil's progress that is stored on this device until the back-end has it.</summary>
    public sealed class AchievementsData
    {
        public List<Gain> gains = [];
        public int bestQuestionsCombo, bestExercisesCombo;
        public int longestSessionTime;

        /// <summary>
        /// Takes the higher value of each record, so repeated calls or older counters can't lower
        /// one.
        /// </summary>
        public void SetBest(AchievementsModel inCounters)
        {
            bestQuestionsCombo = Math.Max(bestQuestionsCombo, inCounters.bestQuestionCombo);
            bestExercisesCombo = Math.Max(bestExercisesCombo, inCounters.bestExerciseCombo);
            longestSessionTime = Math.Max(longestSessionTime, inCounters.longestSessionTime);
        }

        public Form ToForm()
        {
            var form = new Form { { "addedTime", gains.Sum(static gain => gain.addedTime) }, { "longestSessionTime", longestSessionTime }, { "finishedChapters", 0 } };
            // Zero totals and combos are left out, whereas the three entries above are present
            // even at 0.
            foreach (var (key, value) in (ReadOnlySpan<(string, int)>)
                     [("cakes", gains.Sum(static gain => gain.cakes)), ("coins", gains.Sum(static gain => gain.coins)), ("donuts", gains.Sum(static gain => gain.donuts)),
                         ("exercisesCombo", bestExercisesCombo), ("questionsCombo", bestQuestionsCombo)])
                if (value > 0) form.Add(key, value);
            // The single gains go along with their totals, each written as JSON.
            form.AddList("gains", gains.Select(Json.Write));
            return form;
        }
    }
}
