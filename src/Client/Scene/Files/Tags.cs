/*
 * Lists the numbers that announce optional blocks in scene and region files. SceneReader.HasBlock
 * compares the next integer with one of them, consumes it on a match and otherwise steps back, so
 * a missing block costs nothing. A tag therefore has to differ from whatever the following field
 * can hold at that place.
 */
namespace Orrin.Client.Scene.Files;

/// <summary>The tags of optional blocks. The same number may have another meaning elsewhere in a file.</summary>
internal static class Tags
{
    public const int CellsPerUnit = 60001;
    public const int RegionGrid = 10001;
    public const int CameraAngles = 10031;
    public const int SharedUnits = 33111;
    public const int BumpCount = 60003;
    public const int GroundShine = 60004;
    public const int Fog = 10032;
    public const int Sky = 10012;
    public const int ShowsGround = 13001;
    public const int Weather = 10041;
    public const int SkyFollows = 10045;
    public const int SkyScale = 10046;
    public const int Ambient = 660001;
    public const int SunFlare = 10047;
    public const int ShowsSun = 10048;
    public const int SunShadows = 500001;
    public const int WaterShine = 10017;
    public const int LampRanges = 10021;
    public const int LampColor = 10051;
    public const int RoleLamp = 10022;
    public const int PostEffects = 70000;
    public const int Tints = 70001;
    public const int TileRange = 60001;
    public const int BodyDistance = 10018;
    public const int PreloadedUnits = 20004;

    public const int Unused660002 = 660002;
    public const int Unused10010 = 10010;
    public const int Unused10023 = 10023;
    public const int Unused10024 = 10024;
    public const int Unused20003 = 20003;
    /// <summary>
    /// UnitRecord.Read skips the four bytes after this tag, and UnitRecord.Write leaves the block
    /// out.
    /// </summary>
    public const int Unused10008 = 10008;

    // Region files.
    public const int RegionScene = 10013;
    public const int LightmapScale = 10007;
    public const int GroundTextures = 10006;
    public const int UnitType = 10009;
    /// <summary>
    /// Equals GroundTextures without a clash: this one is looked for inside a thing's lightmap
    /// entry, the other after the tile's lightmap.
    /// </summary>
    public const int UnitLightmapScale = 10006;
    public const int UnitSize = 10020;
    public const int UnitMerge = 20001;
    public const int UnitDistance = 20002;
    public const int UnitShare = 39999;
    public const int UnitCentre = 40001;
}
