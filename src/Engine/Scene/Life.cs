using System.Reflection;

namespace Norvel.Engine;

/// <summary>Calls the components' methods in each frame. Only components that override a method are visited for it.</summary>
sealed class Life
{
    sealed record Moments(bool Update, bool Late);

    readonly GameHost host;
    readonly Dictionary<Type, Moments> moments = [];
    readonly VisitList updates = new(), lates = new();
    readonly List<Component> starting = [];

    public Life(GameHost inHost) => host = inHost;

    public bool HasUpdates => updates.Count > 0 || lates.Count > 0;
    public bool HasStarts => starting.Count > 0;

    public void Enabled(Component inComponent)
    {
        if (!inComponent.IsStarted) starting.Add(inComponent);
        else Join(inComponent);
    }

    public void Disabled(Component inComponent)
    {
        updates.Remove(inComponent);
        lates.Remove(inComponent);
        starting.Remove(inComponent);
    }

    void Join(Component inComponent)
    {
        var type = inComponent.GetType();
        if (!moments.TryGetValue(type, out var calls))
            moments[type] = calls = new Moments(Overrides(type, nameof(Component.OnUpdate)), Overrides(type, nameof(Component.OnLateUpdate)));
        if (calls.Update) updates.Add(inComponent);
        if (calls.Late) lates.Add(inComponent);
    }

    static bool Overrides(Type inType, string inMethod) =>
        inType.GetMethod(inMethod, BindingFlags.Instance | BindingFlags.NonPublic | BindingFlags.Public)!.DeclaringType != typeof(Component);

    /// <summary>Calls OnStart of the waiting components, in the order in which they were enabled. Returns true when there were any.</summary>
    public bool RunStarts()
    {
        if (starting.Count == 0) return false;
        var batch = starting.ToArray();
        starting.Clear();
        foreach (var component in batch)
        {
            if (!component.IsRunning || component.IsStarted) continue;
            component.IsStarted = true;
            host.Guard(static c => c.OnStart(), component);
            if (component.IsRunning) Join(component);
        }
        return true;
    }

    public void RunUpdates() => updates.Visit(host, static c => c.OnUpdate());
    public void RunLates() => lates.Visit(host, static c => c.OnLateUpdate());

    /// <summary>
    /// Keeps the order in which components were added, and allows changes during a visit. A
    /// component that is added meanwhile is visited from the next frame on.
    /// </summary>
    sealed class VisitList
    {
        readonly List<Component?> members = [];
        int gaps;

        public int Count => members.Count - gaps;

        public void Add(Component inComponent)
        {
            if (!members.Contains(inComponent)) members.Add(inComponent);
        }

        public void Remove(Component inComponent)
        {
            var index = members.IndexOf(inComponent);
            if (index < 0) return;
            members[index] = null;
            gaps++;
        }

        public void Visit(GameHost inHost, Action<Component> inCall)
        {
            var count = members.Count;
            for (var i = 0; i < count; i++)
                if (members[i] is { } component) inHost.Guard(inCall, component);
            if (gaps == 0) return;
            members.RemoveAll(static m => m == null);
            gaps = 0;
        }
    }
}
