/*
 * Fills a SceneFile from one stream, a method for each section, in the order in which Read calls
 * them. Nothing stores offsets: each value starts where the last one ended, so a read that is
 * missing, added or moved shifts everything after it. Optional blocks start with a tag; HasBlock
 * has to consume a matching tag and leave any other bytes in place, since the values follow at
 * once. If a block is missing, the property usually keeps its default. The ground comes first
 * because the maps at the end need its sizes.
 */
using System.IO;
using Orrin.Client.Scene.Grass;
using Orrin.Client.Scene.Walking;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Scene.Files;

/// <summary>Reads the blocks in the order of the file. Skipped ones are obsolete.</summary>
public sealed partial class SceneFile
{
    /// <summary>
    /// Limits the side of the whole scene's grid as well as that of the walkable grid, so that a
    /// damaged file is refused before grids of absurd width are created.
    /// </summary>
    private const int MaxCellsPerSide = 4096;

    private void ReadGround(SceneReader reader)
    {
        SceneId = reader.ReadInt32();
        Config.regionSize = reader.ReadInt32();
        Config.tileSize = reader.ReadInt32();
        Config.gridCountPerUnit = reader.HasBlock(Tags.CellsPerUnit) ? reader.ReadInt32() : 1;
        Config.defaultTerrainHeight = reader.ReadSingle();
        Config.maxTerrainHeight = reader.ReadSingle();
        if (reader.HasBlock(Tags.RegionGrid))
        {
            Config.reginColumns = reader.ReadInt32();
            Config.reginRows = reader.ReadInt32();
        }
        // The check must come before the sizes are derived, and both before ReadMaps, which
        // creates the heights and the walkable grid from derived sizes.
        CheckSizes();
        Config.DeriveSizes();

        Config.cameraPosition = reader.ReadVector3();
        // A stored 50 becomes 200 and a stored 5000 becomes 2000; writing the file again stores
        // the changed value.
        Config.cameraFarClip = Math.Clamp(reader.ReadSingle(), 200, 2000);
        if (reader.HasBlock(Tags.CameraAngles))
            Config.cameraLocalEulerAngles = reader.ReadVector3();
        // Repeated ids are consumed but not added, so 7, 3, 7 gives 7, 3.
        if (reader.HasBlock(Tags.SharedUnits))
            for (int remaining = reader.ReadCount(sizeof(int)); remaining > 0; remaining--)
                if (reader.ReadInt32() is var id && !SharedUnits.Contains(id))
                    SharedUnits.Add(id);
        if (reader.HasBlock(Tags.BumpCount))
            Config.bumpCount = reader.ReadInt32();
        if (reader.HasBlock(Tags.GroundShine))
        {
            Config.terrainShininess = reader.ReadSingle();
            Config.terrainGloss = reader.ReadSingle();
            Config.terrainSpecColor = reader.ReadColor4();
        }
    }

    /// <summary>All other sizes are derived from these, so they must be valid.</summary>
    private void CheckSizes()
    {
        // Counts cells along the longer side, in long because the product can exceed an int.
        // Regions of 256 with 2 cells per unit in a grid of 8 x 4 give 256 * 2 * 8 = 4096, which
        // just fits.
        long cells = (long)Config.regionSize * Config.gridCountPerUnit * Math.Max(Config.reginColumns, Config.reginRows);
        // A region must hold at least one tile, which also makes its size positive.
        bool fits = Config.tileSize > 0 && Config.regionSize >= Config.tileSize && Config.gridCountPerUnit > 0
            && Config.reginColumns > 0 && Config.reginRows > 0 && cells <= MaxCellsPerSide;
        if (!fits)
            throw new InvalidDataException($"a scene can't have {Config.reginColumns} x {Config.reginRows} regions of {Config.regionSize} with tiles of {Config.tileSize}");
    }

    private void ReadSky(SceneReader reader)
    {
        // C# evaluates arguments from left to right, so the order of the record's parameters is
        // the order in the file. The same holds for the other records that are filled this way.
        if (reader.HasBlock(Tags.Fog))
            Fog = new(reader.ReadBoolean(), (FogKind)reader.ReadInt32(), reader.ReadColor3(),
                reader.ReadSingle(), reader.ReadSingle(), reader.ReadSingle());
        // A name follows only after a 1. Any other number gives the empty string for a plain
        // background, and a missing block leaves null.
        if (reader.HasBlock(Tags.Sky))
            SkyMaterial = reader.ReadInt32() == 1 ? reader.ReadString() : "";
        if (reader.HasBlock(Tags.ShowsGround))
            Config.enableTerrain = reader.ReadBoolean();
        if (reader.HasBlock(Tags.Weather))
            Config.weather = reader.ReadInt32();
        if (reader.HasBlock(Tags.SkyFollows))
            Config.skyboxFollow = reader.ReadBoolean();
        if (reader.HasBlock(Tags.SkyScale))
            Config.skyboxScale = reader.ReadVector3();
        // Without the tag a single untagged colour stands here, so the else branch has to consume
        // it.
        if (reader.HasBlock(Tags.Ambient))
            Ambient = new(reader.ReadInt32(),
                reader.ReadColor4(), reader.ReadColor4(), reader.ReadColor4(), reader.ReadColor4(), reader.ReadSingle());
        else
            AmbientLight = reader.ReadColor4();
    }

    private void ReadSun(SceneReader reader)
    {
        if (reader.HasBlock(Tags.SunFlare))
            Flare = new(reader.ReadVector3(), reader.ReadQuaternion(), reader.ReadString(), reader.ReadColor4(),
                reader.ReadSingle(), reader.ReadSingle());
        if (reader.HasBlock(Tags.ShowsSun))
            ShowsSun = reader.ReadBoolean();
        if (reader.HasBlock(Tags.Unused660002))
            reader.Skip(sizeof(int));
        // The light is built in two steps because the tag of the shadows stands between its
        // intensity and its remaining values.
        var light = new SunLight(reader.ReadColor4(), reader.ReadQuaternion(), reader.ReadSingle());
        var shadows = reader.HasBlock(Tags.SunShadows) ? (ShadowKind)reader.ReadInt32() : ShadowKind.None;
        // The initializers run in the order of the text, which must stay that of the file. The
        // switch is stored as a float, and anything above 0 means on.
        Sun = light with
        {
            Shadows = shadows,
            ShadowStrength = reader.ReadSingle(),
            ShadowBias = reader.ReadSingle(),
            IsOn = reader.ReadSingle() > 0
        };
        reader.Skip(sizeof(float));
    }

    private void ReadLook(SceneReader reader)
    {
        if (reader.HasBlock(Tags.Unused10010))
        {
            reader.Skip(12 * sizeof(float));
            reader.ReadString();
            reader.ReadString();
        }
        if (reader.HasBlock(Tags.WaterShine))
        {
            Config.waterSpecRange = reader.ReadSingle();
            Config.waterSpecStrength = reader.ReadSingle();
            Config.sunLightDir = reader.ReadVector4();
        }
        // These bytes have no tag and are skipped in every file, unlike the obsolete block above.
        reader.Skip(UnusedLookBytes);
        if (reader.HasBlock(Tags.LampRanges))
        {
            Config.pointLightRangeMax = reader.ReadSingle();
            Config.pointLightRangeMin = reader.ReadSingle();
            Config.pointLightIntensity = reader.ReadSingle();
        }
        if (reader.HasBlock(Tags.LampColor))
        {
            // The stored switch is consumed to reach the colour but not kept: after this block the
            // point light is off, whatever the file says.
            reader.ReadBoolean();
            Config.enablePointLight = false;
            Config.pointLightColor = reader.ReadColor3();
        }
        if (reader.HasBlock(Tags.RoleLamp))
        {
            Config.rolePointLightPostion = reader.ReadVector3();
            Config.rolePointLightColor = reader.ReadColor3();
            Config.rolePointLightRange = reader.ReadSingle();
            Config.rolePointLightIntensity = reader.ReadSingle();
        }
        // The settings are read even for a repeated name, as they are an argument of TryAdd; then
        // the repetition ends the reading with an exception.
        if (reader.HasBlock(Tags.PostEffects))
            for (int remaining = reader.ReadCount(5); remaining > 0; remaining--)
                if (reader.ReadString() is var name && !PostEffects.TryAdd(name, reader.ReadBlob()))
                    throw new InvalidDataException($"post effect {name} stands there twice");
        if (reader.HasBlock(Tags.Tints))
        {
            Config.coolColor = reader.ReadColor4();
            Config.warmColor = reader.ReadColor4();
        }
        Config.baseSplat.key = reader.ReadString();
        Config.baseSplat.tilingOffset = reader.ReadVector4();
    }

    private void ReadDistances(SceneReader reader)
    {
        LastUnitId = reader.ReadInt32();
        // A stored 90 becomes 150, while larger distances stay as they are.
        Config.tileCullingDistance = Math.Max(150, reader.ReadSingle());
        if (reader.HasBlock(Tags.TileRange))
            Config.tileRange = reader.ReadInt32();
        Config.cullingBaseDistance = reader.ReadSingle();
        Config.unitCullingDistance = reader.ReadSingle();
        if (reader.HasBlock(Tags.BodyDistance))
            Config.dynamiCullingDistance = reader.ReadSingle();
        if (reader.HasBlock(Tags.Unused10023))
            reader.Skip(sizeof(float));
        if (reader.HasBlock(Tags.Unused10024))
            reader.Skip(sizeof(float));
        if (reader.HasBlock(Tags.Unused20003))
            for (int remaining = reader.ReadCount(5); remaining > 0; remaining--)
            {
                reader.Skip(sizeof(int));
                reader.ReadString();
            }
        if (reader.HasBlock(Tags.PreloadedUnits))
            for (int remaining = reader.ReadCount(1); remaining > 0; remaining--)
                PreloadedUnits.Add(reader.ReadString());
        LightmapCount = reader.ReadInt32();
        if (reader.HasBlock(Tags.Unused10008))
            reader.Skip(sizeof(int));
        // The names are consumed to reach the maps and then dropped. The writer makes new ones
        // from the count alone.
        for (int i = 0; i < LightmapCount; i++)
            reader.ReadString();
    }

    private void ReadMaps(SceneReader reader)
    {
        // Needs the sizes that ReadGround has checked and derived.
        Heights = new(Config.sceneHeightmapResolution, Config.maxTerrainHeight, Config.defaultTerrainHeight);
        Heights.ReadHeights(reader);
        ReadGrass(reader);
        ReadWalkable(reader);
    }

    private void ReadGrass(SceneReader reader)
    {
        // Too few bytes for a tag mean that the file ends after the heights, and Grass stays null.
        if (reader.Remaining < sizeof(int))
            return;
        Grass = new();
        Grass.SetDetailResolution(512, 64);
        // Tries the version tags in their order until one matches. Find returns 0 if none does;
        // Grass then stays as an empty object, and the bytes are left for ReadWalkable.
        int version = Array.Find(DetailDataBase.Versions, reader.HasBlock);
        if (version == 0)
            return;
        if (version >= DetailDataBase.FirstVersionWithAtlas)
            Grass.ReadAtlas(reader.ReadBlob());
        Grass.Read(reader.ReadBlob(), version);
        // The first version in the list has no wind values. Reading them anyway would eat into the
        // walkable data.
        if (version == DetailDataBase.Versions[0])
            return;
        Grass.WavingGrassStrength = reader.ReadSingle();
        Grass.WavingGrassAmount = reader.ReadSingle();
        Grass.WavingGrassSpeed = reader.ReadSingle();
    }

    private void ReadWalkable(SceneReader reader)
    {
        // The old tag is tried only if the current one is missing; without either, Walkable stays
        // null.
        bool isCurrent = reader.HasBlock(TerrainWalkableData.Tag);
        if (!isCurrent && !reader.HasBlock(TerrainWalkableData.OldTag))
            return;

        var (width, height, floors) = (reader.ReadInt32(), reader.ReadInt32(), reader.ReadInt32());
        // The header is checked before the grid is created from it.
        if (width is < 1 or > MaxCellsPerSide || height is < 1 or > MaxCellsPerSide || floors < 1)
            throw new InvalidDataException($"a walkable grid can't have {width} x {height} cells on {floors} floors");
        Walkable = new(Config.gridSize, floors, width, height);
        if (isCurrent)
            Walkable.ReadCombineData(reader);
        else
            Walkable.ReadOldCombineData(reader);
        // A file may end after the cells, so the marker data is read only if bytes are left.
        if (reader.Remaining > 0)
            Walkable.ReadEditerWalkMakerData(reader);
    }
}
