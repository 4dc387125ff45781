/*
 * Gives its node a renderer when created, with a mesh and material that are made on first use and
 * kept in static fields for later arrows.
 */
using System.Numerics;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Movement;

/// <summary>A golden arrowhead, flat above the ground before the role's feet.</summary>
public sealed class ArrowShape : Component
{
    private const float Offset = 1.1f;
    private const float Length = 0.9f;
    private const float HalfWidth = 0.6f;
    private const float Notch = 0.32f;

    private static Mesh? s_mesh;
    private static Material? s_material;

    protected override void OnCreated()
    {
        var arrow = Node.AddComponent<MeshRenderer>();
        arrow.Mesh = s_mesh.OrNull() ?? (s_mesh = MakeMesh());
        arrow.Material = s_material.OrNull() ?? (s_material = new("Vururodidi/Transparent/Diffuse") { Color = new(1, 0.78f, 0.3f, 0.85f) });
        arrow.CastsShadows = arrow.ReceivesShadows = false;
    }

    /// <summary>
    /// The tip lies at Z 1.1 + 0.9 = 2, the notch at 1.1 + 0.32 = 1.42. The outline is concave
    /// there, so the two triangles must share the edge from tip to notch.
    /// </summary>
    private static Mesh MakeMesh() => new("arrow")
    {
        Positions = [new(0, 0, Offset + Length), new(HalfWidth, 0, Offset), new(0, 0, Offset + Notch), new(-HalfWidth, 0, Offset)],
        Normals = [Vector3.UnitY, Vector3.UnitY, Vector3.UnitY, Vector3.UnitY],
        Triangles = [0, 1, 2, 0, 2, 3],
    };
}
