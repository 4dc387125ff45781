/*
 * Writes a SceneFile as the bytes that the reading half expects, with a matching method for each
 * section. The order of the calls and of the values is the format itself, so a change here needs
 * the same change there. A tag stands directly before its values because the reader looks for it
 * at that place. Most tagged blocks are written in any case; those for null properties are left
 * out, and reading then gives the default again. Some obsolete values have no tag and are replaced
 * by zeros to keep the distance.
 */
using Orrin.Client.Scene.Grass;
using Orrin.Client.Scene.Walking;

namespace Orrin.Client.Scene.Files;

/// <summary>Writes the blocks in the order of the file, without the obsolete ones.</summary>
public sealed partial class SceneFile
{
    /// <summary>Twelve numbers that every file has and that aren't used.</summary>
    private const int UnusedLookBytes = 12 * sizeof(float);

    /// <summary>
    /// The tagged blocks are written even if the file that was read lacked them, so their defaults
    /// become stored values. Derived sizes aren't stored, as the reader derives them again.
    /// </summary>
    private void WriteGround(SceneWriter writer)
    {
        writer.Write(SceneId);
        writer.Write(Config.regionSize);
        writer.Write(Config.tileSize);
        writer.Write(Tags.CellsPerUnit);
        writer.Write(Config.gridCountPerUnit);
        writer.Write(Config.defaultTerrainHeight);
        writer.Write(Config.maxTerrainHeight);
        writer.Write(Tags.RegionGrid);
        writer.Write(Config.reginColumns);
        writer.Write(Config.reginRows);
        writer.Write(Config.cameraPosition);
        writer.Write(Config.cameraFarClip);
        writer.Write(Tags.CameraAngles);
        writer.Write(Config.cameraLocalEulerAngles);
        writer.Write(Tags.SharedUnits);
        // The count must come first, since the reader uses it to know where the ids end.
        writer.Write(SharedUnits.Count);
        SharedUnits.ForEach(writer.Write);
        writer.Write(Tags.BumpCount);
        writer.Write(Config.bumpCount);
        writer.Write(Tags.GroundShine);
        writer.Write(Config.terrainShininess);
        writer.Write(Config.terrainGloss);
        writer.WriteColor4(Config.terrainSpecColor);
    }

    private void WriteSky(SceneWriter writer)
    {
        if (Fog is { } fog)
        {
            writer.Write(Tags.Fog);
            writer.Write(fog.IsOn);
            writer.Write((int)fog.Kind);
            writer.WriteColor3(fog.Color);
            writer.Write(fog.Density);
            writer.Write(fog.Start);
            writer.Write(fog.End);
        }
        // Keeps three cases apart: null writes no block, an empty name writes a 0 alone, and a
        // real name writes a 1 and the name.
        if (SkyMaterial is { } sky)
        {
            writer.Write(Tags.Sky);
            writer.Write(sky.Length > 0 ? 1 : 0);
            if (sky.Length > 0)
                writer.Write(sky);
        }
        writer.Write(Tags.ShowsGround);
        writer.Write(Config.enableTerrain);
        writer.Write(Tags.Weather);
        writer.Write(Config.weather);
        writer.Write(Tags.SkyFollows);
        writer.Write(Config.skyboxFollow);
        writer.Write(Tags.SkyScale);
        writer.Write(Config.skyboxScale);
        // The single colour has no tag, and the reader takes it when it doesn't find the ambient
        // tag. Returning here skips nothing else as long as the ambient light ends the section.
        if (Ambient is not { } ambient)
        {
            writer.WriteColor4(AmbientLight);
            return;
        }
        writer.Write(Tags.Ambient);
        writer.Write(ambient.Mode);
        writer.WriteColor4(ambient.Light);
        writer.WriteColor4(ambient.Sky);
        writer.WriteColor4(ambient.Equator);
        writer.WriteColor4(ambient.Ground);
        writer.Write(ambient.Intensity);
    }

    private void WriteSun(SceneWriter writer)
    {
        writer.Write(Tags.SunFlare);
        writer.Write(Flare.Position);
        writer.Write(Flare.Rotation);
        writer.Write(Flare.Name);
        writer.WriteColor4(Flare.Color);
        writer.Write(Flare.Brightness);
        writer.Write(Flare.FadeSpeed);
        writer.Write(Tags.ShowsSun);
        writer.Write(ShowsSun);
        writer.WriteColor4(Sun.Color);
        writer.Write(Sun.Rotation);
        writer.Write(Sun.Intensity);
        // This tag belongs between the light's intensity and the shadow's strength, where the
        // reader looks for it.
        writer.Write(Tags.SunShadows);
        writer.Write((int)Sun.Shadows);
        writer.Write(Sun.ShadowStrength);
        writer.Write(Sun.ShadowBias);
        // Stored as a float because the reader compares a float with 0.
        writer.Write(Sun.IsOn ? 1f : 0);
        writer.WriteZeros(sizeof(float));
    }

    private void WriteLook(SceneWriter writer)
    {
        writer.Write(Tags.WaterShine);
        writer.Write(Config.waterSpecRange);
        writer.Write(Config.waterSpecStrength);
        writer.Write(Config.sunLightDir);
        // The reader skips these 48 bytes without a check; if they were missing, it would skip the
        // lamp blocks instead.
        writer.WriteZeros(UnusedLookBytes);
        writer.Write(Tags.LampRanges);
        writer.Write(Config.pointLightRangeMax);
        writer.Write(Config.pointLightRangeMin);
        writer.Write(Config.pointLightIntensity);
        writer.Write(Tags.LampColor);
        // The reader ignores the value, but its place must be filled because the colour follows
        // it.
        writer.Write(Config.enablePointLight);
        writer.WriteColor3(Config.pointLightColor);
        writer.Write(Tags.RoleLamp);
        writer.Write(Config.rolePointLightPostion);
        writer.WriteColor3(Config.rolePointLightColor);
        writer.Write(Config.rolePointLightRange);
        writer.Write(Config.rolePointLightIntensity);
        writer.Write(Tags.PostEffects);
        writer.Write(PostEffects.Count);
        // The names are keys of a dictionary, so none is written twice, which the reader would
        // refuse.
        foreach (var (name, settings) in PostEffects)
        {
            writer.Write(name);
            writer.WriteBlob(settings);
        }
        writer.Write(Tags.Tints);
        writer.WriteColor4(Config.coolColor);
        writer.WriteColor4(Config.warmColor);
        // The base texture has no tag and ends the section, so it must be written even if nothing
        // was set.
        writer.Write(Config.baseSplat.key);
        writer.Write(Config.baseSplat.tilingOffset);
    }

    private void WriteDistances(SceneWriter writer)
    {
        writer.Write(LastUnitId);
        writer.Write(Config.tileCullingDistance);
        writer.Write(Tags.TileRange);
        writer.Write(Config.tileRange);
        writer.Write(Config.cullingBaseDistance);
        writer.Write(Config.unitCullingDistance);
        writer.Write(Tags.BodyDistance);
        writer.Write(Config.dynamiCullingDistance);
        writer.Write(Tags.PreloadedUnits);
        writer.Write(PreloadedUnits.Count);
        PreloadedUnits.ForEach(writer.Write);
        writer.Write(LightmapCount);
        // A count of 2 gives the names LightmapFarJPG-0 and LightmapFarJPG-1. The count must not
        // be negative, or Range throws.
        foreach (int lightmap in Enumerable.Range(0, LightmapCount))
            writer.Write($"LightmapFarJPG-{lightmap}");
    }

    private void WriteMaps(SceneWriter writer)
    {
        Heights.WriteHeights(writer);
        if (Grass is { } grass)
        {
            // The last version's tag promises an atlas, the grass itself and three wind values, in
            // this order, whichever version was read.
            writer.Write(DetailDataBase.Versions[^1]);
            writer.WriteBlob(grass.WriteAtlas());
            writer.WriteBlob(grass.Write());
            writer.Write(grass.WavingGrassStrength);
            writer.Write(grass.WavingGrassAmount);
            writer.Write(grass.WavingGrassSpeed);
        }
        if (Walkable is not { } walkable)
            return;
        // Width, height and floors come before the cells because the reader checks them and
        // creates the grid from them first.
        writer.Write(TerrainWalkableData.Tag);
        writer.Write(walkable.GetWidth());
        writer.Write(walkable.GetHeight());
        writer.Write(walkable.GetFloorCount());
        walkable.WriterCombineData(writer);
        // Must stay last: the reader takes whatever is left after the cells for this data.
        walkable.WriterEditerWalkMakerData(writer);
    }
}
