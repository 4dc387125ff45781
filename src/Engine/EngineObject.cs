using System.Runtime.CompilerServices;

namespace Orrin.Engine;

/// <summary>
/// Base of everything that can be destroyed while others still hold it: nodes, components, assets and bundles.
/// A destroyed object compares equal to null, so a late callback needs one test only. The null operators of C# skip that comparison;
/// use <see cref="EngineObjectExtensions.OrNull"/> before them.
/// </summary>
public abstract class EngineObject : IListener
{
    private protected EngineObject(string name) => Name = name;

    public string Name { get; set; }

    public bool IsDestroyed { get; private protected set; }

    bool IListener.HasEnded => HasEnded;

    /// <summary>Nodes and components below a destroyed node have ended with it, even before they are destroyed themselves.</summary>
    internal virtual bool HasEnded => IsDestroyed;

    public static bool operator ==(EngineObject? left, EngineObject? right)
    {
        if (ReferenceEquals(left, right))
            return true;
        if (left is null)
            return right!.IsDestroyed;
        return right is null && left.IsDestroyed;
    }

    public static bool operator !=(EngineObject? left, EngineObject? right) => !(left == right);

    /// <summary>Compares the identity, so that a map still finds the entry of an object that was destroyed.</summary>
    public sealed override bool Equals(object? other) => ReferenceEquals(this, other);

    public sealed override int GetHashCode() => RuntimeHelpers.GetHashCode(this);

    public override string ToString() => $"{GetType().Name} \"{Name}\"";
}

public static class EngineObjectExtensions
{
    /// <summary>Turns a destroyed object into a real null, after which <c>?.</c>, <c>??</c> and patterns are safe.</summary>
    public static T? OrNull<T>(this T? candidate) where T : EngineObject => candidate is null || candidate.IsDestroyed ? null : candidate;
}

/// <summary>Marks an interface that engine objects implement. The analyzer then checks null tests on it, too.</summary>
[AttributeUsage(AttributeTargets.Interface)]
public sealed class EngineInterfaceAttribute : Attribute;

/// <summary>Marks a member that returns a living object or a real null, so that <c>?.</c>, <c>??</c> and patterns may follow it.</summary>
[AttributeUsage(AttributeTargets.Method | AttributeTargets.Property)]
public sealed class LiveResultAttribute : Attribute;
