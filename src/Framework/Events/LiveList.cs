using Orrin.Framework.Tools;

namespace Orrin.Framework.Events;

/// <summary>
/// A list that may change while it is walked: what joins during a walk is still visited, what leaves is not visited any more.
/// </summary>
public sealed class LiveList<T> where T : class
{
    private readonly List<T?> m_entries = [];
    private int m_walks;
    private bool m_hasGaps;

    public void Add(T entry) => m_entries.Add(entry);

    /// <summary>Removes the first equal entry.</summary>
    public void Remove(T entry) => Remove(entry.Equals);

    /// <summary>Removes the first entry that matches.</summary>
    public void Remove(Predicate<T> match)
    {
        int index = m_entries.FindIndex(entry => entry != null && match(entry));
        if (index < 0)
            return;

        if (m_walks == 0)
        {
            m_entries.RemoveAt(index);
            return;
        }
        m_entries[index] = null;
        m_hasGaps = true;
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
        if (--m_walks > 0 || !m_hasGaps)
            return;
        m_entries.RemoveAll(entry => entry == null);
        m_hasGaps = false;
    }

    public struct Enumerator : IDisposable
    {
        private readonly LiveList<T> m_list;
        private int m_next;

        internal Enumerator(LiveList<T> list)
        {
            m_list = list;
            m_list.m_walks++;
        }

        public T Current { get; private set; } = null!;

        public bool MoveNext()
        {
            while (m_next < m_list.m_entries.Count)
            {
                if (m_list.m_entries[m_next++] is not { } entry)
                    continue;
                Current = entry;
                return true;
            }
            return false;
        }

        public readonly void Dispose() => m_list.EndWalk();
    }
}
