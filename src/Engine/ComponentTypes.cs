namespace Orrin.Engine;

/// <summary>Finds component classes by their short names.</summary>
public static class ComponentTypes
{
    private static readonly NamedTypes s_types = new(typeof(Component));

    public static Type? Find(string className) => s_types.Find(className);
}
