using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Orrin.Engine.Drawing;

/// <summary>A material prepared for drawing: its values in the constants, its textures on the device.</summary>
internal sealed class MaterialUse
{
    private readonly int[] _textures = new int[TextureSlots.MaterialCount];
    private GraphicsDevice _device = null!;
    private ShaderSwitches _switches;

    public Shader Shader { get; private set; } = null!;

    /// <summary>The index among the materials of a <see cref="DrawSequence"/>, for sorting.</summary>
    public int Index { get; private set; }

    public int Constants { get; private set; }

    public ReadOnlySpan<int> Textures => _textures.AsSpan(0, Shader.Text.Samplers.Length);

    /// <summary>
    /// Each overrides those before: the shader's own values, the globals, the material's, the overrides. A material that differs from
    /// the one before only in its textures shares its constants, which saves the device a change.
    /// </summary>
    public void Set(
        GraphicsDevice device, Constants constants, int index, Material material, ShaderValues? overrides, MaterialUse? before = null)
    {
        _device = device;
        Index = index;
        Shader = material.Shader;
        _switches = material.Switches | Shader.GlobalSwitches;
        var text = Shader.Text;
        Constants = constants.Begin();
        var block = MemoryMarshal.AsBytes(constants.Add(text.BlockSize / 16));
        var textures = new TextureList();
        text.DefaultBlock.CopyTo(block);
        text.SamplerDefaults.CopyTo(textures);
        Shader.BoundGlobals.Apply(Shader.Globals, text, block, textures);
        material.Values.Apply(text, block, textures);
        overrides?.Apply(text, block, textures);
        for (int unit = 0; unit < text.Samplers.Length; unit++)
            _textures[unit] = textures[unit].Prepare(device);
        if (before != null && before.Shader == Shader && constants.DropIfEqual(Constants, before.Constants))
            Constants = before.Constants;
    }

    public int Program(int pass, ShaderSwitches more) => Shader.Program(_device, pass, _switches | more);

    [InlineArray(TextureSlots.MaterialCount)]
    private struct TextureList
    {
        private Texture _first;
    }
}
