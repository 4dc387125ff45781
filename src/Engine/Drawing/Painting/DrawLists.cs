using System.Runtime.InteropServices;

namespace Orrin.Engine.Drawing;

/// <summary>The active cameras, lights and renderers of a world. They add and remove themselves.</summary>
internal sealed class DrawLists
{
    private readonly List<Renderer> _renderers = [];

    public List<Camera> Cameras { get; } = [];

    public List<Light> Lights { get; } = [];

    public ReadOnlySpan<Renderer> Renderers => CollectionsMarshal.AsSpan(_renderers);

    /// <summary>Draws a camera at once. Null if nothing draws the world.</summary>
    public Action<Camera>? RenderNow { get; set; }

    public void Add(Renderer renderer)
    {
        renderer.ListIndex = _renderers.Count;
        _renderers.Add(renderer);
    }

    /// <summary>Moves the last renderer to the free index. This is fast, which matters when a scene change removes thousands.</summary>
    public void Remove(Renderer renderer)
    {
        var last = _renderers[^1];
        _renderers[renderer.ListIndex] = last;
        last.ListIndex = renderer.ListIndex;
        _renderers.RemoveAt(_renderers.Count - 1);
    }
}
