/*
 * Stores the answers to the requests of GetCommands in the shared player models. Avatar icons and
 * messages are merged with what is known, so that existing objects stay in use. Where pictures are
 * needed, a method queues their missing sheets and returns before these are loaded.
 * LoadSubjectIcons takes no answer: it is queued behind the subjects and the icon list, because it
 * needs both.
 */
using Norvel.App;
using Norvel.App.Loading;
using Norvel.Messages.Notifications;
using Norvel.Pupil.Counters;
using Norvel.Pupil.Unsent;

namespace Norvel.Shell.Loading;

// The methods that store the loaded data.
partial class LoadMainApp
{
    static void AssignStudent(UserModel inPupil)
    {
        // Must be read before the next line replaces the current pupil. Without a current pupil it
        // becomes 0.
        inPupil.relatedStudentId = Models.currentStudent?.relatedStudentId ?? 0;
        Models.currentStudent = inPupil;
        // Another device may have changed the name or the school year.
        Models.UpdateUser(inPupil);
    }

    static void AssignTumbo(TumboModel inPet)
    {
        Models.tumbo = inPet;
        PendingPets.NoteMood(inPet);
        // Comes before the worn items are read, so that any change it makes to them also decides
        // which sheets are loaded.
        PendingClothes.Dress(Models.currentStudent!.id, inPet);
        Models.loadedModules.isAvatarSelectorDataLoaded = false;
        var icons = Models.tumboItemsIconsHolder;
        var worn = inPet.equippedItems.SelectMany(static item => item.equipments).Select(static part => part.icon).OfType<IconModel>().ToList();
        // Two worn parts on the same sheet give one reference. The sheets are replaced but the
        // icons appended, which relies on GetCommands having cleared this holder.
        icons.atlasReferences = [.. worn.Select(static icon => icon.atlasReference).Distinct()];
        icons.Icons.AddRange(worn);
        icons.LoadMissingSheets(Main, "Tumbo Items Icons");
    }

    static void AssignAchievements(AchievementsModel inAchievements) => Application.Need<UserProgressTracker>().Replace(Models, inAchievements);

    internal static void AssignCompetitions(CompetitionsData inData)
    {
        Models.currentCompetition = inData.currentCompetition;
        Models.nextCompetition = inData.nextCompetition;
        // The contests are stored even without a pupil; only the results below belong to one.
        if (Models.currentStudent is not { } pupil) return;
        pupil.previousCompetitions = inData.previousCompetitions;
        pupil.currentCompetitionData = inData.currentCompetitionData;
    }

    static void LoadSubjectIcons() =>
        Models.levelIconsHolder.LoadSheetsOf(Models.selectedLevel?.Subjects.Select(static subject => subject.iconId) ?? [], Browser, "levelIcon");

    static void AssignAvatarIcons(IconData inData)
    {
        var icons = Models.avatarIconHolder;
        // The list of pictures may come from the parent's home, which doesn't know what this pupil has earned.
        var earned = inData.icons.Where(static icon => icon.isUnlocked).Select(static icon => icon.id).ToHashSet();
        // Known icons can also become locked again here. If 1 and 2 are known and 2 and 3 arrive
        // with only 3 unlocked, then 1 and 2 end up locked and only 3 is added below.
        foreach (var icon in icons.Icons) icon.isUnlocked = earned.Contains(icon.id);
        icons.Icons.AddRange(inData.icons.ExceptBy(icons.Icons.Select(static icon => icon.id), static icon => icon.id).ToList());
        icons.atlasReferences.AddRange(inData.atlases.Except(icons.atlasReferences).ToList());
        var modules = Models.loadedModules;
        icons.LoadMissingSheets(Avatars, "avatar", () =>
        {
            modules.isAvatarSelectorDataLoaded = true;
            GameHost.Current.Log.Info($"//- There Are [{icons.Icons.Count}]/[{inData.icons.Count}] Icons");
        });
    }

    static void AssignRewardCategories(List<RewardCategoryModel> inCategories)
    {
        Models.rewardCategories = inCategories;
        // Two categories with 3 and 2 rewards, one unlocked in each, give 3 entries here, while
        // their allAchievements below are 3 and 2.
        Models.lockedRewards = [.. inCategories.SelectMany(static category => category.rewards).Where(static reward => !reward.isUnlocked)];
        foreach (var category in inCategories) category.allAchievements = category.rewards.Count;
        // This device may have counted more than the back-end, so that further trophies are reached.
        Application.GetSystem<UserProgressTracker>()?.CheckProgress();
    }

    /// <summary>Replaces the list of messages. The objects of messages that are already known stay, and get the new texts.</summary>
    static void AssignNotifications(List<NotificationModel> inNotifications)
    {
        // The new list is complete before it is assigned, so the search inside still sees the old
        // one. Old messages that didn't arrive again are dropped.
        Models.notifications = inNotifications.ConvertAll(static message =>
        {
            if (Models.notifications.Find(known => known.id == message.id) is not { } known) return message;
            (known.title, known.body, known.actionLabel) = (message.title, message.body, message.actionLabel);
            // A message seen on this device stays seen, even if the answer doesn't know it yet.
            known.isSeen |= message.isSeen;
            return known;
        });
        Application.GetSystem<InAppNotificationSystem>()?.Assign();
    }

    static void AssignRewardIcons(IconData inData) => AssignSheets(Models.rewardIconsHolder, inData, "rewards", Rewards);
    static void AssignPrizesIcons(IconData inData) => AssignSheets(Models.giftsIconsHolder, inData, "prize", Contests);

    static void AssignSheets(IconModelHolder inIcons, IconData inData, string inLabel, AddressableScenesList inGroup)
    {
        // Must come first, because the next call asks the holder itself which sheets to load.
        inIcons.Replace(inData);
        inIcons.LoadMissingSheets(inGroup, inLabel);
    }
}
