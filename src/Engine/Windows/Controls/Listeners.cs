namespace Orrin.Engine.Windows;

/// <summary>Whoever wants to hear of one thing, in order. An error in one is logged and stops nobody else.</summary>
public sealed class Listeners<T>
{
    private readonly List<Action<T>> _actions = [];

    public int Count => _actions.Count;

    public void Add(Action<T> action) => _actions.Add(action);

    public void Remove(Action<T> action) => _actions.Remove(action);

    public void Clear() => _actions.Clear();

    public void Raise(T value)
    {
        using var actions = Snapshot<Action<T>>.Of(_actions);
        foreach (var action in actions.Items)
        {
            try
            {
                action(value);
            }
            catch (Exception error)
            {
                Faults.Report(error, "listener of a window");
            }
        }
    }
}
