using System.Numerics;
using Orrin.Engine.Drawing;

namespace Orrin.Engine.Assets;

/// <summary>A material as it is stored in a bundle.</summary>
public sealed class StoredMaterial
{
    public string Shader { get; set; } = "";

    /// <summary>The position in the drawing order; -1 uses that of the shader.</summary>
    public int Queue { get; set; } = -1;

    /// <summary>Numbers, colours and vectors.</summary>
    public Dictionary<string, Vector4> Values { get; set; } = [];

    public Dictionary<string, Texture?> Textures { get; set; } = [];

    public List<string> Switches { get; set; } = [];

    public Material Make(string name)
    {
        var material = new Material(Shader, name);
        if (Queue >= 0)
            material.Queue = Queue;
        foreach (var (key, value) in Values)
            material.Set(key, value);
        foreach (var (key, texture) in Textures)
            material.Set(key, texture);
        foreach (string key in Switches)
            material.SetSwitch(key, on: true);
        return material;
    }
}
