using System.Diagnostics.CodeAnalysis;
using System.Threading;

namespace Orrin.Framework.Tools;

/// <summary>A first-in-first-out queue that any thread may use.</summary>
public class TLockQueue<T>
{
    private readonly Queue<T> _queue = new();
    private readonly Lock _lock = new();

    public int Size()
    {
        lock (_lock)
            return _queue.Count;
    }

    public void Enqueue(T value)
    {
        lock (_lock)
            _queue.Enqueue(value);
    }

    /// <summary>Removes the oldest item. Returns false at once if the queue is empty.</summary>
    public bool Dequeue([MaybeNullWhen(false)] out T value)
    {
        lock (_lock)
            return _queue.TryDequeue(out value);
    }

    public void Clear()
    {
        lock (_lock)
            _queue.Clear();
    }
}
