using System.Diagnostics.CodeAnalysis;

namespace Norvel.Engine;

/// <summary>An object that can be destroyed while other code still has a reference to it.</summary>
public interface IMortal
{
    bool IsDestroyed { get; }
}

public static class Alive
{
    /// <summary>
    /// True when the object is neither null nor destroyed. Use it wherever a stored object, picture or clip may have been destroyed meanwhile.
    /// </summary>
    public static bool IsAlive([NotNullWhen(true)] this IMortal? inThing) => inThing is { IsDestroyed: false };

    /// <summary>Returns the object, or null when it was destroyed, for use with <c>?.</c> and <c>??</c>.</summary>
    public static T? OrNull<T>(this T? inThing) where T : class, IMortal => inThing.IsAlive() ? inThing : null;
}
