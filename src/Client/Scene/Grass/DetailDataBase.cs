using Orrin.Client.Resources;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Scene.Grass;

/// <summary>
/// The grass of a scene: the kinds of plants, and a square grid of patches over the whole ground. Each patch has a square grid of samples
/// with the number of plants.
/// </summary>
public sealed partial class DetailDataBase
{
    private DetailPatch[] _patches = [];

    public List<KDetailPrototype> m_DetailPrototypes { get; } = [];

    public float WavingGrassStrength = 0.11f;
    public float WavingGrassAmount = 0.3f;
    public float WavingGrassSpeed = 5;

    /// <summary>The asset name of the texture with the plants' pictures.</summary>
    public string m_AtlasTexturePath = "";

    private Texture? _atlas;
    private int _resolution;
    private int _resolutionPerPatch;

    /// <summary>The number of patches along a side.</summary>
    public int GetPatchCount() => _patchCount;

    private int _patchCount;

    /// <summary>The number of samples along a side of a patch.</summary>
    public int GetResolutionPerPatch() => _samples;

    private int _samples = 8;

    /// <summary>The number of samples along a side of the whole ground.</summary>
    public int GetResolution() => _patchCount * _samples;

    public DetailPatch GetPatch(int x, int y) => _patches[x + y * _patchCount];

    public bool IsPatchEmpty(int x, int y) => GetPatch(x, y).IsEmpty();

    /// <summary>Null until it is loaded.</summary>
    [LiveResult]
    public Texture? GetAtlasTexture() => _atlas.OrNull();

    internal void LoadAtlas(SceneAssets assets) =>
        assets.Load<Texture>(m_AtlasTexturePath, TYPERES.ETE_TEXTURE2D_PNG, loaded => _atlas = loaded);

    /// <summary>Replaces all patches with empty ones.</summary>
    public void SetDetailResolution(int resolution, int resolutionPerPatch)
    {
        _resolution = resolution;
        _resolutionPerPatch = resolutionPerPatch;
        _patchCount = resolutionPerPatch == 0 ? 0 : Math.Clamp(resolution / resolutionPerPatch, 0, 10000);
        _samples = Math.Clamp(resolutionPerPatch, 8, 1000);
        _patches = new DetailPatch[_patchCount * _patchCount];
        foreach (ref var patch in _patches.AsSpan())
            patch = new(_samples);
    }

    /// <summary>The counts of one kind over a rectangle of samples, by x and y.</summary>
    public int[,]? GetLayer(int xBase, int yBase, int totalWidth, int totalHeight, int prototypeIndex)
    {
        if (!HasPatches())
            return null;
        var counts = new int[totalWidth, totalHeight];
        ForEachSample(xBase, yBase, totalWidth, totalHeight, (patch, sample, x, y) =>
        {
            int slot = patch.layerIndices.IndexOf(prototypeIndex);
            if (slot >= 0)
                counts[x, y] = DetailPatch.GetLayerNumbertOfObjects(patch.numberOfObjects[sample], slot);
        });
        return counts;
    }

    /// <summary>
    /// Sets the counts of one kind over a rectangle of samples, by x and y. A patch that has four other kinds stays as it is.
    /// </summary>
    public void SetLayer(int xBase, int yBase, int totalWidth, int totalHeight, int prototypeIndex, int[,] buffer)
    {
        if (prototypeIndex >= m_DetailPrototypes.Count)
        {
            LogSystem.LogError("Detail index out of bounds in DetailDatabase.SetLayers");
            return;
        }
        if (!HasPatches())
            return;

        var changed = new HashSet<DetailPatch>();
        ForEachSample(xBase, yBase, totalWidth, totalHeight, (patch, sample, x, y) =>
        {
            int slot = patch.AddLayer(prototypeIndex);
            if (slot < 0)
                return;
            ref ushort word = ref patch.numberOfObjects[sample];
            word = DetailPatch.SetLayerNumberOfObjects(word, slot, Math.Max(0, buffer[x, y]));
            changed.Add(patch);
        });
        foreach (var patch in changed)
            RemoveIfUnused(patch, prototypeIndex);
    }

    private static void RemoveIfUnused(DetailPatch patch, int kind)
    {
        int slot = patch.layerIndices.IndexOf(kind);
        if (!Array.Exists(patch.numberOfObjects, word => DetailPatch.GetLayerNumbertOfObjects(word, slot) > 0))
            patch.RemoveLayer(slot);
    }

    private bool HasPatches()
    {
        if (_patchCount > 0)
            return true;
        LogSystem.LogError("Terrain has zero detail resolution");
        return false;
    }

    /// <summary>Visits the samples of a rectangle, with the index in the patch and the position in the rectangle.</summary>
    private void ForEachSample(int left, int bottom, int width, int height, Action<DetailPatch, int, int, int> visit)
    {
        int last = GetResolution();
        for (int y = Math.Max(0, bottom); y < Math.Min(last, bottom + height); y++)
        {
            for (int x = Math.Max(0, left); x < Math.Min(last, left + width); x++)
                visit(GetPatch(x / _samples, y / _samples), x % _samples + y % _samples * _samples, x - left, y - bottom);
        }
    }
}
