namespace Orrin.Engine.Drawing;

/// <summary>A set of named switches; each combination that a shader's text asks for is a variant of it.</summary>
internal readonly record struct ShaderSwitches(uint Bits)
{
    /// <summary>All switches that shaders may ask for. Others can be set and change nothing.</summary>
    public static readonly string[] Names =
    [
        "SKINNED", "DEPTH_ONLY", "LIGHTMAP_ON", "LIGHTMAP_OFF", "MAIN_LIGHT", "UNSHADED",
        "CUSTOM_FOG_LINEAR", "CUSTOM_FOG_EXP", "CUSTOM_FOG_EXP2", "CUSTOM_FOG_HEIGHT", "PLAIN", "IN_THE_WAY", "ONE_TEXTURE",
        "OVERCAST",
    ];

    public static readonly ShaderSwitches Skinned = For("SKINNED");
    public static readonly ShaderSwitches DepthOnly = For("DEPTH_ONLY");
    public static readonly ShaderSwitches Lightmap = For("LIGHTMAP_ON");

    /// <summary>For objects on which no shadow falls.</summary>
    public static readonly ShaderSwitches Unshaded = For("UNSHADED");

    /// <summary>For objects near the line from the camera to the camera's subject.</summary>
    public static readonly ShaderSwitches InTheWay = For("IN_THE_WAY");

    public static ShaderSwitches For(string name)
    {
        int index = Array.IndexOf(Names, name);
        return index < 0 ? default : new(1u << index);
    }

    public ShaderSwitches With(string name, bool on) => on ? this | For(name) : new(Bits & ~For(name).Bits);

    public static ShaderSwitches operator |(ShaderSwitches left, ShaderSwitches right) => new(left.Bits | right.Bits);

    public static ShaderSwitches operator &(ShaderSwitches left, ShaderSwitches right) => new(left.Bits & right.Bits);

    public bool HasAny(ShaderSwitches other) => (Bits & other.Bits) != 0;
}
