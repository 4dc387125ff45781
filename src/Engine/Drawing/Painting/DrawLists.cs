using System.Runtime.InteropServices;

namespace Orrin.Engine.Drawing;

/// <summary>What of a world takes part in drawing now. Components enter and leave by themselves.</summary>
internal sealed class DrawLists
{
    private readonly List<Renderer> _renderers = [];

    public List<Camera> Cameras { get; } = [];

    public List<Light> Lights { get; } = [];

    public ReadOnlySpan<Renderer> Renderers => CollectionsMarshal.AsSpan(_renderers);

    /// <summary>Set by whoever draws the world.</summary>
    public Action<Camera>? RenderNow { get; set; }

    public void Add(Renderer renderer)
    {
        renderer.ListPlace = _renderers.Count;
        _renderers.Add(renderer);
    }

    /// <summary>The last one takes the free place: thousands leave at once when a scene changes.</summary>
    public void Remove(Renderer renderer)
    {
        var last = _renderers[^1];
        _renderers[renderer.ListPlace] = last;
        last.ListPlace = renderer.ListPlace;
        _renderers.RemoveAt(_renderers.Count - 1);
    }
}
