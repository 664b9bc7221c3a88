namespace Norvel.Rewards;

partial class UserProgressTracker
{
    /// <summary>The progress as it lies on the device.</summary>
    public sealed class AchievementsData
    {
        public List<Gain> gains = [];
        public int bestQuestionsCombo, bestExercisesCombo;
        public int longestSessionTime;
        /// <summary>Chapters are counted with their results. Earlier versions reported them here, and all gains as one sum.</summary>
        public int finishedChapters;
        public bool toUpdate;
        public int timeCounter, collectedCoins, collectedCandy, collectedDonuts;
        public string? report;

        /// <summary>What an earlier version has left becomes one gain, under the number that the back-end may know already.</summary>
        public AchievementsData Renewed()
        {
            var sum = new Gain { donuts = collectedDonuts, cakes = collectedCandy, coins = collectedCoins, addedTime = timeCounter };
            if (report is { Length: > 0 }) sum.number = report;
            return new() { gains = [sum], bestQuestionsCombo = bestQuestionsCombo, bestExercisesCombo = bestExercisesCombo, longestSessionTime = longestSessionTime, finishedChapters = finishedChapters };
        }

        public void SetBest(AchievementsModel inCounters)
        {
            bestQuestionsCombo = Math.Max(bestQuestionsCombo, inCounters.bestQuestionCombo);
            bestExercisesCombo = Math.Max(bestExercisesCombo, inCounters.bestExerciseCombo);
            longestSessionTime = Math.Max(longestSessionTime, inCounters.longestSessionTime);
        }

        public Form ToForm()
        {
            var form = new Form { { "addedTime", gains.Sum(static gain => gain.addedTime) }, { "longestSessionTime", longestSessionTime }, { "finishedChapters", finishedChapters } };
            foreach (var (key, value) in (ReadOnlySpan<(string, int)>)
                     [("cakes", gains.Sum(static gain => gain.cakes)), ("coins", gains.Sum(static gain => gain.coins)), ("donuts", gains.Sum(static gain => gain.donuts)), ("exercisesCombo", bestExercisesCombo), ("questionsCombo", bestQuestionsCombo)])
                if (value > 0) form.Add(key, value);
            form.AddList("gains", gains.Select(Json.Write));
            return form;
        }
    }
}
