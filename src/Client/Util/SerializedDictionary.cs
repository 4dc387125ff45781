namespace Orrin.Client.Util;

/// <summary>A dictionary for components and assets, which keeps the order of its entries.</summary>
public abstract class SerializedDictionary<TKey, TValue> : OrderedDictionary<TKey, TValue>
    where TKey : notnull
{
    /// <summary>Throws if the key is missing.</summary>
    public TValue GetValue(TKey key) =>
        TryGetValue(key, out TValue? value) ? value : throw new KeyNotFoundException("No value was found for the given key");

    public Dictionary<TKey, TValue> ToDictionary() => this.ToDictionary(pair => pair.Key, pair => pair.Value);
}

public sealed class DictionaryOfStringAndInt : SerializedDictionary<string, int>;

public sealed class DictionaryOfStringAndSprite : SerializedDictionary<string, Sprite>;
