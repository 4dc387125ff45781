using System.Numerics;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Scene.Regions;

/// <summary>Where a renderer finds its baked light.</summary>
public sealed class LightmapPrototype
{
    /// <summary>The child of a thing that this is for; -1 is the thing itself.</summary>
    public int rendererChildIndex = -1;
    public float scale = 1;

    /// <summary>-1 for none.</summary>
    public int lightmapIndex = -1;
    public Vector4 lightmapTilingOffset = new(1, 1, 0, 0);

    public void ApplyTo(Renderer renderer)
    {
        renderer.Lightmap = lightmapIndex;
        renderer.LightmapPlace = lightmapTilingOffset;
    }
}
