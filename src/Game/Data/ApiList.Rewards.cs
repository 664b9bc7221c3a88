/*
 * Builds the addresses for pupils' achievements, rewards, notifications and competitions, for the
 * pet, and for icons and voice clips. Most methods put ids into a path and leave the version and
 * the base address to V2; loading the pet goes through V3, and LevelIcons puts its address
 * together by itself. Search words pass through Encoded before they enter a query, while ids are
 * inserted as given. The caller sends the request and chooses its kind.
 */
namespace Norvel.Data;

// The addresses of what pupils earn, and of the pictures and clips of the content.
partial class ApiList
{
    // Achievements, rewards, notifications and competitions
    public static string Achievements(int inUserId, bool includeBase = true) => V2($"students/{inUserId}/achievements", includeBase);
    /// <summary>
    /// The same address as Achievements, so only the kind of request separates reading from
    /// updating.
    /// </summary>
    public static string UpdateAchievements(int inUserId, bool includeBase = true) => V2($"students/{inUserId}/achievements", includeBase);
    /// <summary>
    /// Names no pupil, unlike the addresses around it.
    /// </summary>
    public static string UserAccomplishments(bool includeBase = true) => V2("userAccomplishments", includeBase);
    public static string RewardsByCategories(int inUserId, bool includeBase = true) => V2($"students/{inUserId}/reward-categories", includeBase);
    public static string UserReward(bool includeBase = true) => V2("userReward", includeBase);
    /// <summary>
    /// The path says "attach" for unlocking: pupil 4 and reward 9 give students/4/reward/9/attach.
    /// </summary>
    public static string UnlockReward(int inUserId, int inRewardId, bool includeBase = true) => V2($"students/{inUserId}/reward/{inRewardId}/attach", includeBase);
    /// <summary>
    /// Has no reward id, so the request itself must say which rewards are meant. CollectRewards and
    /// CollectReward differ in the same way.
    /// </summary>
    public static string UnlockRewards(int inUserId, bool includeBase = true) => V2($"students/{inUserId}/reward/attach", includeBase);
    public static string CollectRewards(int inUserId, bool includeBase = true) => V2($"students/{inUserId}/reward/collect", includeBase);
    public static string CollectReward(int inUserId, int inRewardId, bool includeBase = true) => V2($"students/{inUserId}/reward/{inRewardId}/collect", includeBase);
    public static string ResetChapter(int inUserId, int inChapterId, bool includeBase = true) => V2($"students/{inUserId}/scores/chapters/{inChapterId}/reset", includeBase);
    public static string Notifications(int inUserId, bool includeBase = true) => V2($"students/{inUserId}/in-app-notifications", includeBase);
    /// <summary>
    /// Extends the path of Notifications by the id and "seen", so it concerns a single
    /// notification.
    /// </summary>
    public static string UpdateNotification(int inUserId, int inNotificationId, bool includeBase = true) => V2($"students/{inUserId}/in-app-notifications/{inNotificationId}/seen", includeBase);
    public static string Competition(int studentId, bool includeBase = true) => V2($"students/{studentId}/competitions", includeBase);
    public static string UpdatedCompetition(int studentId, int competitionId, bool includeBase = true) => V2($"students/{studentId}/competitions/{competitionId}", includeBase);

    // The pet
    /// <summary>
    /// Returns the address that loads the pet. It contains the pet's happiness and energy on this device, which the back-end stores unless
    /// it has newer ones; -1 means no value. The back-end expects "energy" without an equals sign.
    /// </summary>
    public static string GetTumbo(int inUserId, float inHappiness, float inEnergy, bool includeBase = true) =>
        V3($"students/{inUserId}/tumbo?happiness={Form.Text(inHappiness)}&energy{Form.Text(inEnergy)}", includeBase);
    /// <summary>
    /// The path of GetTumbo without its query, but under V2 and not V3.
    /// </summary>
    public static string UpdateTumbo(int inUserId, bool includeBase = true) => V2($"students/{inUserId}/tumbo", includeBase);
    public static string SelectTumbo(int inUserId, int inTumboId, bool includeBase = true) => V2($"students/{inUserId}/tumbo/{inTumboId}", includeBase);
    /// <summary>
    /// Differs from SelectTumbo in its path, not only in its name: pupil 4 and pet 2 give
    /// students/4/tumbo/tumbo-character/2/update here and students/4/tumbo/2 there.
    /// </summary>
    public static string ReselectTumbo(int inUserId, int inTumboId, bool includeBase = true) => V2($"students/{inUserId}/tumbo/tumbo-character/{inTumboId}/update", includeBase);
    /// <summary>
    /// Contains no item ids, so they must go with the request.
    /// </summary>
    public static string EquipItems(int inUserId, bool includeBase = true) => V2($"students/{inUserId}/tumbo/items/equip", includeBase);
    /// <summary>
    /// The item path stands beside the pet's path, not below it: pupil 4 and item 6 give
    /// students/4/tumbo-item/6/attach.
    /// </summary>
    public static string BuyTumboItems(int studentId, int itemId, bool includeBase = true) => V2($"students/{studentId}/tumbo-item/{itemId}/attach", includeBase);
    public static string TumboItemsCategory(int studentId, bool includeBase = true) => V2($"students/{studentId}/item-categories", includeBase);
    /// <summary>
    /// Takes the id of the pet, where the methods above start with that of the pupil. Both are
    /// plain numbers, so a mix-up still compiles.
    /// </summary>
    public static string TumboItemsIcons(int tumboId, bool includeBase = true) => V2($"tumbo-characters/{tumboId}/icons", includeBase);
    public static string TumboItems(bool includeBase = true) => V2("tumboItems", includeBase);

    // Pictures
    public static string StudentsAvatars(bool includeBase = true) => V2("icons/avatars", includeBase);
    public static string AvatarIcons(int userId, bool includeBase = true) => V2($"icons/avatars/{userId}", includeBase);
    public static string RewardIcons(bool includeBase = true) => V2("icons/rewards", includeBase);
    public static string PrizesIcons(bool includeBase = true) => V2("icons/prizes", includeBase);
    /// <summary>The filters are only used with paging. Unlike other paths, this one contains "/v2/" even without the base address.</summary>
    public static string LevelIcons(int inLevelId, bool includeBase, bool withPag, int categoryId, string? search, int loadPerPage)
    {
        // Without the base address the result starts with a slash: level 3 gives
        // /v2/icons/level/3.
        var address = $"{(includeBase ? BaseAddress : "")}/v2/icons/level/{inLevelId}";
        if (!withPag) return address;
        // Always the first part of the query, so that each later part can simply start with "&".
        address += "?withPagination=true";
        // Only -1 leaves the category out; 0 is sent like other ids.
        if (categoryId != -1) address += $"&categoryId={categoryId}";
        // Encoded, because a typed "&" or "#" would otherwise end the key early. A null or empty
        // search adds nothing.
        if (!string.IsNullOrEmpty(search)) address += $"&key={Encoded(search)}";
        // Level 3 with category 5, no search and 20 per page gives
        // /v2/icons/level/3?withPagination=true&categoryId=5&itemsPerPage=20 after the base
        // address.
        return address + $"&itemsPerPage={loadPerPage}";
    }
    public static string ChapterIcons(int chapterId, bool includeBase = true) => V2($"icons/chapter/{chapterId}", includeBase);
    /// <summary>
    /// Takes a chapter in spite of its name, and returns the address of that chapter's icon;
    /// ChapterIcons has the order of the words reversed.
    /// </summary>
    public static string LevelIcon(int chapterId, bool includeBase = true) => V2($"chapters/{chapterId}/icon", includeBase);
    public static string IconCategoriesType(bool includeBase = true) => V2("iconCategories", includeBase);
    /// <summary>
    /// The id stands in the place of a category, so it must be that of a category and not of an
    /// icon.
    /// </summary>
    public static string IconCategories(int iconId, int itemsPerPage, bool includeBase = true) => V2($"iconCategories/{iconId}/icons?itemsPerPage={itemsPerPage}", includeBase);
    public static string IconsSearch(string inKeyIcon, int itemsPerPage, bool includeBase = true) => V2($"icons-search?key={Encoded(inKeyIcon)}&itemsPerPage={itemsPerPage}", includeBase);
    public static string Icon(bool includeBase = true) => V2("icons", includeBase);
    public static string UpdateIcon(int inIconId, bool includeBase = true) => V2($"icons/{inIconId}", includeBase);

    // Voice clips
    public static string GetVocalsCategories(bool includeBase = true) => V2("vocals/categories", includeBase);
    public static string GetVocalsByCategory(int inCategoryID, bool includeBase = true) => V2($"vocals/categories/{inCategoryID}", includeBase);
    /// <summary>
    /// Has no page size, unlike IconsSearch, so the address asks for no limit.
    /// </summary>
    public static string VocalsSearch(string inKeyAudio, bool includeBase = true) => V2($"vocals/search?key={Encoded(inKeyAudio)}", includeBase);
    public static string GetVocalsByChapter(int inChapterId, bool includeBase = true) => V2($"chapters/{inChapterId}/vocals", includeBase);
    public static string GetAllVocals(bool includeBase = true) => V2("vocals", includeBase);
}
