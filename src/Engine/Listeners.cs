using System.Runtime.CompilerServices;

namespace Orrin.Engine;

/// <summary>An owner of event listeners, such as a window or a feature of the player's role. They end together with it.</summary>
public interface IListener
{
    /// <summary>Whether it has ended. Its listeners are then no longer called.</summary>
    bool HasEnded { get; }
}

/// <summary>
/// The listeners of an event, in order. Listeners can be added and removed while the event is raised: a removed one isn't called any more,
/// an added one is called from the next time on. An exception in one is logged, and the others are still called.
/// </summary>
public sealed class Listeners<T>
{
    private readonly List<Entry> _entries = [];

    private sealed class Entry(Action<T> action, IListener? owner)
    {
        public Action<T> Action => action;
        public IListener? Owner => owner;
        public bool WasRemoved { get; set; }
        public bool HasEnded => WasRemoved || owner is { HasEnded: true };
    }

    public int Count => _entries.Count;

    /// <summary>
    /// For a listener that doesn't outlive this list, such as a window that listens to its own buttons. If the method belongs to an
    /// <see cref="IListener"/>, it is no longer called when that has ended.
    /// </summary>
    public void Add(Action<T> action) => _entries.Add(new(action, action.Target as IListener));

    /// <summary>
    /// Adds a listener until its owner ends. Adding the same one again has no effect, so a window can add it each time it opens.
    /// </summary>
    public void Add(IListener owner, Action<T> action)
    {
        _entries.RemoveAll(static entry => entry.HasEnded);
        if (!_entries.Exists(entry => entry.Owner == owner && IsSame(entry.Action, action)))
            _entries.Add(new(action, owner));
    }

    /// <summary>
    /// Whether both call the same method with the same values. A lambda that captures values is a new delegate each time.
    /// </summary>
    private static bool IsSame(Action<T> left, Action<T> right) => left == right
        || (left.Method == right.Method && left.Target is { } leftClosure && right.Target is { } rightClosure
            && leftClosure.GetType().IsDefined(typeof(CompilerGeneratedAttribute), inherit: false)
            && Array.TrueForAll(leftClosure.GetType().GetFields(),
                field => Equals(field.GetValue(leftClosure), field.GetValue(rightClosure))));

    public void Remove(Action<T> action)
    {
        if (_entries.Find(entry => entry.Action == action) is not { } entry)
            return;
        entry.WasRemoved = true;
        _entries.Remove(entry);
    }

    public void Clear()
    {
        _entries.ForEach(static entry => entry.WasRemoved = true);
        _entries.Clear();
    }

    public void Raise(T value)
    {
        using var entries = Snapshot<Entry>.Of(_entries);
        foreach (var entry in entries.Items)
        {
            if (entry.HasEnded)
                continue;
            try
            {
                entry.Action(value);
            }
            catch (Exception error)
            {
                Faults.Report(error, $"Listener {entry.Action.Method.DeclaringType?.Name}.{entry.Action.Method.Name}");
            }
        }
    }
}
