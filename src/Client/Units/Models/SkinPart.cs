using System.Numerics;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Units;

/// <summary>One piece of a body, ready to be merged: a mesh with the nodes that move it.</summary>
public sealed record SkinPart(Mesh Mesh, Node?[] Bones)
{
    public static Mesh ToMesh(SkinMeshInfo info) => new(info.meshRendererName)
    {
        Positions = info.verts,
        Normals = info.norms,
        Uv = info.uvs,
        Triangles = info.tris,
        BindPoses = info.bindPoses,
        BoneWeights = Array.ConvertAll(info.weights, ToWeight),
    };

    /// <summary>One mesh out of all, and its bones. A bone that moves several pieces counts once.</summary>
    public static (Mesh Mesh, Node?[] Bones) Merge(IReadOnlyList<SkinPart> parts)
    {
        var bones = new Dictionary<(Node? Node, Matrix4x4 BindPose), int>();
        int vertices = parts.Sum(part => part.Mesh.Positions.Length), corners = parts.Sum(part => part.Mesh.Triangles.Length);
        var (positions, normals, uv) = (new Vector3[vertices], new Vector3[vertices], new Vector2[vertices]);
        var (weights, triangles) = (new BoneWeight[vertices], new int[corners]);
        int vertex = 0, corner = 0;
        foreach (var (mesh, nodes) in parts)
        {
            mesh.Positions.CopyTo(positions, vertex);
            mesh.Normals?.CopyTo(normals, vertex);
            mesh.Uv?.CopyTo(uv, vertex);
            int[] places = [.. nodes.Zip(mesh.BindPoses ?? [], PlaceOf)];
            for (int i = 0; i < mesh.BoneWeights?.Length; i++)
                weights[vertex + i] = Move(mesh.BoneWeights[i], places);
            foreach (int index in mesh.Triangles)
                triangles[corner++] = index + vertex;
            vertex += mesh.Positions.Length;
        }

        var merged = new Mesh("merged")
        {
            Positions = positions,
            Normals = normals,
            Uv = uv,
            Triangles = triangles,
            BoneWeights = weights,
            BindPoses = [.. bones.Keys.Select(bone => bone.BindPose)],
        };
        return (merged, [.. bones.Keys.Select(bone => bone.Node)]);

        int PlaceOf(Node? node, Matrix4x4 bindPose)
        {
            if (!bones.TryGetValue((node, bindPose), out int place))
                bones.Add((node, bindPose), place = bones.Count);
            return place;
        }
    }

    private static BoneWeight ToWeight(MineBoneWeightData data) => new(
        data.boneIndex0, data.boneIndex1, data.boneIndex2, data.boneIndex3, data.weight0, data.weight1, data.weight2, data.weight3);

    private static BoneWeight Move(BoneWeight weight, int[] places) =>
        weight with
        {
            Bone0 = places[weight.Bone0],
            Bone1 = places[weight.Bone1],
            Bone2 = places[weight.Bone2],
            Bone3 = places[weight.Bone3]
        };
}
