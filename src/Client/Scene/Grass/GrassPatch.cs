/*
 * Pairs a patch's mesh with its node, which it shows or hides by the viewer's distance to the
 * mesh's box.
 */
using System.Numerics;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Scene.Grass;

/// <summary>Plants of one patch that are drawn together.</summary>
internal sealed class GrassPatch(Mesh mesh, Node node)
{
    public void ShowWithin(Vector3 viewer, float distance)
    {
        // Negative on an axis where the viewer is within the box.
        var offset = Vector3.Abs(viewer - node.Position - mesh.Bounds.Centre) - mesh.Bounds.Extents;
        bool isNear = offset.X < distance && offset.Z < distance;
        if (node.Active != isNear)
            node.Active = isNear;
    }

    public void Destroy()
    {
        node.OrNull()?.Destroy();
        mesh.Release();
    }
}
