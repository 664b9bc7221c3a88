/*
 * Keeps one instance in AppState, and the static methods pass their calls on to the system
 * registry of that instance. Initialize registers the systems found on its object and Assign
 * prepares them, each once however many scenes call it. Without an instance, calls do nothing and
 * lookups return null or false.
 */
namespace Norvel.App;

/// <summary>Holds the systems and records that outlive every scene. The first object of this kind stays; any later one destroys itself.</summary>
public sealed class PermanentController : SceneBehaviour
{
    readonly SystemRegistry systems = new();
    bool isInitialized, isAssigned;

    public ModelHolder models = null!;

    static PermanentController? Instance => AppState.Current.Permanent.OrNull();

    protected override void OnCreated()
    {
        if (Instance != null)
        {
            // The later object leaves before it replaces the stored instance, so the systems and
            // models of the first stay in use.
            Object.Destroy();
            return;
        }
        AppState.Current.Permanent = this;
        Object.SurviveSceneChanges();
    }

    public static ModelHolder? GetModels() => Instance?.models;

    public static void Initialize()
    {
        // The pattern fails both when there is no instance and when it is already initialised. The
        // flag is set before Register, so a nested call returns here too.
        if (Instance is not { isInitialized: false } instance) return;
        instance.isInitialized = true;
        instance.systems.Register(instance.Object);
    }

    public static void Assign()
    {
        if (Instance is not { isAssigned: false } instance) return;
        instance.isAssigned = true;
        instance.systems.Assign();
    }

    public static void Tick() => Instance?.systems.Tick(Instance.Host);
    public static void StartController() => Instance?.systems.ForEach(static s => s.StartSystem());
    public static void Pause() => Instance?.systems.ForEach(static s => s.PauseSystem());
    public static void Resume() => Instance?.systems.ForEach(static s => s.ResumeSystem());
    public static void ResetController() => Instance?.systems.ForEach(static s => s.ResetSystem());

    public static T? GetSystem<T>() where T : AppSystem => Instance?.systems.Get<T>();
    public static T? FindSystem<T>() where T : class => Instance?.systems.Find<T>();
    internal static SceneBehaviour? Find(Type inType) => Instance?.systems.Find(inType);
    /// <summary>
    /// Without an instance the lookup gives null, which the comparison turns into false.
    /// </summary>
    public static bool HasSystem<T>() where T : AppSystem => Instance?.systems.Has<T>() == true;

    public override void ReleaseReferences() { }
}
