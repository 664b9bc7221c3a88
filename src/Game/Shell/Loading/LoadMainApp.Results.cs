using Norvel.Data;
using Norvel.Engine;

namespace Norvel.Shell.Loading;

// Where each reply goes. Nothing came: what was there stays.
partial class LoadMainApp
{
    internal static void AssignStudent(UserModel? inPupil)
    {
        if (inPupil == null) return;
        inPupil.relatedStudentId = Models.currentStudent?.relatedStudentId ?? 0;
        Models.currentStudent = inPupil;
    }

    internal static void AssignSubjects(List<SubjectModel>? inSubjects)
    {
        if (inSubjects == null) return;
        Models.selectedLevel ??= new LevelModel(Models.currentStudent!.levelId);
        Models.selectedLevel.subjects = inSubjects;
    }

    internal static void AssignTumbo(TumboModel? inPet)
    {
        if (inPet == null) return;
        Models.tumbo = inPet;
        Models.loadedModules.isAvatarSelectorDataLoaded = false;
        var icons = Models.tumboItemsIconsHolder;
        icons.atlasReferences = [.. inPet.equippedItems.Select(static item => item.atlasReference).Distinct()];
        icons.Icons.AddRange(inPet.equippedItems.SelectMany(static item => item.equipments).Select(static part => part.icon).OfType<IconModel>());
        icons.LoadSheets(icons.GetAtlasCommands(Main), Main, "Tumbo Items Icons");
    }

    internal static void AssignAchievements(AchievementsModel? inAchievements)
    {
        if (inAchievements == null) return;
        inAchievements.Continue(Models.achievements);
        Models.achievements = inAchievements;
    }

    internal static void AssignCompetitions(CompetitionsData? inData)
    {
        if (inData == null) return;
        Models.currentCompetition = inData.currentCompetition;
        Models.nextCompetition = inData.nextCompetition;
        if (Models.currentStudent is not { } pupil) return;
        pupil.previousCompetitions = inData.previousCompetitions;
        pupil.currentCompetitionData = inData.currentCompetitionData;
    }

    internal static void AssignLevelIcons(IconData inData)
    {
        var icons = Models.levelIconsHolder;
        icons.Replace(inData);
        icons.LoadSheetsOf(Models.selectedLevel?.Subjects.Select(static subject => subject.iconId) ?? [], Main, "levelIcon");
    }

    internal static void AssignDefaultAvatarIcons(IconData inData)
    {
        var icons = Models.avatarIconHolder;
        icons.Replace(inData);
        GameHost.Current.Log.Info($"**/Icons count = {inData.icons.Count}");
        icons.LoadMissingSheets(Main, "avatar");
    }

    internal static void AssignAvatarIcons(IconData inData)
    {
        var icons = Models.avatarIconHolder;
        icons.Icons.AddRange(inData.icons.Where(icon => !icons.HasIcon(icon.id)).ToList());
        icons.atlasReferences.AddRange(inData.atlases.Except(icons.atlasReferences).ToList());
        var modules = Models.loadedModules;
        icons.LoadSheets(icons.GetAtlasCommands(Avatars), Avatars, "avatar", () =>
        {
            modules.isAvatarSelectorDataLoaded = true;
            GameHost.Current.Log.Info($"//- There Are [{icons.Icons.Count}]/[{inData.icons.Count}] Icons");
        });
    }

    internal static void AssignRewardCategories(List<RewardCategoryModel>? inCategories)
    {
        if (inCategories == null) return;
        Models.rewardCategories = inCategories;
        Models.lockedRewards = [.. inCategories.SelectMany(static category => category.rewards).Where(static reward => !reward.isUnlocked)];
        foreach (var category in inCategories) category.allAchievements = category.rewards.Count;
    }

    internal static void AssignNotifications(List<NotificationModel>? inNotifications)
    {
        if (inNotifications == null) return;
        Models.notifications.Clear();
        Models.notifications = inNotifications;
    }

    internal static void AssignRewardIcons(IconData inData) => AssignRewardSheets(Models.rewardIconsHolder, inData, "rewards");
    internal static void AssignPrizesIcons(IconData inData) => AssignRewardSheets(Models.giftsIconsHolder, inData, "prize");

    static void AssignRewardSheets(IconModelHolder inIcons, IconData inData, string inLabel)
    {
        inIcons.Replace(inData);
        inIcons.LoadSheets(inIcons.GetAtlasCommands(Rewards), Rewards, inLabel);
    }
}
