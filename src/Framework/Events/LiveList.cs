using Orrin.Framework.Tools;

namespace Orrin.Framework.Events;

/// <summary>A list that may change during an enumeration. An entry added meanwhile is still visited, a removed one no longer.</summary>
public sealed class LiveList<T> where T : class
{
    private readonly List<T?> _entries = [];
    private int _enumerations;
    private bool _hasGaps;

    public void Add(T entry) => _entries.Add(entry);

    /// <summary>Removes the first equal entry.</summary>
    public void Remove(T entry) => Remove(entry.Equals);

    /// <summary>Removes the first entry that matches.</summary>
    public void Remove(Predicate<T> match)
    {
        int index = _entries.FindIndex(entry => entry != null && match(entry));
        if (index < 0)
            return;

        if (_enumerations == 0)
        {
            _entries.RemoveAt(index);
            return;
        }
        _entries[index] = null;
        _hasGaps = true;
    }

    /// <summary>Calls the action for each entry. An exception in one call is logged and doesn't stop the others.</summary>
    public void ForEach<TArg>(TArg arg, Action<T, TArg> action)
    {
        foreach (T entry in this)
        {
            try
            {
                action(entry, arg);
            }
            catch (Exception exception)
            {
                LogSystem.LogError(exception);
            }
        }
    }

    public Enumerator GetEnumerator() => new(this);

    private void EndEnumeration()
    {
        if (--_enumerations > 0 || !_hasGaps)
            return;
        _entries.RemoveAll(entry => entry == null);
        _hasGaps = false;
    }

    public struct Enumerator : IDisposable
    {
        private readonly LiveList<T> _list;
        private int _next;

        internal Enumerator(LiveList<T> list)
        {
            _list = list;
            _list._enumerations++;
        }

        public T Current { get; private set; } = null!;

        public bool MoveNext()
        {
            while (_next < _list._entries.Count)
            {
                if (_list._entries[_next++] is not { } entry)
                    continue;
                Current = entry;
                return true;
            }
            return false;
        }

        public readonly void Dispose() => _list.EndEnumeration();
    }
}
