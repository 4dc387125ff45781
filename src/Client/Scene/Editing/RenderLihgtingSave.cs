using Orrin.Client.Scene.Regions;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Scene.Editing;

/// <summary>A template that brings its baked light along: the lightmaps, and each renderer's place in them.</summary>
public sealed class RenderLihgtingSave : Component
{
    /// <summary>Notes in every frame how the renderers below are lit now, for the tool that then stores the template.</summary>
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
        foreach (var (renderer, place) in FindRenderers().Zip(datas))
            place.ApplyTo(renderer);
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
