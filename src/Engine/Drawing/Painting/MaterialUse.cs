using System.Numerics;
using System.Runtime.InteropServices;

namespace Orrin.Engine.Drawing;

/// <summary>A material made ready for the draws of one camera: its values in the constants, its textures on the device.</summary>
internal sealed class MaterialUse
{
    private readonly int[] _textures = new int[TextureSlots.MaterialCount];
    private readonly Dictionary<int, int> _programs = [];
    private GraphicsDevice _device = null!;
    private ShaderSwitches _switches;

    public Shader Shader { get; private set; } = null!;

    /// <summary>Place in this camera's list of materials, for sorting.</summary>
    public int Index { get; private set; }

    public int Constants { get; private set; }

    public ReadOnlySpan<int> Textures => _textures.AsSpan(0, Shader.Text.Samplers.Length);

    public void Set(GraphicsDevice device, Constants constants, int index, Material material, ShaderValues? overrides)
    {
        _device = device;
        _programs.Clear();
        Index = index;
        Shader = material.Shader;
        _switches = material.Switches | Shader.GlobalSwitches;
        Constants = constants.Begin();
        var block = MemoryMarshal.AsBytes(constants.Add(Shader.Text.BlockSize / 16));
        foreach (ref readonly var property in Shader.Text.Properties.AsSpan())
            Write(block, property, ValueOf(property, material.Values, overrides));
        for (int unit = 0; unit < Shader.Text.Samplers.Length; unit++)
            _textures[unit] = TextureOf(unit, material.Values, overrides).Prepare(device);
    }

    public int Program(int pass, ShaderSwitches more)
    {
        int key = pass << 16 | (int)more.Bits;
        ref int program = ref CollectionsMarshal.GetValueRefOrAddDefault(_programs, key, out bool known);
        if (!known)
            program = Shader.Program(_device, pass, _switches | more);
        return program;
    }

    private static void Write(Span<byte> block, in ShaderProperty property, Vector4 value)
    {
        if (property.Size == 4)
            MemoryMarshal.Write(block[property.Offset..], in value.X);
        else
            MemoryMarshal.Write(block[property.Offset..], in value);
    }

    private static Vector4 ValueOf(in ShaderProperty property, ShaderValues own, ShaderValues? overrides)
    {
        if (overrides != null && overrides.TryGet(property.Name, out Vector4 value))
            return value;
        if (own.TryGet(property.Name, out value) || Shader.Globals.TryGet(property.Name, out value))
            return value;
        return property.Default;
    }

    private Texture TextureOf(int unit, ShaderValues own, ShaderValues? overrides)
    {
        string name = Shader.Text.Samplers[unit];
        if (overrides != null && overrides.TryGet(name, out Texture? texture) && texture != null)
            return texture;
        if (own.TryGet(name, out texture) && texture != null)
            return texture;
        return Shader.Globals.TryGet(name, out texture) && texture != null ? texture : Shader.Text.SamplerDefaults[unit];
    }
}
