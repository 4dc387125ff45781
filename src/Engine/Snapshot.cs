using System.Buffers;

namespace Orrin.Engine;

/// <summary>A borrowed copy of a list, for walks during which the list may change.</summary>
internal readonly ref struct Snapshot<T> where T : class
{
    private readonly T[] _items;
    private readonly int _count;

    private Snapshot(List<T> list)
    {
        _count = list.Count;
        _items = _count == 0 ? [] : ArrayPool<T>.Shared.Rent(_count);
        list.CopyTo(_items);
    }

    public ReadOnlySpan<T> Items => _items.AsSpan(0, _count);

    public static Snapshot<T> Of(List<T> list) => new(list);

    public void Dispose()
    {
        if (_count > 0)
            ArrayPool<T>.Shared.Return(_items, clearArray: true);
    }
}
