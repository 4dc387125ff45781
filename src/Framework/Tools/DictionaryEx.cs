using System.Diagnostics.CodeAnalysis;

namespace Orrin.Framework.Tools;

/// <summary>
/// A dictionary that also keeps its keys in insertion order, in <see cref="mList"/>. Changes through the base class would miss the list.
/// </summary>
public class DictionaryEx<K, V> : Dictionary<K, V> where K : notnull
{
    /// <summary>The keys in insertion order, for reading only.</summary>
    public readonly List<K> mList = [];

    public new V this[K tkey]
    {
        get => base[tkey];
        set
        {
            if (!TryAdd(tkey, value))
                base[tkey] = value;
        }
    }

    public new void Add(K tkey, V tvalue)
    {
        base.Add(tkey, tvalue);
        mList.Add(tkey);
    }

    public new bool TryAdd(K tkey, V tvalue)
    {
        if (!base.TryAdd(tkey, tvalue))
            return false;
        mList.Add(tkey);
        return true;
    }

    public new bool Remove(K tkey) => Remove(tkey, out _);

    public new bool Remove(K tkey, [MaybeNullWhen(false)] out V tvalue) => base.Remove(tkey, out tvalue) && mList.Remove(tkey);

    public new bool ContainsKey(K? tkey) => tkey != null && base.ContainsKey(tkey);

    public new void Clear()
    {
        mList.Clear();
        base.Clear();
    }
}
