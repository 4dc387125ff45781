using System.Numerics;

namespace Orrin.Client.Scene.Grass;

/// <summary>
/// A square of the grass with up to four kinds of plants. Each sample holds the number of plants of each kind, in four bits.
/// </summary>
public sealed class DetailPatch(int samples)
{
    public const int MaxLayers = 4;
    private const int MaxPlantsOfKind = 15;

    private ushort[]? _counts;

    /// <summary>The kind in each slot, as an index of <see cref="DetailDataBase.m_DetailPrototypes"/>.</summary>
    public List<int> layerIndices { get; } = [];

    /// <summary>The counts of all samples, row by row; created on first use.</summary>
    public ushort[] numberOfObjects => _counts ??= new ushort[samples * samples];

    /// <summary>The ground's height at each sample in tenths of a unit, column by column. Null stands for the scene's heightmap.</summary>
    public short[]? heights { get; set; }

    /// <summary>The number of plants of the kind in a slot.</summary>
    public static int GetLayerNumbertOfObjects(ushort word, int slot) => slot < MaxLayers ? word >> 4 * slot & MaxPlantsOfKind : word;

    public static ushort SetLayerNumberOfObjects(ushort word, int slot, int count) =>
        slot < MaxLayers ? (ushort)(word & ~(MaxPlantsOfKind << 4 * slot) | Math.Min(count, MaxPlantsOfKind) << 4 * slot) : word;

    /// <summary>Removes a slot; the later ones move down.</summary>
    public static ushort RemoveLayerNumberOfObjects(ushort word, int slot)
    {
        if (slot >= MaxLayers)
            return word;
        int lowerBits = (1 << 4 * slot) - 1;
        return (ushort)(word & lowerBits | word >> 4 & ~lowerBits);
    }

    /// <summary>Whether no counts have been created.</summary>
    public bool IsEmpty() => _counts is null;

    /// <summary>The counts, or null when nothing grows here.</summary>
    public ushort[]? GetRealNumberOfObjects() => _counts.AsSpan().ContainsAnyExcept((ushort)0) ? _counts : null;

    /// <summary>Returns the slot of a kind, which is added if there is room, or -1.</summary>
    public int AddLayer(int kind)
    {
        int slot = layerIndices.IndexOf(kind);
        if (slot >= 0 || layerIndices.Count == MaxLayers)
            return slot;
        layerIndices.Add(kind);
        return layerIndices.Count - 1;
    }

    public void RemoveLayer(int slot)
    {
        if (slot < 0 || slot >= layerIndices.Count)
            return;
        layerIndices.RemoveAt(slot);
        foreach (ref ushort word in _counts.AsSpan())
            word = RemoveLayerNumberOfObjects(word, slot);
    }

    /// <summary>The ground's height at a sample; 0 without heights.</summary>
    public float GetHeight(float x, float z)
    {
        if (heights is null)
            return 0;
        int column = Math.Clamp((int)x, 0, samples - 1), row = Math.Clamp((int)z, 0, samples - 1);
        return heights[column * samples + row] * 0.1f;
    }

    /// <summary>The ground's normal between samples.</summary>
    public Vector3 GetNormal(float x, float z)
    {
        var (column, row) = ((int)x, (int)z);
        var near = Vector3.Lerp(CalculateNormalSobel(column, row), CalculateNormalSobel(column + 1, row), x - column);
        var far = Vector3.Lerp(CalculateNormalSobel(column, row + 1), CalculateNormalSobel(column + 1, row + 1), x - column);
        return Vector3.Normalize(Vector3.Lerp(near, far, z - row));
    }

    public Vector3 CalculateNormalSobel(int x, int z)
    {
        float right = GetHeight(x + 1, z - 1) + 2 * GetHeight(x + 1, z) + GetHeight(x + 1, z + 1);
        float left = GetHeight(x - 1, z - 1) + 2 * GetHeight(x - 1, z) + GetHeight(x - 1, z + 1);
        float far = GetHeight(x - 1, z + 1) + 2 * GetHeight(x, z + 1) + GetHeight(x + 1, z + 1);
        float near = GetHeight(x - 1, z - 1) + 2 * GetHeight(x, z - 1) + GetHeight(x + 1, z - 1);
        return Vector3.Normalize(new(left - right, 8, near - far));
    }
}
