using System.Numerics;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Scene.Regions;

/// <summary>A renderer's part of a lightmap.</summary>
public sealed class LightmapPrototype
{
    /// <summary>The index of the thing's child that has the renderer; -1 is the thing itself.</summary>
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
