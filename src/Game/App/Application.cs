/*
 * Runs a scene from start to end. OnCreated publishes the object in the shared AppState, then
 * OnStart prepares data access, views and controllers, in that order, before StartApp starts the
 * controllers and the ticking. From then on, either OnUpdate or TickRoutine calls TickAll,
 * depending on gameLoop, and both obey AppState.Current.Run. PauseApp, ResumeApp and OnDestroyed
 * switch that flag, so it decides whether the systems run.
 */
using System.Collections;
using Norvel.Data.Cache;
using Norvel.Server;

namespace Norvel.App;

/// <summary>
/// The object that every scene has once, except additive ones. It starts the scene's panels and systems, calls
/// the systems in every frame, and gives all code access to them and to the records.
/// </summary>
public sealed partial class Application : SceneBehaviour
{
    Routine? ticking;

    public AppSection section = AppSection.Player;
    public GameLoop gameLoop = GameLoop.Update;
    public AppEntry entryPoint = null!;
    public Canvas? lockScreenLayer;
    public AppParameters parameters = null!;
    public ModelHolder? models;

    protected override void OnCreated()
    {
        var state = AppState.Current;
        var scene = Host.Scenes.Active.Name;
        if (state.IsFirstScene) RecordFirstScene(state, scene);
        // While an earlier object is alive, it stays the registered instance, and this one changes
        // neither Interactive nor the current scene. The first scene is recorded above, whichever
        // object is registered.
        if (state.Instance.IsAlive()) return;
        state.Instance = this;
        Interactive = true;
        if (section == AppSection.Player && Enum.TryParse<PlayerSceneName>(scene, out var name)) state.CurrentScene = name;
    }

    void RecordFirstScene(AppState inState, string inScene)
    {
        if (section == AppSection.Player)
        {
            var known = Enum.TryParse<PlayerSceneName>(inScene, out var name);
            inState.CurrentScene = known ? name : PlayerSceneName.None;
            inState.PreviousScene = PlayerSceneName.None;
            // A scene name that isn't in the enum leaves the flag true, so the next object that is
            // created tries again. Until then the current scene is None.
            inState.IsFirstScene = !known;
        }
        else
        {
            var known = Enum.TryParse<EditorSceneName>(inScene, out var name);
            inState.EditorCurrentScene = known ? name : EditorSceneName.None;
            inState.EditorPreviousScene = EditorSceneName.None;
            inState.IsFirstScene = !known;
        }
    }

    protected override void OnStart()
    {
        DataBaseManager.Initialize(this);
        CachingManager.Initialize(this, Host.Tables);
        entryPoint.views.Initialize(this);
        PermanentController.Initialize();
        entryPoint.controllers.Initialize();
        StartApp();
        entryPoint.Execute();
        if (section == AppSection.Player) LoadTexts();
    }

    void LoadTexts()
    {
        if (GetPlayerModel() is not { } store) return;
        // The texts arrive through a callback. If the result isn't a language table, the error is
        // logged and SetLanguage isn't called.
        Host.Assets.LoadTable("DataContainer").OnCompleted += load =>
        {
            if (load.Result is not LanguagesDataContainer table)
            {
                Host.Log.Error("Failed to load addressable language data!");
                return;
            }
            store.appLanguagesData = table;
            DataBaseManager.SetLanguage(Host.Settings.Get(store.playerPrefKeys.languageSettingsKey, "ar"));
        };
    }

    protected override void OnUpdate()
    {
        // With GameLoop.Routine the coroutine does the ticking, and a call from here would tick
        // every system a second time.
        if (gameLoop == GameLoop.Update && AppState.Current.Run) TickAll();
    }

    void TickAll()
    {
        PermanentController.Tick();
        entryPoint.controllers.Tick();
    }

    IEnumerator TickRoutine()
    {
        // Run is read before each tick, so clearing it ends the routine at its next pass even
        // without StopRoutine.
        while (AppState.Current.Run)
        {
            TickAll();
            yield return null;
        }
    }

    void StartTicking()
    {
        AppState.Current.Run = true;
        if (gameLoop == GameLoop.Routine) ticking = StartRoutine(TickRoutine());
    }

    public void StartApp()
    {
        PermanentController.StartController();
        entryPoint.controllers.StartController();
        StartTicking();
    }

    /// <summary>
    /// With GameLoop.Update, ticking is null here, and only the cleared Run flag stops the ticks.
    /// </summary>
    public void PauseApp()
    {
        StopRoutine(ticking);
        PermanentController.Pause();
        entryPoint.controllers.Pause();
        AppState.Current.Run = false;
    }

    /// <summary>
    /// Belongs after PauseApp: with GameLoop.Routine each call starts another routine and
    /// overwrites the handle of the previous one.
    /// </summary>
    public void ResumeApp()
    {
        StartTicking();
        PermanentController.Resume();
        entryPoint.controllers.Resume();
    }

    /// <summary>
    /// Leaves Run and the routine as they are, so an app that is ticking goes on ticking.
    /// </summary>
    public void ResetApp()
    {
        PermanentController.ResetController();
        entryPoint.controllers.ResetController();
    }

    // Clears no references: other code still reads this object after it is destroyed, until that of the next scene replaces it.
    protected override void OnDestroyed()
    {
        AppState.Current.Run = false;
        StopAllRoutines();
    }

    public override void ReleaseReferences() { }
}
