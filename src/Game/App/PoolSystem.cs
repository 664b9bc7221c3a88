/*
 * Spawn takes a free item of the given name or creates one, and records it as lent. Despawn looks
 * up that record to learn the name, then hides the item and puts it on the stack for that name.
 */
using System.Numerics;

namespace Norvel.App;

/// <summary>
/// Lends rows, cards and buttons to lists, and takes them back to use them again. An item's name is its key in the asset catalogue.
/// </summary>
public sealed class PoolSystem : AppSystem
{
    readonly Dictionary<string, Stack<Component>> free = [];
    readonly Dictionary<SceneObject, (string name, Component item)> lent = [];

    public T Spawn<T>(string objectName, SceneObject? inParent = null) where T : class
    {
        var stack = free.GetValueOrDefault(objectName);
        // Free items may have been destroyed meanwhile, so the loop pops until it finds a living
        // one or the stack is empty.
        Component? item = null;
        while (item == null && stack?.TryPop(out var old) == true) item = old.OrNull();
        if (item == null) item = Host.Assets.Create(objectName, inParent ?? Object);
        else item.Object.SetParent(inParent ?? Object);
        // Undoes what the previous borrower may have changed; the position is left for the caller
        // to set.
        item.Rect.Scale = Vector2.One;
        item.Rect.Angles = Vector3.Zero;
        item.Object.Active = true;
        item.Object.SiblingIndex = int.MaxValue;
        lent[item.Object] = (objectName, item);
        return item as T ?? item.Get<T>() ?? throw new InvalidOperationException($"The pool item {objectName} has no {typeof(T).Name}");
    }

    public T Spawn<T>(string objectName, Vector2 inPosition, float inAngle, SceneObject? inParent = null) where T : class
    {
        var item = Spawn<T>(objectName, inParent);
        var rect = (item as Component)!.Rect;
        rect.Position = inPosition;
        rect.Angle = inAngle;
        return item;
    }

    public void Despawn(SceneObject objectTransform)
    {
        // Removing the record first makes a second Despawn of the same object do nothing, so it
        // can't be on the stack twice. A destroyed object loses its record but isn't kept.
        if (!lent.Remove(objectTransform, out var loan) || objectTransform.IsDestroyed) return;
        objectTransform.Active = false;
        objectTransform.SetParent(Object);
        if (!free.TryGetValue(loan.name, out var stack)) free[loan.name] = stack = new Stack<Component>();
        stack.Push(loan.item);
    }

    public override void ReleaseReferences()
    {
        free.Clear();
        lent.Clear();
    }
}
