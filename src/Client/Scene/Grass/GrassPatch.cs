using System.Numerics;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Scene.Grass;

/// <summary>The plants of a patch as they are shown.</summary>
internal sealed class GrassPatch(Mesh mesh, Node node)
{
    /// <summary>Shows the plants only while somebody may see them.</summary>
    public void ShowWithin(Vector3 viewer, float distance)
    {
        var away = Vector3.Abs(viewer - node.Position - mesh.Bounds.Centre) - mesh.Bounds.Extents;
        bool isNear = away.X < distance && away.Z < distance;
        if (node.Active != isNear)
            node.Active = isNear;
    }

    public void Destroy()
    {
        node.OrNull()?.Destroy();
        mesh.Release();
    }
}
