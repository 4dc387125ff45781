using System.Reflection;

namespace Orrin.Client.Util;

/// <summary>Finds the objects of a type that are in static fields of its assembly, so that they needn't be registered.</summary>
internal static class StaticFields
{
    public static IEnumerable<T> ValuesOf<T>() => typeof(T).Assembly.GetTypes()
        .Where(static type => !type.ContainsGenericParameters)
        .SelectMany(
            static type => type.GetFields(BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly))
        .Where(static field => field.FieldType == typeof(T))
        .Select(static field => field.GetValue(null))
        .OfType<T>();
}
