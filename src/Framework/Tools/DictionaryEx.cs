using System.Diagnostics.CodeAnalysis;

namespace Orrin.Framework.Tools;

/// <summary>A map that also knows the order in which its keys came: <see cref="mList"/>. Use it through this type, not as a plain
/// dictionary, or the two part.</summary>
public class DictionaryEx<K, V> : Dictionary<K, V> where K : notnull
{
    /// <summary>The keys, oldest first. Read it by index; the map keeps it.</summary>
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
