namespace Orrin.Client.Objects;

/// <summary>
/// What a kind of object does when one of its properties changes, as a table in the order in which all are called when the object comes. An
/// error of one handler is logged, and the others still run.
/// </summary>
public sealed class PropertyHandlers<T> where T : CGameObject
{
    private readonly (string Property, Action<T, string> Handle)[] _all;
    private readonly Dictionary<string, Action<T, string>> _byProperty = [];

    /// <param name="all">Handlers get the name of the property, and an empty one when the object comes.</param>
    public PropertyHandlers(params (string Property, Action<T, string> Handle)[] all)
    {
        _all = all;
        foreach (var (property, handle) in all)
            _byProperty.Add(property, handle);
    }

    /// <summary>Properties without a handler are nothing to this kind.</summary>
    public void Call(T obj, string? property)
    {
        if (property != null && _byProperty.TryGetValue(property, out var handle))
            Run(handle, obj, property, property);
    }

    public void CallAll(T obj)
    {
        foreach (var (property, handle) in _all)
            Run(handle, obj, "", property);
    }

    private static void Run(Action<T, string> handle, T obj, string argument, string property)
    {
        try
        {
            handle(obj, argument);
        }
        catch (Exception error)
        {
            Faults.Report(error, $"{property} of {obj}");
        }
    }
}
