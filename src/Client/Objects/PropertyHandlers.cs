namespace Orrin.Client.Objects;

/// <summary>
/// The handlers for properties of a kind of object. When an object appears, they are all called in order. If one throws, this is
/// logged and the others still run.
/// </summary>
public sealed class PropertyHandlers<T> where T : CGameObject
{
    private readonly (string Property, Action<T, string> Handle)[] _all;
    private readonly Dictionary<string, Action<T, string>> _byProperty = [];

    /// <param name="all">Handlers get the name of the property. It is empty when the object has just appeared.</param>
    public PropertyHandlers(params (string Property, Action<T, string> Handle)[] all)
    {
        _all = all;
        foreach (var (property, handle) in all)
            _byProperty.Add(property, handle);
    }

    /// <summary>Properties without a handler are ignored.</summary>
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
