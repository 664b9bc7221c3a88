/*
 * Names the first available subject of the selected level that pays the given reward; without a
 * level or a match, a general text about playing is returned.
 */
using System.Globalization;
using Norvel.App;
using Norvel.Ui;

namespace Norvel.Pet.Home;

/// <summary>Tells pupils where they can earn more of a reward.</summary>
static class Earning
{
    public static string Where(RewardTypes inReward)
    {
        var subject = Application.GetPlayerModel()?.selectedLevel?.subjects.Find(subject => subject.rewardType == (int)inReward && !subject.isComingSoon);
        return subject == null ? UiTexts.Get("PetEarnByPlaying") : string.Format(CultureInfo.InvariantCulture, UiTexts.Get("PetEarnIn"), subject.title);
    }
}
