using System.IO;
using Orrin.Client.Scene.Files;

namespace Orrin.Client.Scene.Grass;

/// <summary>How grass is stored: a payload with the plants and one with the atlas.</summary>
public sealed partial class DetailDataBase
{
    internal const int FirstVersionWithAtlas = 2018;

    private const int FirstVersionWithShortCounts = 2019;
    private const int FirstVersionWithHeights = 2020;
    private const int AtlasVersion = 2018;

    /// <summary>Along a side.</summary>
    private const int MostPatches = 512;

    /// <summary>The layouts that occur, which are also the tags of the blocks; the last is written.</summary>
    internal static readonly int[] Versions = [2016, 2017, 2018, 2019, 2020];

    private List<Rect> _atlasPlaces = [];

    public void ReadAtlas(byte[] bytes)
    {
        using var reader = new SceneReader(bytes);
        reader.ReadInt32();
        m_AtlasTexturePath = reader.ReadString();
        _atlasPlaces = [];
        for (int left = reader.ReadCount(4 * sizeof(float)); left > 0; left--)
            _atlasPlaces.Add(new(reader.ReadSingle(), reader.ReadSingle(), reader.ReadSingle(), reader.ReadSingle()));
    }

    public void Read(byte[] bytes, int version)
    {
        using var reader = new SceneReader(bytes);
        var (resolution, perPatch) = (reader.ReadInt32(), reader.ReadInt32());
        if (resolution / Math.Max(1, perPatch) > MostPatches)
            throw new InvalidDataException($"grass can't have patches of {perPatch} in a square of {resolution} samples");
        SetDetailResolution(resolution, perPatch);
        for (int left = reader.ReadCount(1); left > 0; left--)
            m_DetailPrototypes.Add(ReadKind(reader));
        PlaceKindsInAtlas();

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
        foreach (var kind in m_DetailPrototypes)
        {
            writer.Write(kind.rect.X);
            writer.Write(kind.rect.Y);
            writer.Write(kind.rect.Width);
            writer.Write(kind.rect.Height);
        }
        return writer.ToArray();
    }

    public byte[] Write()
    {
        using var writer = new SceneWriter();
        writer.Write(_resolution);
        writer.Write(_resolutionPerPatch);
        writer.Write(m_DetailPrototypes.Count);
        m_DetailPrototypes.ForEach(kind => WriteKind(writer, kind));
        writer.Write(_patches.Length);
        foreach (var patch in _patches)
        {
            writer.Write(patch.layerIndices.Count);
            patch.layerIndices.ForEach(writer.Write);
            WriteArray(writer, patch.GetRealNumberOfObjects());
            WriteArray(writer, patch.heights);
        }
        return writer.ToArray();
    }

    private static KDetailPrototype ReadKind(SceneReader reader) => new()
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

    private static void WriteKind(SceneWriter writer, KDetailPrototype kind)
    {
        writer.Write(kind.index);
        writer.Write(kind.path);
        writer.WriteColor4(kind.healthyColor);
        writer.WriteColor4(kind.dryColor);
        writer.Write(kind.minWidth);
        writer.Write(kind.maxWidth);
        writer.Write(kind.minHeight);
        writer.Write(kind.maxHeight);
        writer.Write(kind.noiseSpread);
        writer.Write(kind.bendFactor);
        writer.Write(kind.lightmapFactor);
        writer.Write((int)kind.renderMode);
        writer.Write(kind.usePrototypeMesh);
    }

    /// <summary>Files from before the atlas leave the kinds without a picture.</summary>
    private void PlaceKindsInAtlas()
    {
        if (m_AtlasTexturePath.Length == 0)
            return;
        if (_atlasPlaces.Count < m_DetailPrototypes.Count)
            throw new InvalidDataException($"the atlas has {_atlasPlaces.Count} pictures for {m_DetailPrototypes.Count} kinds of plants");
        foreach (var (kind, place) in m_DetailPrototypes.Zip(_atlasPlaces))
            kind.rect = place;
    }

    private void ReadPatch(SceneReader reader, DetailPatch patch, int version)
    {
        for (int left = reader.ReadCount(sizeof(int)); left > 0; left--)
            patch.AddLayer(reader.ReadInt32());

        bool isShort = version >= FirstVersionWithShortCounts;
        int counts = reader.ReadCount(isShort ? sizeof(ushort) : sizeof(int));
        if (counts > _samples * _samples)
            throw new InvalidDataException($"{counts} counts don't fit into a patch of {_samples} x {_samples} samples");
        for (int i = 0; i < counts; i++)
            patch.numberOfObjects[i] = isShort ? reader.ReadUInt16() : (ushort)reader.ReadInt32();

        if (version < FirstVersionWithHeights || reader.ReadInt32() is not (var heights and > 0))
            return;
        if (heights != _samples * _samples)
            throw new InvalidDataException($"{heights} heights can't fill a patch of {_samples} x {_samples} samples");
        reader.ReadAll<short>(patch.heights = new short[heights]);
    }

    private static void WriteArray<T>(SceneWriter writer, T[]? values) where T : unmanaged
    {
        writer.Write(values?.Length ?? 0);
        writer.WriteAll<T>(values);
    }
}
