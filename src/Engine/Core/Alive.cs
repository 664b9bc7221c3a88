using System.Diagnostics.CodeAnalysis;

namespace Norvel.Engine;

/// <summary>What can be destroyed while others still hold it.</summary>
public interface IMortal
{
    bool IsDestroyed { get; }
}

public static class Alive
{
    /// <summary>The one test for presence: neither null nor destroyed. Use it wherever a held object, picture or clip may have gone.</summary>
    public static bool IsAlive([NotNullWhen(true)] this IMortal? inThing) => inThing is { IsDestroyed: false };

    /// <summary>The thing itself while it lives, else null, for use with <c>?.</c> and <c>??</c>.</summary>
    public static T? OrNull<T>(this T? inThing) where T : class, IMortal => inThing.IsAlive() ? inThing : null;
}
