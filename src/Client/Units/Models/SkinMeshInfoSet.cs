using System.Numerics;

namespace Orrin.Client.Units;

/// <summary>An exchangeable part of a character: a head with its hair, clothes or a weapon.</summary>
public sealed class SkinMeshInfoSet() : Asset("")
{
    public string setName { get; set; } = "";

    public List<SkinMeshInfo> infos { get; set; } = [];
}

/// <summary>The mesh of one renderer of a part.</summary>
public sealed class SkinMeshInfo
{
    /// <summary>Contains "head", "body" or "wuqi" (weapon).</summary>
    public string meshRendererName { get; set; } = "";

    /// <summary>Below "Textures/Fashion/".</summary>
    public string matName { get; set; } = "";

    /// <summary>One for each vertex.</summary>
    public MineBoneWeightData[] weights { get; set; } = [];

    public string[] bones { get; set; } = [];

    public Matrix4x4[] bindPoses { get; set; } = [];

    public int[] tris { get; set; } = [];

    public Vector3[] verts { get; set; } = [];

    public Vector3[] norms { get; set; } = [];

    public Vector2[] uvs { get; set; } = [];

    /// <summary>False if the data is damaged: it is empty, or its lists don't match.</summary>
    public bool IsWhole() => tris.Length > 0 && tris.Length % 3 == 0 && bindPoses.Length == bones.Length
        && weights.Length == verts.Length && norms.Length == verts.Length && uvs.Length == verts.Length
        && tris.All(corner => (uint)corner < verts.Length)
        && weights.All(
            weight => HasBone(weight.boneIndex0) && HasBone(weight.boneIndex1) && HasBone(weight.boneIndex2) && HasBone(weight.boneIndex3));

    private bool HasBone(int index) => (uint)index < bones.Length;
}

/// <summary>The bones of a vertex as indices into <see cref="SkinMeshInfo.bones"/>, and their weights.</summary>
public struct MineBoneWeightData
{
    public int boneIndex0;
    public int boneIndex1;
    public int boneIndex2;
    public int boneIndex3;
    public float weight0;
    public float weight1;
    public float weight2;
    public float weight3;
}
