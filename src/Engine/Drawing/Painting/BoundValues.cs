using System.Numerics;
using System.Runtime.InteropServices;

namespace Orrin.Engine.Drawing;

/// <summary>
/// What a shader reads of some <see cref="ShaderValues"/>, with offsets and texture units. Names are looked up only after a change.
/// </summary>
internal sealed class BoundValues
{
    private readonly List<(int Offset, int Size, Vector4 Value)> _vectors = [];
    private readonly List<(int Unit, Texture? Texture)> _textures = [];
    private ShaderText? _shader;
    private ShaderValues? _values;
    private int _version;

    /// <summary>Overwrites values in a material block and its textures.</summary>
    public void Apply(ShaderValues values, ShaderText shader, Span<byte> block, Span<Texture> textures)
    {
        if (values != _values || values.Version != _version || shader != _shader)
            Bind(values, shader);
        foreach (ref readonly var vector in CollectionsMarshal.AsSpan(_vectors))
            ShaderProperty.Write(block[vector.Offset..], vector.Size, vector.Value);
        foreach (var (unit, texture) in CollectionsMarshal.AsSpan(_textures))
            if (texture != null)
                textures[unit] = texture;
    }

    private void Bind(ShaderValues values, ShaderText shader)
    {
        (_values, _version, _shader) = (values, values.Version, shader);
        _vectors.Clear();
        _textures.Clear();
        foreach (ref readonly var property in shader.Properties.AsSpan())
            if (values.TryGet(property.Name, out Vector4 value))
                _vectors.Add((property.Offset, property.Size, value));
        // Samplers of texture arrays can't read plain textures, nor the other way round.
        for (int unit = 0; unit < shader.Samplers.Length; unit++)
            if (values.TryGet(shader.Samplers[unit], out Texture? texture)
                && (texture != null && texture.Layers > 0) == shader.SamplerDefaults[unit].Layers > 0)
                _textures.Add((unit, texture));
    }
}
