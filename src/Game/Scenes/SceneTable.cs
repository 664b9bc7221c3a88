/*
 * Links names to the layout methods behind them, so that a screen, dialog, list item or pet can be
 * requested by a text. Static tables hold the pairs, and Register hands them to the host's assets:
 * scenes as layouts that return nothing, created objects as layouts that return a component.
 * Registering only passes the delegates on; a layout does its work when it is called later. Names
 * joins the keys of the pupil and parent scenes with those of the additive ones and leaves the
 * staff's scenes out, so a scene's table also decides whether it is listed there.
 */
using Norvel.Accounts;
using Norvel.Accounts.Care;
using Norvel.Accounts.Children;
using Norvel.Accounts.Profile;
using Norvel.Accounts.SignUp;
using Norvel.App;
using Norvel.Editor.Chapter;
using Norvel.Editor.Tree;
using Norvel.Exercises;
using Norvel.Figure;
using Norvel.Messages;
using Norvel.Messages.Chat;
using Norvel.Messages.Notifications;
using Norvel.Pages;
using Norvel.Pet.Choice;
using Norvel.Pet.Shop;
using Norvel.Play.Hud;
using Norvel.Play.List;
using Norvel.Presentation;
using Norvel.Pupil.Counters;
using Norvel.Pupil.Pet;
using Norvel.Rewards.AfterPlay;
using Norvel.Rewards.Contests;
using Norvel.Rewards.Trophies;
using Norvel.Shell.Browser;
using Norvel.Shell.Hub;
using Norvel.Shell.Settings;
using Norvel.Shell.Tour;
using Norvel.Ui;
using Norvel.Ui.Keyboard;

namespace Norvel.Scenes;

/// <summary>Everything that can be opened or created by its name. A new screen is one line here and one layout method.</summary>
static class SceneTable
{
    // The keys are texts, because dictionaries with enum keys would have to be compiled at every start.
    static readonly Dictionary<string, Action<Builder>> Scenes = new()
    {
        [nameof(PlayerSceneName.Intro)] = IntroScene.Build,
        [nameof(PlayerSceneName.Authentication)] = AuthenticationScene.Build,
        [nameof(PlayerSceneName.ParentHome)] = ParentHomeScene.Build,
        [nameof(PlayerSceneName.ParentHomeLoading)] = LoadingScenes.ParentHomeLoading,
        [nameof(PlayerSceneName.MainLoading)] = LoadingScenes.MainLoading,
        [nameof(PlayerSceneName.NavigationScene)] = LoadingScenes.Navigation,
        [nameof(PlayerSceneName.GameLoading)] = LoadingScenes.GameLoading,
        [nameof(PlayerSceneName.MainApp)] = MainAppScene.Build,
        [nameof(PlayerSceneName.SubjectChapterSelection)] = SubjectChapterScene.Build,
        [nameof(PlayerSceneName.InGame)] = InGameScene.Build,
        [nameof(PlayerSceneName.PlayerProfile)] = PlayerProfileScene.Build,
        [nameof(PlayerSceneName.SelectLevel)] = SelectLevelScene.Build,
        [nameof(PlayerSceneName.Workbench)] = WorkbenchScene.Build,
        [nameof(PlayerSceneName.Tumbo)] = TumboScene.Build,
        [nameof(PlayerSceneName.Achievements)] = AchievementsScene.Build,
    };

    /// <summary>
    /// The scenes of the authoring tool, with keys from another enum than the pupils' scenes. They
    /// are registered like the others but are kept in a table of their own, because Names must list
    /// only what pupils and parents see. An entry moved from here to Scenes would appear in that
    /// list at once.
    /// </summary>
    static readonly Dictionary<string, Action<Builder>> StaffScenes = new()
    {
        [nameof(EditorSceneName.EditorAuthentication)] = EditorScenes.Authentication,
        [nameof(EditorSceneName.Loading)] = EditorScenes.Loading,
        [nameof(EditorSceneName.MainEditor)] = EditorScenes.MainEditor,
        [nameof(EditorSceneName.MainEditorLoading)] = EditorScenes.MainEditorLoading,
        [nameof(EditorSceneName.InEditor)] = InEditorScene.Build,
    };

    /// <summary>
    /// Screens that open over a scene. Short ones are laid out in place: the list in brackets holds
    /// the layouts that make up the screen, so SettingsControls consists of two, the controls and
    /// the language pop-up. The names at the end refer to other additive scenes, often in pairs:
    /// ParentAccountSettings names UpdateParentPhone and the reverse. Look at both entries when one
    /// changes. As in the other tables, a key that is written twice raises no error, because the
    /// indexer lets the later layout replace the earlier one.
    /// </summary>
    static readonly Dictionary<string, Action<Builder>> AdditiveScenes = new()
    {
        [nameof(AddressableScenesList.PlayerPopUps)] = static scene => ScenePlan.Additive(scene, [PlayerPopUpsView.Build]),
        [nameof(AddressableScenesList.PasswordSection)] = AuthenticationScene.Password,
        [nameof(AddressableScenesList.EnterCodeSection)] = AuthenticationScene.Code,
        [nameof(AddressableScenesList.AccessCodePopUp)] = AuthenticationScene.CodeCards,
        [nameof(AddressableScenesList.SelectLevelAdditive)] = AuthenticationScene.Levels,
        [nameof(AddressableScenesList.AddNewStudent)] = ParentHomeScene.AddChild,
        [nameof(AddressableScenesList.EditStudent)] = static scene => ScenePlan.Additive(scene, [EditStudentPanel.Build]),
        [nameof(AddressableScenesList.StudentData)] = static scene => ScenePlan.Additive(scene, [EditStudentDataPanel.Build]),
        [nameof(AddressableScenesList.StudentDataVerification)] = static scene => ScenePlan.Additive(scene, [StudentDataVerificationPanel.Build]),
        [nameof(AddressableScenesList.AccountVerification)] = static scene => ScenePlan.Additive(scene, [AccountVerificationPanel.Build]),
        [nameof(AddressableScenesList.ParentAccountSettings)] = static scene => ScenePlan.Additive(scene, [ParentAccountSettingsPanel.Build], null, AddressableScenesList.UpdateParentPhone),
        [nameof(AddressableScenesList.UpdateParentPhone)] = static scene => ScenePlan.Additive(scene, [UpdateParentPhonePanel.Build], null, AddressableScenesList.ParentAccountSettings),
        [nameof(AddressableScenesList.TumboSelector)] = static scene => ScenePlan.Additive(scene, [TumboSelectorPanel.Build]),
        [nameof(AddressableScenesList.SettingsControls)] = static scene =>
            ScenePlan.Additive(scene, [SettingsControlsPanel.Build, DownloadLanguagesPopUp.Build], null, AddressableScenesList.ChatSupport),
        [nameof(AddressableScenesList.ChatSupport)] = static scene => ScenePlan.Additive(scene, [ContactusChatSupportPanel.Build], null, AddressableScenesList.ContactUs),
        [nameof(AddressableScenesList.ContactUs)] = static scene => ScenePlan.Additive(scene, [ContactUsPanel.Build], null, AddressableScenesList.ChatSupport),
        [nameof(AddressableScenesList.InAppNotification)] = static scene => ScenePlan.Additive(scene, [InAppNotificationPanel.Build]),
        [nameof(AddressableScenesList.VersionComparer)] = static scene => ScenePlan.Additive(scene, [VersionComparerPanel.Build]),
        [nameof(AddressableScenesList.SubjectMenuSelection)] = SubjectChapterScene.Subjects,
        [nameof(AddressableScenesList.ChaptersMenuSelection)] = SubjectChapterScene.Chapters,
        [nameof(AddressableScenesList.SubjectChapterDetails)] = SubjectChapterScene.Details,
        [nameof(AddressableScenesList.AchievementHistory)] = AchievementsScene.History,
        [nameof(AddressableScenesList.MainAppTutorial)] = static scene => ScenePlan.Additive(scene, [TutorialPanel.Build]),
        [nameof(AddressableScenesList.Competition)] = static scene => ScenePlan.Additive(scene, [EventsPanel.Build]),
        [nameof(AddressableScenesList.PlayableExercise)] = InGameScene.PlayableExercise,
        [nameof(AddressableScenesList.AnswersTransition)] = InGameScene.AnswersTransition,
        [nameof(AddressableScenesList.ManualAnswer)] = InGameScene.ManualAnswer,
        [nameof(AddressableScenesList.Situation)] = InGameScene.Situation,
        [nameof(AddressableScenesList.Zoom)] = InGameScene.Zoom,
        [nameof(AddressableScenesList.ImagesZoom)] = InGameScene.ImagesZoom,
        [nameof(AddressableScenesList.ExamResult)] = InGameScene.ExamResult,
        [nameof(AddressableScenesList.UnlockReward)] = InGameScene.UnlockReward,
    };

    /// <summary>Dialogs and other objects that are created while a scene runs.</summary>
    static readonly Dictionary<string, Func<Builder, Component>> Objects = new()
    {
        [nameof(AddressableObjectsList.AvatarSelector)] = AvatarSelectDialog.Build,
        [nameof(AddressableObjectsList.VirtualKeyboard)] = VirtualKeyboardDialog.Build,
        [nameof(AddressableObjectsList.ForgotPasswordDialog)] = ResetPasswordDialog.Build,
        [nameof(AddressableObjectsList.DeleteProfilDialog)] = DeleteAccountDialog.Build,
        [nameof(AddressableObjectsList.MobileWebView)] = WebViewWindow.Build,
        [nameof(AddressableObjectsList.GraduationDialog)] = GraduationDialog.Build,
    };

    /// <summary>The items that lists take from the pool.</summary>
    static readonly Dictionary<string, Func<Builder, Component>> PoolItems = new()
    {
        [nameof(CustomDropDownItem)] = CustomDropDownItem.Build,
        ["CountryCustomDropDown"] = CustomDropDownItem.Build,
        ["LevelDropDown"] = CustomDropDownItem.Build,
        ["LanguageBtn"] = LanguageButton.Build,
        [nameof(MainButton)] = MainButton.Build,
        ["GroupQuestionBtn"] = GroupQuestionButton.Build,
        ["HolderQuestionBtn"] = QuestionHolderButton.Build,
        ["TemplateButton"] = TemplateBtn.Build,
        [nameof(LevelCardButton)] = LevelCardButton.Build,
        [nameof(StudentAccountCard)] = StudentAccountCard.Build,
        ["StudentAlertCard"] = StudentAccountCard.BuildAsAlert,
        [nameof(GlowElement)] = GlowElement.Build,
        [nameof(StudentDataVerificationCard)] = StudentDataVerificationCard.Build,
        ["TextMessage"] = MessageItem.Build,
        [nameof(NotificationButton)] = NotificationButton.Build,
        [nameof(ChildButton)] = ChildButton.Build,
        [nameof(ShopItem)] = ShopItem.Build,
        [nameof(RewardObject)] = RewardObject.Build,
        [nameof(UnlockedRewardItem)] = UnlockedRewardItem.Build,
        [nameof(RewardCategoryButton)] = RewardCategoryButton.Build,
        [nameof(RewardButton)] = RewardButton.Build,
        [nameof(SubjectButton)] = SubjectButton.Build,
        [nameof(ChapterButton)] = ChapterButton.Build,
        [nameof(ChapterGroupButton)] = ChapterGroupButton.Build,
        [nameof(ExerciseButton)] = ExerciseButton.Build,
        [nameof(BubbleItem)] = BubbleItem.Build,
    };

    /// <summary>The scenes that pupils and parents see, and the screens that open over them.</summary>
    public static IEnumerable<string> Names => Scenes.Keys.Concat(AdditiveScenes.Keys);

    /// <summary>
    /// Makes everything in the tables known to the host's assets, then adds the pets and lets the
    /// exercises and the presentation add their own. A name that is missing from the tables isn't
    /// registered by these loops, so a new entry needs no change here, but a new table needs a loop
    /// of its own.
    /// </summary>
    public static void Register(GameHost inHost)
    {
        var assets = inHost.Assets;
        // All scene tables go through the same call with just a name and a layout. The assets are
        // therefore not told whether a scene belongs to staff or opens over another one; that
        // difference lies in the layout itself. For the same reason, a name should occur in only
        // one of these tables.
        foreach (var (name, layout) in Scenes) assets.AddScene(name, layout);
        foreach (var (name, layout) in StaffScenes) assets.AddScene(name, layout);
        foreach (var (name, layout) in AdditiveScenes) assets.AddScene(name, layout);
        // Dialogs and pool items are both registered as prefabs, so their names should differ from
        // each other too.
        foreach (var (name, layout) in Objects) assets.AddPrefab(name, layout);
        // Several names may lead to one layout: CustomDropDownItem.Build stands under three keys.
        // Student cards have two names with a layout each, the plain card and the alert. Keys that
        // are written as plain text don't follow when a class is renamed, while those made with
        // nameof do, and then every text that requests the old name must change as well.
        foreach (var (name, layout) in PoolItems) assets.AddPrefab(name, layout);
        // Pets are numbered from 1, and the last number is the count itself. With three colours,
        // the loop registers the reference followed by 1, 2 and 3, and passes the same numbers to
        // the layouts. A further colour thus adds a pet without a line in the tables.
        for (var pet = 1; pet <= TumboColours.Count; pet++)
        {
            // The layout runs after the loop has moved on, and a for loop has one variable for all
            // its rounds. Without this copy, each layout would read the final value, which is 4
            // with three colours, and so ask for a variant that doesn't exist.
            var variant = pet;
            // The name can use the loop variable directly, because it is put together at once;
            // only the layout needs the copy.
            assets.AddPrefab(TumboManager.tumboReference + pet, place => Tumbo.Build(place, variant));
        }
        // These two get the same assets object and add to what is registered above, so their names
        // share one space with the tables.
        ExerciseAssets.Register(assets);
        PresentationAssets.Register(assets);
    }
}
