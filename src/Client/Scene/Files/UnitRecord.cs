/*
 * Holds one thing placed on a tile and converts it to and from its bytes in a region file.
 * TileRecord handles the marker and the id, so both Read and Write start at the template's name.
 * The fields carry no names or lengths, hence the two methods and their helpers must keep exactly
 * the same order. Read accepts records that lack tagged blocks and then keeps the defaults set
 * here.
 */
using System.Numerics;
using Orrin.Client.Scene.Regions;
using Orrin.Client.Units;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Scene.Files;

/// <summary>The light of a lamp. The game doesn't use it.</summary>
/// <param name="Kind">0 spot, 2 point, 3 area.</param>
public sealed record LampRecord(
    int Kind, Color Color, float Intensity, ShadowKind Shadows, float ShadowStrength, float ShadowBias,
    float Range, float SpotAngle, int Mask);

/// <summary>A thing in a region file. Records with the same id stand for the same thing.</summary>
public sealed class UnitRecord
{
    /// <summary>
    /// 0 means not numbered yet; SceneGround.Add then assigns the scene's highest id plus one.
    /// </summary>
    public int Id { get; set; }

    /// <summary>The asset name of the thing's template, without a suffix.</summary>
    public string Template { get; set; } = "";

    public UnitType Type { get; set; }

    /// <summary>
    /// Read fills it only for UnitType_Light. For any other type Write ignores it.
    /// </summary>
    public LampRecord? Lamp { get; set; }

    public List<LightmapPrototype> Lightmaps { get; } = [];

    /// <summary>
    /// The default serves new records only, since Read takes this field from the file in each case.
    /// </summary>
    public int LightmapSize { get; set; } = 1024;

    /// <summary>
    /// SceneGround.Add picks the tile from this once, so a later change leaves the record in the
    /// tile it had.
    /// </summary>
    public Vector3 Position { get; set; }

    public Quaternion Rotation { get; set; } = Quaternion.Identity;

    public Vector3 Scale { get; set; } = Vector3.One;

    /// <summary>The size class, on which the view distance depends.</summary>
    public StaticUnitType Size { get; set; }

    /// <summary>The id of the thing into which this one was merged; -1 for none.</summary>
    public int MergedInto { get; set; } = -1;

    public List<int> MergedUnits { get; } = [];

    /// <summary>The view distance of things of the default size grows with it; 0 stands for a default.</summary>
    public float CullingFactor { get; set; }

    public float DistanceOffset { get; set; }

    /// <summary>
    /// Consecutive scenes that list this id in <see cref="SceneFile.SharedUnits"/> share the thing's model; -1 for none.
    /// </summary>
    public int ShareId { get; set; } = -1;

    /// <summary>The point to which distances are measured; null for the position.</summary>
    public Vector3? Centre { get; set; }

    internal static UnitRecord Read(SceneReader reader, int id)
    {
        var unit = new UnitRecord { Id = id, Template = reader.ReadString() };
        if (reader.HasBlock(Tags.Unused10008))
            reader.Skip(sizeof(int));
        // The type has to be known before the next step, because a lamp has no tag of its own and
        // only the type tells that it follows.
        if (reader.HasBlock(Tags.UnitType))
            unit.Type = (UnitType)reader.ReadInt32();
        if (unit.Type == UnitType.UnitType_Light)
            unit.Lamp = ReadLamp(reader);
        // Passes over a list of integers that the record doesn't keep: a count of 3 moves the
        // reader 12 bytes beyond the count.
        reader.Skip(reader.ReadCount(sizeof(int)) * sizeof(int));
        // 24 bytes is the smallest lightmap entry, two integers and four floats. An entry with a
        // scale block takes 32, so the check catches absurd counts but isn't an exact measure.
        for (int remaining = reader.ReadCount(6 * sizeof(int)); remaining > 0; remaining--)
            unit.Lightmaps.Add(ReadLightmap(reader));
        unit.LightmapSize = reader.ReadInt32();
        unit.Position = reader.ReadVector3();
        unit.Rotation = reader.ReadQuaternion();
        unit.Scale = reader.ReadVector3();
        unit.ReadVisibility(reader);
        return unit;
    }

    internal void Write(SceneWriter writer)
    {
        writer.Write(Template);
        writer.Write(Tags.UnitType);
        writer.Write((int)Type);
        // Read expects lamp data after this type, so a light without a lamp gets a white point
        // lamp with intensity 1 and range 10.
        if (Type == UnitType.UnitType_Light)
            WriteLamp(writer, Lamp ?? new(2, Color.White, 1, ShadowKind.None, 1, 0.05f, 10, 30, Camera.AllLayers));
        // An empty list, in the place of the integers that Read skips.
        writer.Write(0);
        writer.Write(Lightmaps.Count);
        Lightmaps.ForEach(lightmap => WriteLightmap(writer, lightmap));
        writer.Write(LightmapSize);
        writer.Write(Position);
        writer.Write(Rotation);
        writer.Write(Scale);
        WriteVisibility(writer);
    }

    private void ReadVisibility(SceneReader reader)
    {
        if (reader.HasBlock(Tags.UnitSize))
            Size = (StaticUnitType)reader.ReadInt32();
        if (reader.HasBlock(Tags.UnitMerge))
        {
            MergedInto = reader.ReadInt32();
            // The flag tells whether a count follows at all. When it is false, the next bytes
            // already belong to the culling factor, so no count may be read.
            for (int remaining = reader.ReadBoolean() ? reader.ReadCount(sizeof(int)) : 0; remaining > 0; remaining--)
                MergedUnits.Add(reader.ReadInt32());
        }
        CullingFactor = reader.ReadSingle();
        if (reader.HasBlock(Tags.UnitDistance))
            DistanceOffset = reader.ReadSingle();
        if (reader.HasBlock(Tags.UnitShare))
            ShareId = reader.ReadInt32();
        // The tag only tells whether the point counts. Its three floats are in the file either way
        // and must be read, or all that follows would be out of step.
        bool hasCentre = reader.HasBlock(Tags.UnitCentre);
        var centre = reader.ReadVector3();
        Centre = hasCentre ? centre : null;
        reader.Skip(2 * sizeof(float));
    }

    private void WriteVisibility(SceneWriter writer)
    {
        writer.Write(Tags.UnitSize);
        writer.Write((int)Size);
        writer.Write(Tags.UnitMerge);
        writer.Write(MergedInto);
        writer.Write(MergedUnits.Count > 0);
        // Without merged things not even a zero count is written, to match the flag that
        // ReadVisibility tests.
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
        // The tag is stored even if no centre is set, so a null centre comes back as the position.
        writer.Write(Centre ?? Position);
        writer.WriteZeros(2 * sizeof(float));
    }

    /// <summary>
    /// Initializers run in the order written, which is the order in the file; sorting these lines
    /// would break the reading.
    /// </summary>
    private static LightmapPrototype ReadLightmap(SceneReader reader) => new()
    {
        rendererChildIndex = reader.ReadInt32(),
        lightmapIndex = reader.ReadInt32(),
        scale = reader.HasBlock(Tags.UnitLightmapScale) ? reader.ReadSingle() : 1,
        lightmapTilingOffset = reader.ReadVector4(),
    };

    private static void WriteLightmap(SceneWriter writer, LightmapPrototype lightmap)
    {
        writer.Write(lightmap.rendererChildIndex);
        writer.Write(lightmap.lightmapIndex);
        writer.Write(Tags.UnitLightmapScale);
        writer.Write(lightmap.scale);
        writer.Write(lightmap.lightmapTilingOffset);
    }

    private static LampRecord ReadLamp(SceneReader reader)
    {
        // Arguments are evaluated from left to right, so they follow the file. The last three are
        // zero for now, as their values come only after eight bytes that are skipped.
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
        // Fills the eight bytes that ReadLamp skips, so that the range is found where it is
        // expected.
        writer.WriteZeros(2 * sizeof(int));
        writer.Write(lamp.Range);
        writer.Write(lamp.SpotAngle);
        writer.Write(lamp.Mask);
    }
}
