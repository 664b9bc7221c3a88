namespace Norvel.Engine;

/// <summary>A node of a scene: a rectangle with a name, ordered children and components.</summary>
public sealed class SceneObject : IMortal
{
    readonly List<Component> components = [];
    // The array is replaced on every change, so that a loop over the children may move or destroy them.
    SceneObject[] children = [];
    bool active = true;
    internal bool IsLive;
    internal Scene? RootScene;

    internal SceneObject(GameHost inHost, string inName)
    {
        Host = inHost;
        Name = inName;
        Rect = new RectTransform(this);
    }

    public GameHost Host { get; }
    public string Name { get; set; }
    public string Tag { get; set; } = "Untagged";
    public RectTransform Rect { get; }
    public SceneObject? Parent { get; private set; }
    public IReadOnlyList<SceneObject> Children => children;
    internal SceneObject[] ChildArray => children;
    internal List<Component> ComponentList => components;
    public bool IsDestroyed { get; private set; }
    public bool ActiveInTree { get; private set; }
    public Scene? Scene => Root.RootScene;
    public SceneObject Root { get { var o = this; while (o.Parent != null) o = o.Parent; return o; } }

    /// <summary>Whether the object itself is active. All its parents must be active, too: see <see cref="ActiveInTree"/>.</summary>
    public bool Active
    {
        get => active;
        set
        {
            if (active == value) return;
            active = value;
            if (IsLive) RefreshActive(Parent?.ActiveInTree ?? true);
        }
    }

    public int SiblingIndex
    {
        get => Array.IndexOf(Siblings, this);
        set
        {
            var list = Siblings.ToList();
            if (!list.Remove(this)) return;
            list.Insert(Math.Clamp(value, 0, list.Count), this);
            SetSiblings([.. list]);
            Host.Display.StructureChanged();
            Rect.Redraw();
        }
    }

    SceneObject[] Siblings => Parent?.children ?? RootScene?.RootArray ?? [];

    void SetSiblings(SceneObject[] inOrder)
    {
        if (Parent != null) Parent.children = inOrder;
        else if (RootScene != null) RootScene.RootArray = inOrder;
    }

    /// <summary>Makes the object the last child of a new parent or, with null, a root of its scene.</summary>
    /// <param name="inKeepPlace">Whether to keep the place on the screen instead of the values of the rectangle.</param>
    public void SetParent(SceneObject? inParent, bool inKeepPlace = false)
    {
        if (inParent == Parent && (Parent != null || RootScene != null)) return;
        for (var o = inParent; o != null; o = o.Parent)
            if (o == this) throw new InvalidOperationException($"{Name} cannot become a child of its own descendant {inParent!.Name}");
        var place = inKeepPlace ? Rect.CapturePlace() : default;
        var scene = Scene;
        Detach();
        if (inParent != null) { Parent = inParent; inParent.children = [.. inParent.children, this]; }
        else { RootScene = scene ?? Host.Scenes.Active; RootScene.RootArray = [.. RootScene.RootArray, this]; }
        Rect.MarkDirty();
        if (inKeepPlace) Rect.RestorePlace(place);
        Host.Display.StructureChanged();
        if (IsLive) RefreshActive(Parent?.ActiveInTree ?? true);
        else Joined();
    }

    // The new objects of a layout become active together when the layout returns. An object created outside of a layout becomes active at once.
    void Joined()
    {
        if (Parent is { IsLive: false }) return;
        if (Host.IsBuilding) Host.Built(this);
        else GoLive();
    }

    internal void AttachToScene(Scene inScene)
    {
        Detach();
        RootScene = inScene;
        inScene.RootArray = [.. inScene.RootArray, this];
        Rect.MarkDirty();
        Host.Display.StructureChanged();
        if (!IsLive) Joined();
    }

    void Detach()
    {
        if (Parent != null) Parent.children = [.. Parent.children.Where(c => c != this)];
        else if (RootScene != null) RootScene.RootArray = [.. RootScene.RootArray.Where(c => c != this)];
        Parent = null;
        RootScene = null;
    }

    /// <summary>Keeps the object and all below it when scenes change.</summary>
    public void SurviveSceneChanges()
    {
        AttachToScene(Host.Scenes.Permanent);
        if (IsLive) RefreshActive(true);
    }

    public T Add<T>() where T : Component, new() => Add(new T());

    public T Add<T>(T inComponent) where T : Component
    {
        inComponent.Object = this;
        components.Add(inComponent);
        if (inComponent is Graphic or Canvas or CanvasGroup or ClipArea) Host.Display.StructureChanged();
        if (IsLive)
        {
            inComponent.Create();
            inComponent.Refresh(ActiveInTree);
        }
        return inComponent;
    }

    public SceneObject AddChild(string inName)
    {
        var child = new SceneObject(Host, inName);
        child.SetParent(this);
        return child;
    }

    public T? Get<T>() where T : class
    {
        foreach (var component in components)
            if (component is T wanted && !component.IsDestroyed) return wanted;
        return null;
    }

    /// <summary>Returns the nearest component of this type, from this object upwards through its parents.</summary>
    public T? GetUpwards<T>() where T : class
    {
        for (var o = this; o != null; o = o.Parent)
            if (o.Get<T>() is { } found) return found;
        return null;
    }

    /// <summary>
    /// Returns the components of this object, then those of its descendants in drawing order. Inactive objects are included only on request.
    /// </summary>
    public IEnumerable<T> GetAll<T>(bool inInactive = false) where T : class
    {
        if (!inInactive && !ActiveInTree) yield break;
        foreach (var component in components.ToArray())
            if (component is T wanted && !component.IsDestroyed) yield return wanted;
        foreach (var child in children)
            foreach (var found in child.GetAll<T>(inInactive)) yield return found;
    }

    public SceneObject? Find(string inName)
    {
        if (Name == inName) return this;
        foreach (var child in children)
            if (child.Find(inName) is { } found) return found;
        return null;
    }

    /// <summary>Whether this is the other object or one of its descendants.</summary>
    public bool IsWithin(SceneObject inTop)
    {
        var o = this;
        while (o != null && o != inTop) o = o.Parent;
        return o != null;
    }

    /// <summary>
    /// Runs the destruction handlers of the whole tree, then removes it from the scene. The objects can still be read, but count as destroyed.
    /// </summary>
    public void Destroy()
    {
        if (IsDestroyed) return;
        RunDestruction();
        MarkDestroyed();
        Detach();
        Host.Display.StructureChanged();
    }

    public void DestroyChildren()
    {
        foreach (var child in children) child.Destroy();
    }

    internal void GoLive()
    {
        CreateTree();
        if (!IsDestroyed) RefreshActive(Parent?.ActiveInTree ?? true);
    }

    void CreateTree()
    {
        if (IsDestroyed) return;
        IsLive = true;
        for (var i = 0; i < components.Count && !IsDestroyed; i++) components[i].Create();
        foreach (var child in children)
            if (!IsDestroyed) child.CreateTree();
    }

    void RefreshActive(bool inParentActive)
    {
        var now = active && inParentActive && !IsDestroyed;
        var changed = now != ActiveInTree;
        ActiveInTree = now;
        if (changed)
        {
            Host.Display.StructureChanged();
            if (!now) Host.Routines.StopAll(this);
        }
        for (var i = 0; i < components.Count; i++) components[i].Refresh(ActiveInTree);
        foreach (var child in children)
            if (child.IsLive && (changed || child.ActiveInTree != (child.active && now))) child.RefreshActive(ActiveInTree);
    }

    internal void RunDestruction()
    {
        foreach (var component in components.ToArray())
        {
            if (component.IsDestroyed || !component.IsCreated) continue;
            component.Refresh(false);
            Host.Guard(static c => c.OnDestroyed(), component);
            component.IsCreated = false;
        }
        Host.Routines.StopAll(this);
        foreach (var child in children) child.RunDestruction();
    }

    internal void MarkDestroyed()
    {
        IsDestroyed = true;
        ActiveInTree = false;
        foreach (var component in components) component.IsDestroyed = true;
        foreach (var child in children) child.MarkDestroyed();
    }

    /// <summary>Removes one component; the object stays.</summary>
    public void Remove(Component inComponent)
    {
        if (!components.Remove(inComponent)) return;
        if (inComponent.IsCreated)
        {
            inComponent.Refresh(false);
            Host.Guard(static c => c.OnDestroyed(), inComponent);
        }
        inComponent.IsDestroyed = true;
        Host.Routines.StopAll(inComponent);
        Host.Display.StructureChanged();
    }

    public override string ToString() => Name;
}
