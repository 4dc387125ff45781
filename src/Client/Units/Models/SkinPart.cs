/*
 * Turns the data of exchangeable character parts into meshes and joins several of them into a
 * single skinned mesh. ToMesh converts one part's lists; Merge appends the parts' vertices in list
 * order and shifts their triangle and bone indices to fit the joint arrays. The returned bones and
 * the mesh's bind poses run in parallel, so they must stay in the same order.
 */
using System.Numerics;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Units;

/// <summary>A part of a character that can be merged: a mesh and its bones.</summary>
public sealed record SkinPart(Mesh Mesh, Node?[] Bones)
{
    /// <summary>
    /// Converts without checking; Merge later relies on what SkinMeshInfo.IsWhole tests, such as
    /// bone indices within range.
    /// </summary>
    public static Mesh ToMesh(SkinMeshInfo info) => new(info.meshRendererName)
    {
        Positions = info.verts,
        Normals = info.norms,
        Uv = info.uvs,
        Triangles = info.tris,
        BindPoses = info.bindPoses,
        BoneWeights = Array.ConvertAll(info.weights, ToWeight),
    };

    /// <summary>Merges all parts into one mesh. A bone that several parts share in the same bind pose is listed once.</summary>
    public static (Mesh Mesh, Node?[] Bones) Merge(IReadOnlyList<SkinPart> parts)
    {
        // Maps each bone and pose to its index in the result. Nothing may be removed, as the keys
        // are read back in index order.
        var bones = new Dictionary<(Node? Node, Matrix4x4 BindPose), int>();
        int vertices = parts.Sum(part => part.Mesh.Positions.Length), corners = parts.Sum(part => part.Mesh.Triangles.Length);
        var (positions, normals, uv) = (new Vector3[vertices], new Vector3[vertices], new Vector2[vertices]);
        var (weights, triangles) = (new BoneWeight[vertices], new int[corners]);
        int vertex = 0, corner = 0;
        foreach (var (mesh, nodes) in parts)
        {
            mesh.Positions.CopyTo(positions, vertex);
            // Without normals or UVs, a part's range stays zero, so later parts still line up.
            mesh.Normals?.CopyTo(normals, vertex);
            mesh.Uv?.CopyTo(uv, vertex);
            // Maps the part's own bone indices to merged ones: after [hip, spine], a part with
            // [spine, head] in equal poses gets [1, 2].
            int[] indices = [.. nodes.Zip(mesh.BindPoses ?? [], IndexOf)];
            for (int i = 0; i < mesh.BoneWeights?.Length; i++)
                weights[vertex + i] = Remap(mesh.BoneWeights[i], indices);
            foreach (int index in mesh.Triangles)
                triangles[corner++] = index + vertex;
            // Must come after the copying: with 100 vertices before it, a part's corner 5 becomes
            // 105.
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

        int IndexOf(Node? node, Matrix4x4 bindPose)
        {
            // The count is read before the entry is added, so indices start at 0 without gaps.
            if (!bones.TryGetValue((node, bindPose), out int index))
                bones.Add((node, bindPose), index = bones.Count);
            return index;
        }
    }

    private static BoneWeight ToWeight(MineBoneWeightData data) => new(
        data.boneIndex0, data.boneIndex1, data.boneIndex2, data.boneIndex3, data.weight0, data.weight1, data.weight2, data.weight3);

    private static BoneWeight Remap(BoneWeight weight, int[] indices) =>
        weight with
        {
            Bone0 = indices[weight.Bone0],
            Bone1 = indices[weight.Bone1],
            Bone2 = indices[weight.Bone2],
            Bone3 = indices[weight.Bone3]
        };
}
