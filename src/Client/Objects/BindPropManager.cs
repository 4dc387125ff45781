namespace Orrin.Client.Objects;

/// <summary>Tells who is interested when a property of an object changes.</summary>
public static partial class BindPropManager
{
    /// <summary>Forgets all who listen.</summary>
    public static void Clear() => Unbuilt.Here();
}
