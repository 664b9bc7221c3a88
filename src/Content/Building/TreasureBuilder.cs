/*
 * Moves the treasures of the source into the course and completes them on the way. Add does this
 * in a fixed order: pictures become ids, dates are checked, the yearly contest is repeated, and
 * duplicate ids are looked for at the end. Number empties the name of a picture once it has the
 * id, so each object may pass through it only once, and whoever still needs the name must read it
 * before. Faults are collected in inFaults and don't stop the work.
 */
using System.Globalization;
using Norvel.Content.Pictures;
using Norvel.Content.Sources;
using Norvel.Engine;
using Norvel.Messages;

namespace Norvel.Content.Building;

/// <summary>
/// Adds avatars, trophies, clothes for the pet, competitions and notifications to the course. Fills in the ids of their pictures and checks
/// their values.
/// </summary>
sealed class TreasureBuilder(IconBook inIcons, Faults inFaults, string inFile)
{
    const int Head = 2, Eyes = 3, MoreYears = 20;

    public void Add(Course inCourse, TreasureSource inSource)
    {
        foreach (var avatar in inSource.avatars)
        {
            if (inIcons.Get(IconBook.Avatars, avatar.picture, inFile) is { } icon)
                (icon.requirementType, icon.requiredAmount) = (avatar.requirementType, avatar.requiredAmount);
        }

        inCourse.rewardCategories = inSource.rewardCategories;
        foreach (var category in inSource.rewardCategories)
            AddRewards(category);
        inCourse.petItemCategories = inSource.petItemCategories;
        foreach (var category in inSource.petItemCategories)
            AddPetItems(category);
        inCourse.competitions = inSource.competitions;
        // Added before the loops below, so that its gifts get their ids and its days are checked
        // like those of other contests.
        if (inSource.yearlyCompetition is { } yearly)
            inCourse.competitions.Add(yearly);
        // Must run before OtherYears, whose contests take over the same winners and gifts. A gift
        // that came by a second time would have no picture name left, and its id would be
        // overwritten with 0.
        foreach (var gift in inCourse.competitions.SelectMany(competition => competition.gifts.Concat(competition.winners.Select(winner => winner.gift))))
            gift.giftIconId = Number(IconBook.Prizes, ref gift.picture);
        foreach (var prize in inSource.formerPrizes)
            inIcons.GetId(IconBook.Prizes, prize, inFile);
        // A comparison with null is false, so the negated form also catches days that are missing
        // or can't be read, not just an end before the start. Written with ">", it would miss
        // them.
        foreach (var contest in inCourse.competitions.Where(contest => !(DayOf(contest.startDate) <= DayOf(contest.endDate))))
            inFaults.Add(inFile, $"the contest \"{contest.displayedTitle}\" needs a first and a last day, such as \"2026-09-01\"");
        // Min skips days that can't be read. If the yearly contest has both its days, there is at
        // least one to find, and OtherYears relies on this when it takes the value of inFirstDay.
        inCourse.competitions.AddRange(OtherYears(inSource.yearlyCompetition, inCourse.competitions.Min(contest => DayOf(contest.startDate))));
        inCourse.notifications = inSource.notifications;
        foreach (var message in inSource.notifications)
            if (FaultOf(message) is { } fault)
                inFaults.Add(inFile, $"the message \"{message.title}\" {fault}");

        CheckIds("rewards", inSource.rewardCategories.SelectMany(category => category.rewards).Select(reward => reward.id));
        CheckIds("pet items", inSource.petItemCategories.SelectMany(category => category.items).Select(item => item.id));
        // Includes the repeated contests, whose ids are years, so a contest written with the id
        // 2027 can collide with one of them.
        CheckIds("competitions", inCourse.competitions.Select(competition => competition.id));
        CheckIds("notifications", inSource.notifications.Select(notification => notification.id));
    }

    /// <summary>
    /// Returns the yearly contest again for each of the next years, and once for the time before the first contest, because the clock of a
    /// computer may be years behind.
    /// </summary>
    static IEnumerable<Competition> OtherYears(Competition? inContest, DateOnly? inFirstDay)
    {
        if (inContest is null || DayOf(inContest.startDate) is not { } start || DayOf(inContest.endDate) is not { } end)
            return [];
        // For a contest from 2026-09-01 to 2026-09-30, this gives those of 2027 to 2046 and one
        // from 1970-01-01 to the day before the earliest contest of the course. AddYears turns 29
        // February into the 28th where a year has none.
        return Enumerable.Range(1, MoreYears).Select(year => Held(start.AddYears(year), end.AddYears(year))).Prepend(Held(new(1970, 1, 1), inFirstDay!.Value.AddDays(-1)));

        // The year of the first day serves as the id, which keeps the repeated contests apart, as
        // no two start in the same year.
        Competition Held(DateOnly inStart, DateOnly inEnd) => new()
        {
            id = inStart.Year, startDate = Text(inStart), endDate = Text(inEnd), displayedTitle = inContest.displayedTitle, description = inContest.description,
            winners = inContest.winners, gifts = inContest.gifts, url = inContest.url, certificate = inContest.certificate,
        };
        // The invariant culture keeps the computer's calendar out of the date, and DayOf reads the
        // same form.
        static string Text(DateOnly inDay) => inDay.ToString("yyyy-MM-dd", CultureInfo.InvariantCulture);
    }

    /// <summary>Returns what is wrong with the message's button, or null. A wrong one would only tell the pupil that the page can't be opened.</summary>
    static string? FaultOf(Notification inMessage) => (NotificationAction)inMessage.action switch
    {
        NotificationAction.Navigation when !PupilScenes.IsAlwaysOpen(inMessage.redirectTo, LumoraGame.SceneNames) =>
            $"leads to no screen: write \"redirectTo\": \"9\" (subjects) or \"12\" (trophies), not \"{inMessage.redirectTo}\"",
        NotificationAction.Extern when !ExternalAddress.IsWeb(inMessage.redirectTo) =>
            $"leads to no page: \"redirectTo\" should be an address that begins with https://, not \"{inMessage.redirectTo}\"",
        var action when !Enum.IsDefined(action) => $"has an \"action\" that doesn't exist: write 1 (a screen), 2 (an address), 4 (a present) or leave it out, not {inMessage.action}",
        _ => null,
    };

    static DateOnly? DayOf(string inText) => DateOnly.TryParseExact(inText, "yyyy-MM-dd", CultureInfo.InvariantCulture, DateTimeStyles.None, out var day) ? day : null;

    void AddRewards(RewardCategory inCategory)
    {
        inCategory.iconId = Number(IconBook.Rewards, ref inCategory.picture);
        // Stays at 1 even for a category without rewards.
        inCategory.allAchievements = Math.Max(1, inCategory.rewards.Count);
        foreach (var reward in inCategory.rewards)
        {
            reward.iconId = Number(IconBook.Rewards, ref reward.picture);
            reward.category = inCategory.id;
            reward.index = inCategory.rewards.IndexOf(reward) + 1;
            if (reward.requiredAmount < 1 || reward.rewardType is < 1 or > 3)
                inFaults.Add(inFile, $"the reward \"{reward.title}\" needs an amount above 0 and a type from 1 to 3");
        }
    }

    void AddPetItems(PetItemCategory inCategory)
    {
        inCategory.iconId = Number(IconBook.PetItems, ref inCategory.picture);
        foreach (var item in inCategory.items)
        {
            foreach (var equipment in item.equipments)
            {
                // A piece without a picture of its own takes that of the item. If no icon is
                // found, the piece keeps its id and name as they are.
                if ((equipment.picture ?? item.picture) is not { } picture || inIcons.Get(IconBook.PetItems, picture, inFile) is not { } icon)
                    continue;
                (equipment.iconId, equipment.picture) = (icon.id, null);
                // The second piece of item 12 gets 122. The ids of neighbouring items stay apart
                // with up to ten pieces each: the tenth of item 12 has 130, the first of item 13
                // has 131.
                if (equipment.id == 0)
                    equipment.id = item.id * 10 + item.equipments.IndexOf(equipment) + 1;
                if (equipment.name == "")
                    equipment.name = icon.name;
            }

            // Pieces for hands and for legs are drawn in the same position in front of the pet.
            if (item.equipments.GroupBy(piece => (piece.tumboId, place: piece.section is Head or Eyes ? piece.section : 0)).Any(place => place.Count() > 1))
                inFaults.Add(inFile, $"\"{item.name}\" has several pieces in one place, of which only the last is seen; hands and legs share one");
            // Only now, after the loop over the pieces, because this empties item.picture, which
            // they may fall back on.
            item.iconId = Number(IconBook.PetItems, ref item.picture);
            item.index = inCategory.items.IndexOf(item) + 1;
            item.categoryItem = inCategory.categoryType;
        }
    }

    /// <summary>
    /// Returns the id of the picture, or 0 if none is named, and sets the caller's field to null
    /// through the reference.
    /// </summary>
    int Number(string inFamily, ref string? inPicture)
    {
        var picture = inPicture;
        inPicture = null;
        return picture is null ? 0 : inIcons.GetId(inFamily, picture, inFile);
    }

    void CheckIds(string inWhat, IEnumerable<int> inIds)
    {
        // A number gives one fault, however often it occurs.
        foreach (var twice in inIds.GroupBy(id => id).Where(group => group.Count() > 1))
            inFaults.Add(inFile, $"two {inWhat} have the number {twice.Key}");
    }
}
