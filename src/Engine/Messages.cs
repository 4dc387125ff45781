using System.Reflection;

namespace Orrin.Engine;

/// <summary>Calls methods by name, such as those that layouts and clip events name.</summary>
public static class Messages
{
    private static readonly Dictionary<(Type, string), Receiver?> s_methods = [];

    /// <summary>
    /// Calls a public method of a component, which takes the argument or nothing. Returns false if there is none. An exception in it is
    /// logged.
    /// </summary>
    public static bool Call(Component target, string method, object? argument = null)
    {
        if (Find(target.GetType(), method) is not { } found)
            return false;
        try
        {
            _ = found.TakesArgument ? found.Method.Invoke(target, argument) : found.Method.Invoke(target);
        }
        catch (Exception error)
        {
            Faults.Report(error, $"{target.GetType().Name}.{method} on {target.Node.Path}");
        }

        return true;
    }

    private static Receiver? Find(Type type, string name)
    {
        if (s_methods.TryGetValue((type, name), out var known))
            return known;
        MethodInfo? found = null;
        foreach (var method in type.GetMethods(BindingFlags.Instance | BindingFlags.Public))
            if (method.Name == name && method.GetParameters().Length <= 1 && (found == null || method.GetParameters().Length == 1))
                found = method;
        return s_methods[(type, name)] = found == null ? null : new(MethodInvoker.Create(found), found.GetParameters().Length == 1);
    }

    private sealed record Receiver(MethodInvoker Method, bool TakesArgument);
}
