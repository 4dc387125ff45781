using System.Runtime.CompilerServices;

namespace Orrin.Engine;

/// <summary>
/// Whoever hears of things as long as he lasts: every component, and so every window; every feature of the player's role.
/// </summary>
public interface IListener
{
    /// <summary>From now on it hears nothing more.</summary>
    bool HasEnded { get; }
}

/// <summary>
/// Whoever wants to hear of one thing, in order. Listeners may come and go while it is told: who has left isn't called any more, and who
/// has joined is called from the next time on. An error in one is logged and stops nobody else.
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
    /// For who lasts no longer than this list, as a window and its buttons. A method of a listener that has ended isn't called either.
    /// </summary>
    public void Add(Action<T> action) => _entries.Add(new(action, action.Target as IListener));

    /// <summary>
    /// Calls back until the owner has ended; nobody has to remove it. Joining twice counts once, so a window may join at each opening.
    /// </summary>
    public void Add(IListener owner, Action<T> action)
    {
        _entries.RemoveAll(static entry => entry.HasEnded);
        if (!_entries.Exists(entry => entry.Owner == owner && IsSame(entry.Action, action)))
            _entries.Add(new(action, owner));
    }

    /// <summary>Whether both do the same with the same: a lambda that has caught something is a new one each time.</summary>
    private static bool IsSame(Action<T> one, Action<T> other) => one == other
        || (one.Method == other.Method && one.Target is { } caught && other.Target is { } alike
            && caught.GetType().IsDefined(typeof(CompilerGeneratedAttribute), inherit: false)
            && Array.TrueForAll(caught.GetType().GetFields(), field => Equals(field.GetValue(caught), field.GetValue(alike))));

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
