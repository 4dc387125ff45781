/*
 * Converts a scene's grass to and from two byte blocks, one for the atlas and one for the plants
 * and patches. ReadAtlas has to run before Read, because Read hands the rectangles kept in between
 * to the plants. Read first rebuilds the empty grid through SetDetailResolution, then fills the
 * patches in the order of their array. The version passed to Read selects the layout of a patch,
 * while Write produces only the newest layout.
 */
using System.IO;
using Orrin.Client.Scene.Files;

namespace Orrin.Client.Scene.Grass;

/// <summary>Storing grass: a block with the plants and one with the atlas.</summary>
public sealed partial class DetailDataBase
{
    internal const int FirstVersionWithAtlas = 2018;

    private const int FirstVersionWithShortCounts = 2019;
    private const int FirstVersionWithHeights = 2020;
    private const int AtlasVersion = 2018;

    private const int MaxPatchesPerSide = 512;

    /// <summary>The known versions of the format, which are also the tags of their blocks. New files get the last one.</summary>
    internal static readonly int[] Versions = [2016, 2017, 2018, 2019, 2020];

    /// <summary>
    /// Filled by ReadAtlas and matched to the plants by position, so both lists need the same
    /// order.
    /// </summary>
    private List<Rect> _atlasRects = [];

    public void ReadAtlas(byte[] bytes)
    {
        using var reader = new SceneReader(bytes);
        // Skips the version that WriteAtlas puts first.
        reader.ReadInt32();
        m_AtlasTexturePath = reader.ReadString();
        _atlasRects = [];
        for (int remaining = reader.ReadCount(4 * sizeof(float)); remaining > 0; remaining--)
            _atlasRects.Add(new(reader.ReadSingle(), reader.ReadSingle(), reader.ReadSingle(), reader.ReadSingle()));
    }

    public void Read(byte[] bytes, int version)
    {
        using var reader = new SceneReader(bytes);
        var (resolution, perPatch) = (reader.ReadInt32(), reader.ReadInt32());
        // Checked before the grid is allocated, as the number of patches grows with the square:
        // 1024 samples in patches of 16 give 64 per side, so 4096 patches. The lower bound of 1
        // avoids a division by zero.
        if (resolution / Math.Max(1, perPatch) > MaxPatchesPerSide)
            throw new InvalidDataException($"grass can't have patches of {perPatch} in a square of {resolution} samples");
        SetDetailResolution(resolution, perPatch);
        for (int remaining = reader.ReadCount(1); remaining > 0; remaining--)
            m_DetailPrototypes.Add(ReadPrototype(reader));
        SetAtlasRects();

        // The block may end after the plants, or list fewer patches than the grid has; the
        // remaining ones stay empty.
        int patches = reader.Remaining > 0 ? reader.ReadInt32() : 0;
        if (patches > _patches.Length)
            throw new InvalidDataException($"{patches} patches of grass don't fit into {_patches.Length}");
        for (int i = 0; i < patches; i++)
            ReadPatch(reader, _patches[i], version);
    }

    public byte[] WriteAtlas()
    {
        using var writer = new SceneWriter();
        writer.Write(AtlasVersion);
        writer.Write(m_AtlasTexturePath);
        writer.Write(m_DetailPrototypes.Count);
        foreach (var plant in m_DetailPrototypes)
        {
            writer.Write(plant.rect.X);
            writer.Write(plant.rect.Y);
            writer.Write(plant.rect.Width);
            writer.Write(plant.rect.Height);
        }
        return writer.ToArray();
    }

    /// <summary>
    /// Stores the resolutions as they were given, not the clamped ones, so that SetDetailResolution
    /// derives the same grid again. Counts are written as two bytes and heights are included, so
    /// the block must be read as version 2020.
    /// </summary>
    public byte[] Write()
    {
        using var writer = new SceneWriter();
        writer.Write(_resolution);
        writer.Write(_resolutionPerPatch);
        writer.Write(m_DetailPrototypes.Count);
        m_DetailPrototypes.ForEach(plant => WritePrototype(writer, plant));
        writer.Write(_patches.Length);
        foreach (var patch in _patches)
        {
            writer.Write(patch.layerIndices.Count);
            patch.layerIndices.ForEach(writer.Write);
            // A patch with nothing but zeros is stored without counts, so it is empty after
            // reading and the renderer skips it.
            WriteArray(writer, patch.GetRealNumberOfObjects());
            WriteArray(writer, patch.heights);
        }
        return writer.ToArray();
    }

    /// <summary>
    /// Initializers run from top to bottom, so their order is the file's layout and must match
    /// WritePrototype.
    /// </summary>
    private static KDetailPrototype ReadPrototype(SceneReader reader) => new()
    {
        index = reader.ReadInt32(),
        path = reader.ReadString(),
        healthyColor = reader.ReadColor4(),
        dryColor = reader.ReadColor4(),
        minWidth = reader.ReadSingle(),
        maxWidth = reader.ReadSingle(),
        minHeight = reader.ReadSingle(),
        maxHeight = reader.ReadSingle(),
        noiseSpread = reader.ReadSingle(),
        bendFactor = reader.ReadSingle(),
        lightmapFactor = reader.ReadSingle(),
        renderMode = (DetailRenderMode)reader.ReadInt32(),
        usePrototypeMesh = reader.ReadInt32(),
    };

    private static void WritePrototype(SceneWriter writer, KDetailPrototype plant)
    {
        writer.Write(plant.index);
        writer.Write(plant.path);
        writer.WriteColor4(plant.healthyColor);
        writer.WriteColor4(plant.dryColor);
        writer.Write(plant.minWidth);
        writer.Write(plant.maxWidth);
        writer.Write(plant.minHeight);
        writer.Write(plant.maxHeight);
        writer.Write(plant.noiseSpread);
        writer.Write(plant.bendFactor);
        writer.Write(plant.lightmapFactor);
        writer.Write((int)plant.renderMode);
        writer.Write(plant.usePrototypeMesh);
    }

    /// <summary>Older files have no atlas, so their plants have no picture.</summary>
    private void SetAtlasRects()
    {
        if (m_AtlasTexturePath.Length == 0)
            return;
        // Surplus rectangles are ignored, but each plant needs one.
        if (_atlasRects.Count < m_DetailPrototypes.Count)
            throw new InvalidDataException($"the atlas has {_atlasRects.Count} pictures for {m_DetailPrototypes.Count} kinds of plants");
        foreach (var (plant, rect) in m_DetailPrototypes.Zip(_atlasRects))
            plant.rect = rect;
    }

    private void ReadPatch(SceneReader reader, DetailPatch patch, int version)
    {
        // The order of the kinds sets their slots in each count: in 0x0032, the first kind has 2
        // plants and the second has 3.
        for (int remaining = reader.ReadCount(sizeof(int)); remaining > 0; remaining--)
            patch.AddLayer(reader.ReadInt32());

        bool isShort = version >= FirstVersionWithShortCounts;
        int counts = reader.ReadCount(isShort ? sizeof(ushort) : sizeof(int));
        if (counts > _samples * _samples)
            throw new InvalidDataException($"{counts} counts don't fit into a patch of {_samples} x {_samples} samples");
        // Older files use four bytes per sample, of which the lower two hold all four slots.
        // Without counts, the loop never touches the array, so it isn't created.
        for (int i = 0; i < counts; i++)
            patch.numberOfObjects[i] = isShort ? reader.ReadUInt16() : (ushort)reader.ReadInt32();

        // The length is read only if the version has heights. If it is 0, the heights stay null
        // and the scene's heightmap applies.
        if (version < FirstVersionWithHeights || reader.ReadInt32() is not (var heights and > 0))
            return;
        // GetHeight indexes the full square, so a partial array won't do: 8 samples per side need
        // exactly 64 heights.
        if (heights != _samples * _samples)
            throw new InvalidDataException($"{heights} heights can't fill a patch of {_samples} x {_samples} samples");
        reader.ReadAll<short>(patch.heights = new short[heights]);
    }

    /// <summary>
    /// Null is stored as length 0, which ReadPatch treats as absent.
    /// </summary>
    private static void WriteArray<T>(SceneWriter writer, T[]? values) where T : unmanaged
    {
        writer.Write(values?.Length ?? 0);
        writer.WriteAll<T>(values);
    }
}
