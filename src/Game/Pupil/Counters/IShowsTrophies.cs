namespace Norvel.Pupil.Counters;

/// <summary>The panel that shows the trophies that the pupil has won in an exercise.</summary>
public interface IShowsTrophies
{
    /// <summary>Adds trophies to the row. The last one in the list comes first.</summary>
    void AssignRewards(IReadOnlyList<RewardModel> inRewards);
    /// <param name="inCallback">Called when the pupil leaves, or at once if there is nothing to show.</param>
    void ShowRewards(Action inCallback);
}
