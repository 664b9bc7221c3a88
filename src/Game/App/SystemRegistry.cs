namespace Norvel.App;

/// <summary>The systems by their concrete type, in the order in which they were registered.</summary>
sealed class SystemRegistry
{
    readonly Dictionary<Type, AppSystem> byType = [];
    readonly List<AppSystem> order = [];
    readonly List<ITick> ticking = [];

    public T? Get<T>() where T : AppSystem => byType.GetValueOrDefault(typeof(T)) as T;
    public AppSystem? Find(Type inType) => byType.GetValueOrDefault(inType);
    public bool Has<T>() where T : AppSystem => byType.ContainsKey(typeof(T));

    /// <summary>Returns the system that implements this interface. It is called in many frames, so it allocates no memory.</summary>
    public T? Find<T>() where T : class
    {
        foreach (var system in order)
            if (system is T found) return found;
        return null;
    }

    /// <summary>Registers the systems that are direct children of a controller's object.</summary>
    public void Register(SceneObject inController)
    {
        foreach (var child in inController.Children)
        {
            if (child.Get<AppSystem>() is not { } system)
            {
                inController.Host.Log.Warning(child.Name + " must inherit from AppSystem");
                continue;
            }
            if (!byType.TryAdd(system.GetType(), system))
                throw new InvalidOperationException($"{inController.Name} holds two systems of the type {system.GetType().Name}");
            order.Add(system);
            system.Initialize();
            if (system is ITick tick) ticking.Add(tick);
        }
    }

    /// <summary>
    /// Adds the systems of an additive scene, and calls Initialize, Assign and the first Tick of each.
    /// If a type is registered already, searches still find the earlier system.
    /// </summary>
    public void Join(IEnumerable<AppSystem> inSystems)
    {
        foreach (var system in inSystems)
        {
            if (byType.TryAdd(system.GetType(), system)) order.Add(system);
            system.Initialize();
            (system as IAssignable)?.Assign();
            if (system is not ITick tick) continue;
            ticking.Add(tick);
            tick.Tick();
        }
    }

    public void ForEach(Action<AppSystem> inCall)
    {
        foreach (var system in order.ToArray()) inCall(system);
    }

    public void Assign()
    {
        foreach (var system in order.ToArray())
            if (system is IAssignable assignable) assignable.Assign();
    }

    public void Tick(GameHost inHost)
    {
        for (var i = 0; i < ticking.Count; i++) inHost.Guard(static t => t.Tick(), ticking[i]);
    }

    public void ClearNull()
    {
        foreach (var system in order.Where(static s => !s.IsAlive()).ToArray())
        {
            order.Remove(system);
            if (byType.GetValueOrDefault(system.GetType()) == system) byType.Remove(system.GetType());
        }
        ticking.RemoveAll(static t => t is AppSystem { IsDestroyed: true });
    }
}
