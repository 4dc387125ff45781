using Orrin.Client.Scene.Regions;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Scene.Editing;

/// <summary>The baked light of a template: its lightmaps, and each renderer's part of them.</summary>
public sealed class RenderLihgtingSave : Component
{
    /// <summary>Whether <see cref="datas"/> is taken from the renderers, for tools that store the template.</summary>
    public bool synData;

    /// <summary>In the order of the renderers below this node.</summary>
    public LightmapPrototype[] datas = [];

    public Texture?[] savelms = [];

    protected override void OnCreated()
    {
        if (savelms.Length == 0)
            return;
        var lightmaps = World.Atmosphere.Lightmaps;
        lightmaps.Clear();
        lightmaps.AddRange(savelms);
        foreach (var (renderer, lightmap) in FindRenderers().Zip(datas))
            lightmap.ApplyTo(renderer);
    }

    protected override void OnFrame()
    {
        if (synData && World.Atmosphere.Lightmaps.Count > 0)
            datas = [.. FindRenderers().Select(static renderer =>
                new LightmapPrototype { lightmapIndex = renderer.Lightmap, lightmapTilingOffset = renderer.LightmapPlace })];
    }

    private List<MeshRenderer> FindRenderers()
    {
        var found = new List<MeshRenderer>();
        Node.GetComponentsBelow(found);
        return found;
    }
}
