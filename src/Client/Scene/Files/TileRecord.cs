using System.Numerics;
using Orrin.Client.Scene.Regions;

namespace Orrin.Client.Scene.Files;

/// <summary>A ground texture by its asset name, with tiling and offset on a tile.</summary>
public readonly record struct GroundTexture(string Key, Vector4 TilingOffset);

/// <summary>A tile of the ground with the things on it. Tiles are numbered from the middle of their region.</summary>
public sealed class TileRecord(int x, int y)
{
    private const string UnitMarker = "GameObject";

    private const int UnusedBytes = 17;

    public int X { get; } = x;

    public int Y { get; } = y;

    /// <summary>A thing that reaches over several tiles may be listed in each of them.</summary>
    public List<UnitRecord> Units { get; } = [];

    public LightmapPrototype? Lightmap { get; set; }

    /// <summary>Only the first four count. If there are fewer, the scene's base texture takes the other places.</summary>
    public List<GroundTexture> Textures { get; } = [];

    internal static TileRecord Read(SceneReader reader)
    {
        var tile = new TileRecord(reader.ReadInt32(), reader.ReadInt32());
        reader.Skip(UnusedBytes);
        for (int remaining = reader.ReadInt32(); remaining > 0 && reader.ReadString() == UnitMarker; remaining--)
            tile.Units.Add(UnitRecord.Read(reader, reader.ReadInt32()));
        if (reader.ReadBoolean())
            tile.Lightmap = new()
            {
                lightmapIndex = reader.ReadInt32(),
                scale = reader.HasBlock(Tags.LightmapScale) ? reader.ReadSingle() : 1,
                lightmapTilingOffset = reader.ReadVector4(),
            };
        if (reader.HasBlock(Tags.GroundTextures))
            for (int remaining = reader.ReadCount(17); remaining > 0; remaining--)
                tile.Textures.Add(new(reader.ReadString(), reader.ReadVector4()));
        return tile;
    }

    internal void Write(SceneWriter writer)
    {
        writer.Write(X);
        writer.Write(Y);
        writer.WriteZeros(UnusedBytes);
        writer.Write(Units.Count);
        foreach (var unit in Units)
        {
            writer.Write(UnitMarker);
            writer.Write(unit.Id);
            unit.Write(writer);
        }
        writer.Write(Lightmap is not null);
        if (Lightmap is { } lightmap)
        {
            writer.Write(lightmap.lightmapIndex);
            writer.Write(Tags.LightmapScale);
            writer.Write(lightmap.scale);
            writer.Write(lightmap.lightmapTilingOffset);
        }
        writer.Write(Tags.GroundTextures);
        writer.Write(Textures.Count);
        foreach (var (key, tilingOffset) in Textures)
        {
            writer.Write(key);
            writer.Write(tilingOffset);
        }
    }
}
