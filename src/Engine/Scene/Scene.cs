/*
 * Holds the root objects of a scene and searches their trees in array order, so the first match in
 * that order wins.
 */
namespace Norvel.Engine;

/// <summary>A set of root objects that are loaded and destroyed together.</summary>
public sealed class Scene
{
    internal SceneObject[] RootArray = [];

    internal Scene(string inName) => Name = inName;

    public string Name { get; }
    public bool IsLoaded { get; internal set; }

    public IEnumerable<T> GetAll<T>(bool inInactive = false) where T : class => RootArray.SelectMany(r => r.GetAll<T>(inInactive));
    /// <summary>
    /// Inactive objects are skipped here, whereas Find looks through them too.
    /// </summary>
    public T? Get<T>() where T : class => GetAll<T>().FirstOrDefault();
    public SceneObject? Find(string inName) => RootArray.Select(r => r.Find(inName)).FirstOrDefault(o => o != null);
}
