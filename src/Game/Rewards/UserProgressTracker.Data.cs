namespace Norvel.Rewards;

partial class UserProgressTracker
{
    /// <summary>The progress as it lies on the device.</summary>
    public struct AchievementsData
    {
        /// <summary>There is something that the back-end may not know.</summary>
        public bool toUpdate;
        /// <summary>Seconds that the back-end may not have yet.</summary>
        public int timeCounter;
        public int collectedCoins, collectedCandy, collectedDonuts;
        public int bestQuestionsCombo, bestExercisesCombo;
        public int longestSessionTime, finishedChapters;
        /// <summary>The number under which the gains are reported.</summary>
        public string? report;

        public readonly Form ToForm()
        {
            var form = new Form { { "addedTime", timeCounter }, { "longestSessionTime", longestSessionTime }, { "finishedChapters", finishedChapters } };
            foreach (var (key, value) in (ReadOnlySpan<(string, int)>)
                     [("cakes", collectedCandy), ("coins", collectedCoins), ("donuts", collectedDonuts), ("exercisesCombo", bestExercisesCombo), ("questionsCombo", bestQuestionsCombo)])
                if (value > 0) form.Add(key, value);
            return form;
        }
    }
}
