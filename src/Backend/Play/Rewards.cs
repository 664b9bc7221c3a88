/*
 * Lists rewards with a pupil's progress, unlocks them and pays them. Of marks the rewards by the
 * pupil's rows in pupilRewards and by the counters, and Offered then drops those that are out of
 * reach this school year. Collect calls Unlock first, because it needs a row that it can mark as
 * collected; that mark keeps a reward from being paid twice.
 */
namespace Norvel.Backend.Play;

static class Rewards
{
    public static List<RewardCategory> Of(Call inCall, Achievements inCounters)
    {
        var earned = inCall.Db.Query<Earned>("SELECT rewardId, isCollected FROM pupilRewards WHERE pupilId = @id", new { inCounters.id })
            .ToDictionary(reward => reward.rewardId);
        var categories = Documents.All(inCall, Documents.Rewards, Json.Shared.RewardCategory);
        foreach (var category in categories)
        {
            foreach (var reward in category.rewards)
            {
                reward.isUnlocked = earned.ContainsKey(reward.id);
                reward.isCollected = reward.isUnlocked && earned[reward.id].isCollected;
                // An unlocked reward stays at 1 whatever the counters say now. Progress rounds
                // down, so 199 of 200 gives 0.99 and a locked reward doesn't look complete too
                // early.
                reward.progress = reward.isUnlocked ? 1 : Requirements.Progress(inCounters, reward.requirementType, reward.requiredAmount);
            }
            // The id decides between equal indexes, because List.Sort may otherwise put them in
            // any order.
            category.rewards.Sort((one, other) => (one.index, one.id).CompareTo((other.index, other.id)));
            // This also counts rewards that are not collected yet. It stays right in Offered,
            // which removes only locked ones.
            category.finishedAchievements = category.rewards.Count(reward => reward.isUnlocked);
        }
        return [.. categories.OrderBy(category => category.index)];
    }

    /// <summary>The pupil's rewards without those that can't be reached in the pupil's school year, which may have fewer chapters than others.</summary>
    public static List<RewardCategory> Offered(Call inCall)
    {
        var pupil = inCall.Pupil;
        // The course has some lessons in several languages, and the pupil gets them in one.
        var subjects = Subjects.OfLevel(inCall, pupil.levelId, pupil.id);
        // The joins yield one row per question, so chapters need DISTINCT and questions don't.
        // Only exercises that aren't done count, and one without a score has NULL for isDone. A
        // chapter that was finished and then restarted becomes NULL, which count skips: it adds
        // its questions but no chapter. Without subjects the list is empty, which SQLite accepts
        // as matching nothing.
        var (known, left) = (Counters.Read(inCall.Db, pupil.id), inCall.Db.First<Left>($"""
            SELECT count(DISTINCT iif(chapters.id IN (SELECT chapterId FROM finishedChapters WHERE pupilId = @id), NULL, chapters.id)) AS chapters,
                count(questions.id) AS questions
            FROM chapters JOIN playable ON chapterId = chapters.id JOIN questions ON questions.exerciseId = playable.id AND isComplete
            LEFT JOIN scores ON scores.exerciseId = playable.id AND pupilId = @id
            WHERE levelId = @levelId AND subjectId IN ({string.Join(',', subjects.Select(subject => subject.id))}) AND {Chapters.AreOpen} AND NOT ifnull(isDone, 0)
            """, new { pupil.id, pupil.levelId })!);
        // The copy leaves the present counters for Of below. Math.Max keeps what is already
        // reached if the sum is lower. With 100 stars and 50 left to collect, the best level is
        // LevelOf(150), which is 3.
        var most = known with
        {
            finishedChapters = known.finishedChapters + left.chapters,
            mostQuestions = Math.Max(known.mostQuestions, known.totalQuestions + left.questions),
            tumboLevel = Math.Max(known.tumboLevel, Pets.LevelOf(known.stars + subjects.Sum(subject => subject.totalStars - subject.collectedStars))),
        };
        var categories = Of(inCall, known);
        foreach (var category in categories)
        {
            // What is unlocked stays, even if its amount is now out of reach.
            category.rewards.RemoveAll(reward => !reward.isUnlocked && Requirements.IsBeyond(most, reward.requirementType, reward.requiredAmount));
            category.allAchievements = category.rewards.Count;
        }
        categories.RemoveAll(category => category.rewards.Count == 0);
        return categories;
    }

    /// <summary>
    /// OR IGNORE skips a row that would break a unique key, so a stored reward keeps its
    /// isCollected.
    /// </summary>
    public static void Unlock(Call inCall, int inPupil, int inReward) =>
        inCall.Db.Execute("INSERT OR IGNORE INTO pupilRewards (pupilId, rewardId) VALUES (@inPupil, @inReward)", new { inPupil, inReward });

    /// <summary>Unlocks the reward if necessary, and pays it once.</summary>
    public static void Collect(Call inCall, int inPupil, Reward inReward)
    {
        Unlock(inCall, inPupil, inReward.id);
        // Test and change are one statement, so of two calls for the same reward only one changes
        // a row and pays.
        var isFirst = inCall.Db.Execute("UPDATE pupilRewards SET isCollected = 1 WHERE pupilId = @inPupil AND rewardId = @id AND NOT isCollected",
            new { inPupil, inReward.id }) > 0;
        if (isFirst)
            Counters.Gain(inCall, inPupil, inReward.rewardType, inReward.rewardValue);
    }

    sealed class Left
    {
        public int chapters = 0, questions = 0;
    }

    sealed class Earned
    {
        public int rewardId = 0;
        public bool isCollected = false;
    }
}
