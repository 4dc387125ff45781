namespace Orrin.Engine.Drawing;

/// <summary>The locations of vertex attributes.</summary>
internal static class VertexSlots
{
    public const int Position = 0;
    public const int Normal = 1;
    public const int Tangent = 2;
    public const int Color = 3;
    public const int Uv = 4;
    public const int Uv2 = 5;
    public const int Bones = 6;
    public const int Weights = 7;

    /// <summary>The same for all vertices of a draw.</summary>
    public const int FirstObject = 8;

    /// <summary>The number of the vertex's tile in a ground mesh; 0 in other meshes.</summary>
    public const int Tile = 9;
}

/// <summary>The binding points of the uniform blocks.</summary>
internal static class ConstantSlots
{
    public const int Frame = 0;
    public const int Material = 1;
    public const int Objects = 2;
    public const int Bones = 3;

    public static readonly string[] Names = ["Frame", "Material", "Objects", "Bones"];
}

/// <summary>The texture units of the scene's own textures. Materials use the units with lower numbers.</summary>
internal static class TextureSlots
{
    public const int MaterialCount = 12;
    public const int Shadow = 12;
    public const int Lightmap = 13;
    public const int SceneDepth = 14;
    public const int SceneColor = 15;

    public static readonly string[] SceneNames = ["ShadowMap", "LightmapTexture", "SceneDepth", "SceneColor"];
}
