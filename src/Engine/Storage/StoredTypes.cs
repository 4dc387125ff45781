using System.Linq;
using System.Reflection;

namespace Orrin.Engine.Storage;

/// <summary>Finds the class that a stored file names. Only classes of this program are allowed, whatever the file names.</summary>
internal static class StoredTypes
{
    public static string NameOf(Type type) => type.ToString();

    public static Type? Find(string name, Type expected)
    {
        if (name == NameOf(expected))
            return expected;
        return AppDomain.CurrentDomain.GetAssemblies()
            .Where(IsOurs)
            .Prepend(expected.Assembly)
            .Select(assembly => assembly.GetType(name))
            .FirstOrDefault(type => type != null && IsOurs(type.Assembly));
    }

    private static bool IsOurs(Assembly assembly) => assembly.FullName?.StartsWith("Orrin", StringComparison.Ordinal) == true;
}
