using Orrin.Framework.Tools;

namespace Orrin.Framework.Events;

/// <summary>
/// A list that may change while it is walked: what joins during a walk is still visited, what leaves is not visited any more.
/// </summary>
public sealed class LiveList<T> where T : class
{
    private readonly List<T?> _entries = [];
    private int _walks;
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

        if (_walks == 0)
        {
            _entries.RemoveAt(index);
            return;
        }
        _entries[index] = null;
        _hasGaps = true;
    }

    /// <summary>Brings news to each entry in turn. One that fails is logged, and the others still hear.</summary>
    public void Tell<TNews>(TNews news, Action<T, TNews> tell)
    {
        foreach (T entry in this)
        {
            try
            {
                tell(entry, news);
            }
            catch (Exception exception)
            {
                LogSystem.LogError(exception);
            }
        }
    }

    public Enumerator GetEnumerator() => new(this);

    private void EndWalk()
    {
        if (--_walks > 0 || !_hasGaps)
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
            _list._walks++;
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

        public readonly void Dispose() => _list.EndWalk();
    }
}
