/*
 * Maps names to layout methods and lets Register hand the pairs to the host's assets, so that
 * scenes, dialogs and list items can be asked for by name. Register only passes the methods on and
 * builds nothing itself. Scenes, additive ones included, go to AddScene; dialogs, list items and
 * pets go to AddPrefab. Names of enum members become the keys, so renaming a member changes its
 * key.
 */
using Norvel.Engine;
using Norvel.Exercises;
using Norvel.Pet;
using Norvel.Pet.Figure;
using Norvel.Play.Hud;
using Norvel.Play.List;
using Norvel.Presentation;
using Norvel.Shell.Browser;
using Norvel.Shell.Hub;
using Norvel.Shell.Intro;
using Norvel.Shell.Loading;
using Norvel.Shell.PopUps;
using Norvel.Ui;
using Norvel.Shell.Settings;
using Norvel.Ui.Keyboard;

namespace Norvel.App.Scenes;

/// <summary>Everything that can be opened or made by its name. A new screen is one line here and one layout method.</summary>
static class SceneTable
{
    /// <summary>
    /// This form of initialiser sets each key instead of adding it: a second line for the same name
    /// would silently replace the first.
    /// </summary>
    static readonly Dictionary<PlayerSceneName, Action<Builder>> Scenes = new()
    {
        [PlayerSceneName.Intro] = IntroScene.Build,
        [PlayerSceneName.Authentication] = AuthenticationScene.Build,
        [PlayerSceneName.ParentHome] = ParentHomeScene.Build,
        [PlayerSceneName.ParentHomeLoading] = LoadingScenes.ParentHomeLoading,
        [PlayerSceneName.MainLoading] = LoadingScenes.MainLoading,
        [PlayerSceneName.NavigationScene] = LoadingScenes.Navigation,
        [PlayerSceneName.GameLoading] = LoadingScenes.GameLoading,
        [PlayerSceneName.MainApp] = MainAppScene.Build,
        [PlayerSceneName.SubjectChapterSelection] = SubjectChapterScene.Build,
        [PlayerSceneName.InGame] = InGameScene.Build,
    };

    static readonly Dictionary<EditorSceneName, Action<Builder>> EditorScenes = [];

    /// <summary>
    /// The lambdas are static, so they can capture nothing and depend only on the builder that they
    /// are given.
    /// </summary>
    static readonly Dictionary<AddressableScenesList, Action<Builder>> AdditiveScenes = new()
    {
        [AddressableScenesList.PlayerPopUps] = static scene => ScenePlan.Additive(scene, [PlayerPopUpsView.Build]),
        [AddressableScenesList.PasswordSection] = AuthenticationScene.Password,
        [AddressableScenesList.LumoraLoadingScreen] = static scene => ScenePlan.Additive(scene, [MainLoadingView.Build], null, AddressableScenesList.TumboSelector),
        [AddressableScenesList.SettingsControls] = static scene => ScenePlan.Additive(scene, [SettingsControlsPanel.Build, DownloadLanguagesPopUp.Build], null, AddressableScenesList.ChatSupport),
        [AddressableScenesList.SubjectMenuSelection] = SubjectChapterScene.Subjects,
        [AddressableScenesList.ChaptersMenuSelection] = SubjectChapterScene.Chapters,
        [AddressableScenesList.SubjectChapterDetails] = SubjectChapterScene.Details,
        [AddressableScenesList.PlayableExercise] = InGameScene.PlayableExercise,
        [AddressableScenesList.AnswersTransition] = InGameScene.AnswersTransition,
    };

    /// <summary>Dialogs and look data that are made while a scene runs.</summary>
    static readonly Dictionary<AddressableObjectsList, Func<Builder, Component>> Objects = new()
    {
        [AddressableObjectsList.VirtualKeyboard] = VirtualKeyboardDialog.Build,
    };

    /// <summary>What lists borrow from the pool.</summary>
    static readonly Dictionary<string, Func<Builder, Component>> PoolItems = new()
    {
        [nameof(CustomDropDownItem)] = CustomDropDownItem.Build,
        ["CountryCustomDropDown"] = CustomDropDownItem.Build,
        ["LevelDropDown"] = CustomDropDownItem.Build,
        ["LanguageBtn"] = LanguageButton.Build,
        [nameof(StudentAccountCard)] = StudentAccountCard.Build,
        [nameof(StudentDataVerificationCard)] = StudentDataVerificationCard.Build,
        [nameof(ChildButton)] = ChildButton.Build,
        [nameof(SubjectButton)] = SubjectButton.Build,
        [nameof(ChapterButton)] = ChapterButton.Build,
        [nameof(ChapterGroupButton)] = ChapterGroupButton.Build,
        [nameof(ExerciseButton)] = ExerciseButton.Build,
        [nameof(BubbleItem)] = BubbleItem.Build,
    };

    /// <summary>
    /// Has to run before one of these names is opened or made, because the assets learn them here.
    /// </summary>
    public static void Register(GameHost inHost)
    {
        var assets = inHost.Assets;
        foreach (var (name, layout) in Scenes) assets.AddScene(name.ToString(), layout);
        foreach (var (name, layout) in EditorScenes) assets.AddScene(name.ToString(), layout);
        // Goes to the same AddScene as the tables above, with the bare member name. A name that
        // occurs in two of the enums would therefore give the same key twice.
        foreach (var (name, layout) in AdditiveScenes) assets.AddScene(name.ToString(), layout);
        foreach (var (name, layout) in Objects) assets.AddPrefab(name.ToString(), layout);
        // Several keys may share a layout: "CountryCustomDropDown" and "LevelDropDown" both build
        // a CustomDropDownItem but stay separate names.
        foreach (var (name, layout) in PoolItems) assets.AddPrefab(name, layout);
        // Pets are numbered from 1, and the last number is the count itself: 3 colours give names
        // that end in 1, 2 and 3.
        for (var pet = 1; pet <= TumboColours.Count; pet++)
        {
            // The lambda runs later and needs its own copy. A for loop has one variable for all
            // its rounds, so with 3 colours each pet would otherwise be built as variant 4.
            var variant = pet;
            assets.AddPrefab(TumboManager.tumboReference + pet, place => Tumbo.Build(place, variant));
        }
        ExerciseAssets.Register(assets);
        PresentationAssets.Register(assets);
    }
}
