using System.Collections.Concurrent;
using System.Numerics;

namespace Orrin.Engine.Drawing;

/// <summary>Values for shaders by name. Numbers and colours are kept as vectors.</summary>
public sealed class ShaderValues
{
    private static readonly ConcurrentDictionary<(string Name, int Row), string> s_rowNames = [];

    private readonly Dictionary<string, Vector4> _vectors = [];
    private readonly Dictionary<string, Texture?> _textures = [];
    private BoundValues? _bound;

    public bool IsEmpty => _vectors.Count == 0 && _textures.Count == 0;

    /// <summary>Counts up with every change.</summary>
    internal int Version { get; private set; }

    public bool Has(string name) => _vectors.ContainsKey(name) || _textures.ContainsKey(name);

    public void Set(string name, float value) => Set(name, new Vector4(value, 0, 0, 0));

    public void Set(string name, Color value) => Set(name, value.ToVector());

    public void Set(string name, Vector4 value)
    {
        if (_vectors.TryGetValue(name, out var old) && old == value)
            return;
        _vectors[name] = value;
        Version++;
    }

    public void Set(string name, in Matrix4x4 value)
    {
        for (int row = 0; row < 4; row++)
            Set(RowName(name, row), new Vector4(value[row, 0], value[row, 1], value[row, 2], value[row, 3]));
    }

    public void Set(string name, Texture? value)
    {
        if (_textures.TryGetValue(name, out var old) && ReferenceEquals(old, value))
            return;
        _textures[name] = value;
        Version++;
    }

    /// <summary>Removes a number, colour or texture, so that it no longer overrides others.</summary>
    public void Remove(string name)
    {
        if (_vectors.Remove(name) | _textures.Remove(name))
            Version++;
    }

    public void Clear()
    {
        if (IsEmpty)
            return;
        _vectors.Clear();
        _textures.Clear();
        Version++;
    }

    public bool TryGet(string name, out Vector4 value) => _vectors.TryGetValue(name, out value);

    public bool TryGet(string name, out Texture? value) => _textures.TryGetValue(name, out value);

    /// <summary>
    /// A matrix is kept as four vectors; the first has its name. The others' names are made once, since matrices may change in every frame.
    /// </summary>
    internal static string RowName(string name, int row) =>
        row == 0 ? name : s_rowNames.GetOrAdd((name, row), static row => $"{row.Name}[{row.Row}]");

    /// <inheritdoc cref="BoundValues.Apply"/>
    internal void Apply(ShaderText shader, Span<byte> block, Span<Texture> textures) =>
        (_bound ??= new()).Apply(this, shader, block, textures);

    internal void CopyFrom(ShaderValues other)
    {
        _vectors.Clear();
        _textures.Clear();
        foreach (var (name, value) in other._vectors)
            _vectors[name] = value;
        foreach (var (name, value) in other._textures)
            _textures[name] = value;
        Version++;
    }
}
