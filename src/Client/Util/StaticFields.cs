using System.Reflection;

namespace Orrin.Client.Util;

/// <summary>Finds what classes declare in static fields of their own, so that nothing has to list it.</summary>
internal static class StaticFields
{
    public static IEnumerable<T> ValuesOf<T>() => typeof(T).Assembly.GetTypes()
        .Where(static type => !type.ContainsGenericParameters)
        .SelectMany(
            static type => type.GetFields(BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly))
        .Where(static one => one.FieldType == typeof(T))
        .Select(static one => one.GetValue(null))
        .OfType<T>();
}
