using System.Numerics;
using Orrin.Client.Scene.Regions;
using Orrin.Client.Units;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Scene.Files;

/// <summary>The light of a lamp, which only the tools that bake light use.</summary>
/// <param name="Kind">0 spot, 2 point, 3 area.</param>
public sealed record LampRecord(
    int Kind, Color Color, float Intensity, ShadowKind Shadows, float ShadowStrength, float ShadowBias,
    float Range, float SpotAngle, int Mask);

/// <summary>A thing that stands in a scene, as region files tell it. Its number is unique in the scene.</summary>
public sealed class UnitRecord
{
    public int Id { get; set; }

    /// <summary>The asset name of its template, without a suffix.</summary>
    public string Template { get; set; } = "";

    public UnitType Type { get; set; }

    public LampRecord? Lamp { get; set; }

    public List<LightmapPrototype> Lightmaps { get; } = [];

    public int LightmapSize { get; set; } = 1024;

    public Vector3 Position { get; set; }

    public Quaternion Rotation { get; set; } = Quaternion.Identity;

    public Vector3 Scale { get; set; } = Vector3.One;

    /// <summary>How far it is seen.</summary>
    public StaticUnitType Size { get; set; }

    /// <summary>The thing that this one was merged into and that is shown for it; -1 for none.</summary>
    public int MergedInto { get; set; } = -1;

    public List<int> MergedUnits { get; } = [];

    /// <summary>The diagonal of its box, by which things of the default size are seen.</summary>
    public float CullingFactor { get; set; }

    public float DistanceOffset { get; set; }

    /// <summary>Scenes that share this key hand the thing over instead of loading it anew; -1 for none.</summary>
    public int ShareId { get; set; } = -1;

    /// <summary>Distances are measured to here; null for the position.</summary>
    public Vector3? Centre { get; set; }

    internal static UnitRecord Read(SceneReader reader, int id)
    {
        var unit = new UnitRecord { Id = id, Template = reader.ReadString() };
        if (reader.HasBlock(Tags.Unused10008))
            reader.Skip(sizeof(int));
        if (reader.HasBlock(Tags.UnitType))
            unit.Type = (UnitType)reader.ReadInt32();
        if (unit.Type == UnitType.UnitType_Light)
            unit.Lamp = ReadLamp(reader);
        reader.Skip(reader.ReadCount(sizeof(int)) * sizeof(int));
        for (int left = reader.ReadCount(6 * sizeof(int)); left > 0; left--)
            unit.Lightmaps.Add(ReadLightmap(reader));
        unit.LightmapSize = reader.ReadInt32();
        unit.Position = reader.ReadVector3();
        unit.Rotation = reader.ReadQuaternion();
        unit.Scale = reader.ReadVector3();
        unit.ReadSight(reader);
        return unit;
    }

    internal void Write(SceneWriter writer)
    {
        writer.Write(Template);
        writer.Write(Tags.UnitType);
        writer.Write((int)Type);
        if (Type == UnitType.UnitType_Light)
            WriteLamp(writer, Lamp ?? new(2, Color.White, 1, ShadowKind.None, 1, 0.05f, 10, 30, Camera.AllLayers));
        writer.Write(0);
        writer.Write(Lightmaps.Count);
        Lightmaps.ForEach(place => WriteLightmap(writer, place));
        writer.Write(LightmapSize);
        writer.Write(Position);
        writer.Write(Rotation);
        writer.Write(Scale);
        WriteSight(writer);
    }

    private void ReadSight(SceneReader reader)
    {
        if (reader.HasBlock(Tags.UnitSize))
            Size = (StaticUnitType)reader.ReadInt32();
        if (reader.HasBlock(Tags.UnitMerge))
        {
            MergedInto = reader.ReadInt32();
            for (int left = reader.ReadBoolean() ? reader.ReadCount(sizeof(int)) : 0; left > 0; left--)
                MergedUnits.Add(reader.ReadInt32());
        }
        CullingFactor = reader.ReadSingle();
        if (reader.HasBlock(Tags.UnitDistance))
            DistanceOffset = reader.ReadSingle();
        if (reader.HasBlock(Tags.UnitShare))
            ShareId = reader.ReadInt32();
        bool hasCentre = reader.HasBlock(Tags.UnitCentre);
        var centre = reader.ReadVector3();
        Centre = hasCentre ? centre : null;
        reader.Skip(2 * sizeof(float));
    }

    private void WriteSight(SceneWriter writer)
    {
        writer.Write(Tags.UnitSize);
        writer.Write((int)Size);
        writer.Write(Tags.UnitMerge);
        writer.Write(MergedInto);
        writer.Write(MergedUnits.Count > 0);
        if (MergedUnits.Count > 0)
        {
            writer.Write(MergedUnits.Count);
            MergedUnits.ForEach(writer.Write);
        }
        writer.Write(CullingFactor);
        writer.Write(Tags.UnitDistance);
        writer.Write(DistanceOffset);
        writer.Write(Tags.UnitShare);
        writer.Write(ShareId);
        writer.Write(Tags.UnitCentre);
        writer.Write(Centre ?? Position);
        writer.WriteZeros(2 * sizeof(float));
    }

    private static LightmapPrototype ReadLightmap(SceneReader reader) => new()
    {
        rendererChildIndex = reader.ReadInt32(),
        lightmapIndex = reader.ReadInt32(),
        scale = reader.HasBlock(Tags.UnitLightmapScale) ? reader.ReadSingle() : 1,
        lightmapTilingOffset = reader.ReadVector4(),
    };

    private static void WriteLightmap(SceneWriter writer, LightmapPrototype place)
    {
        writer.Write(place.rendererChildIndex);
        writer.Write(place.lightmapIndex);
        writer.Write(Tags.UnitLightmapScale);
        writer.Write(place.scale);
        writer.Write(place.lightmapTilingOffset);
    }

    private static LampRecord ReadLamp(SceneReader reader)
    {
        var lamp = new LampRecord(reader.ReadInt32(), reader.ReadColor4(), reader.ReadSingle(), (ShadowKind)reader.ReadInt32(),
            reader.ReadSingle(), reader.ReadSingle(), 0, 0, 0);
        reader.Skip(2 * sizeof(int));
        return lamp with { Range = reader.ReadSingle(), SpotAngle = reader.ReadSingle(), Mask = reader.ReadInt32() };
    }

    private static void WriteLamp(SceneWriter writer, LampRecord lamp)
    {
        writer.Write(lamp.Kind);
        writer.WriteColor4(lamp.Color);
        writer.Write(lamp.Intensity);
        writer.Write((int)lamp.Shadows);
        writer.Write(lamp.ShadowStrength);
        writer.Write(lamp.ShadowBias);
        writer.WriteZeros(2 * sizeof(int));
        writer.Write(lamp.Range);
        writer.Write(lamp.SpotAngle);
        writer.Write(lamp.Mask);
    }
}
