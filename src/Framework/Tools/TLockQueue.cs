using System.Diagnostics.CodeAnalysis;
using System.Threading;

namespace Orrin.Framework.Tools;

/// <summary>A first-in-first-out queue that any thread may use.</summary>
public class TLockQueue<T>
{
    private readonly Queue<T> m_queue = new();
    private readonly Lock m_lock = new();

    public int Size()
    {
        lock (m_lock)
            return m_queue.Count;
    }

    public void Enqueue(T value)
    {
        lock (m_lock)
            m_queue.Enqueue(value);
    }

    /// <summary>Takes the oldest item; false at once when there is none.</summary>
    public bool Dequeue([MaybeNullWhen(false)] out T value)
    {
        lock (m_lock)
            return m_queue.TryDequeue(out value);
    }

    public void Clear()
    {
        lock (m_lock)
            m_queue.Clear();
    }
}
