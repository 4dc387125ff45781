using System.Collections.Concurrent;
using System.Numerics;

namespace Orrin.Engine.Drawing;

/// <summary>
/// A shader with values. Where the material has none, the shader reads that of <see cref="Shader.Globals"/>, else its own default. Values
/// stay when the shader is exchanged.
/// </summary>
public sealed class Material : Asset
{
    private static readonly ConcurrentDictionary<string, string> s_textureTransformNames = [];

    private readonly ShaderValues _values = new();
    private int? _queue;

    public Material(Shader shader, string name = "") : base(name) => Shader = shader;

    /// <summary>A missing shader is logged and replaced by a plain one.</summary>
    public Material(string shaderName, string name = "") : this(Shader.Find(shaderName).OrNull() ?? Replace(shaderName), name)
    {
    }

    public Material(Material original) : this(original.Shader, original.Name)
    {
        _values.CopyFrom(original._values);
        _queue = original._queue;
        Switches = original.Switches;
    }

    public Shader Shader { get; set; }

    /// <summary>The render queue: 2000 is opaque, 2450 cut-out, 3000 transparent. The shader's own unless set.</summary>
    public int Queue
    {
        get => _queue ?? Shader.Queue;
        set => _queue = value;
    }

    public Texture? MainTexture
    {
        get => GetTexture("_MainTex");
        set => Set("_MainTex", value);
    }

    public Color Color
    {
        get => GetColor("_Color");
        set => Set("_Color", value);
    }

    internal ShaderValues Values => _values;

    internal ShaderSwitches Switches { get; private set; }

    /// <summary>The last use without a renderer's overrides, and the number of its draw sequence.</summary>
    internal (MaterialUse Use, long SequenceId) Used { get; set; }

    /// <summary>Whether the shader reads a value or texture of that name.</summary>
    public bool Has(string name) => Shader.Has(name);

    public void Set(string name, float value) => _values.Set(name, value);

    public void Set(string name, Color value) => _values.Set(name, value);

    public void Set(string name, Vector4 value) => _values.Set(name, value);

    public void Set(string name, in Matrix4x4 value) => _values.Set(name, value);

    public void Set(string name, Texture? value) => _values.Set(name, value);

    /// <summary>How often the texture repeats on the surface.</summary>
    public void SetTextureScale(string name, Vector2 scale)
    {
        var transform = TextureTransform(name);
        _values.Set(TransformName(name), new Vector4(scale, transform.Z, transform.W));
    }

    public void SetTextureOffset(string name, Vector2 offset)
    {
        var transform = TextureTransform(name);
        _values.Set(TransformName(name), new Vector4(transform.X, transform.Y, offset.X, offset.Y));
    }

    public float GetFloat(string name) => GetVector(name).X;

    public int GetInt(string name) => (int)GetVector(name).X;

    public Color GetColor(string name)
    {
        var value = GetVector(name);
        return new(value.X, value.Y, value.Z, value.W);
    }

    public Vector4 GetVector(string name) => _values.TryGet(name, out Vector4 value) ? value : Shader.DefaultOf(name);

    public Texture? GetTexture(string name) => _values.TryGet(name, out Texture? value) ? value.OrNull() : null;

    public Vector2 GetTextureScale(string name)
    {
        var transform = TextureTransform(name);
        return new(transform.X, transform.Y);
    }

    /// <summary>Sets one of the switches that choose the shader's variant. One that is on for all shaders stays on.</summary>
    public void SetSwitch(string name, bool on) => Switches = Switches.With(name, on);

    private static Shader Replace(string missing)
    {
        Faults.Report($"no shader is named \"{missing}\"");
        return Shader.Plain;
    }

    /// <summary>Cached, since scrolling textures ask in every frame.</summary>
    private static string TransformName(string texture) => s_textureTransformNames.GetOrAdd(texture, static name => name + "_ST");

    private Vector4 TextureTransform(string name) => _values.TryGet(TransformName(name), out Vector4 value) ? value : new(1, 1, 0, 0);
}
