namespace Orrin.Engine;

/// <summary>All component classes by name.</summary>
public static class ComponentTypes
{
    private static readonly NamedTypes s_types = new(typeof(Component));

    public static Type? Find(string className) => s_types.Find(className);
}
