using System.Numerics;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Scene.Terrain;

/// <summary>What the map editor paints on cells.</summary>
public enum WalkMakerEditorType
{
    RedGrid = 0,
    GreenGrid = 1,
    YellowGrid = 2,
}

/// <summary>
/// The settings of one scene: the division of its ground, view distances, light, water and camera. A scene's file overwrites many of them.
/// </summary>
public partial class TerrainConfig
{
    // The colours of cells where the walkable grid is shown. "Blur" stands for blue.
    public static readonly Color gridRedColor = Color.FromBytes(136, 0, 64);
    public static readonly Color gridGreenColor = Color.FromBytes(0, 146, 27);
    public static readonly Color gridBlurColor = Color.FromBytes(46, 154, 254);
    public static readonly Color gridLightBlurColor = Color.FromBytes(129, 218, 245);
    public static readonly Color gridYellowColor = Color.FromBytes(150, 140, 0);
    public static readonly Color gridPinkColor = Color.FromBytes(255, 192, 203);

    // The ground: a grid of square regions, each a grid of square tiles.
    public int sceneWidth = 480;
    public int sceneHeight = 480;
    public int tileSize = 32;
    public int reginRows = 3;
    public int reginColumns = 3;
    public int tileCountPerSide = 5;
    public int tileCountPerRegion;
    public int regionSize = 160;

    /// <summary>
    /// How many tiles on each side of the viewer's tile may show their detailed ground, at least 1. The ground beyond is the coarse mesh
    /// of the regions; those without one ignore this. If a tile isn't loaded yet, only those nearer to the viewer are detailed.
    /// </summary>
    public int tileRange = -1;
    public int gridCountPerUnit = 1;
    public int gridResolution = 32;
    public float gridSize = 1;
    public int sceneHeightmapResolution = 480;
    public int tileHeightmapResolution = 32;
    public int waterDepthmapResolution = 64;
    public int splatmapResolution = 32;
    public int sceneSplatsmapWidth;
    public int sceneSplatsmapHeight;
    public int spaltsmapLayers = 4;
    public float defaultTerrainHeight = 50;
    public float maxTerrainHeight = 200;
    public Splat baseSplat = new();
    public bool enableTerrain = true;

    /// <summary>Whether distant tiles are shown by coarse meshes, one for each region.</summary>
    public bool useTerrainCombine;
    public TerrainLODConfig terrainLODConfig = new();
    public int bumpCount;
    public Color terrainSpecColor = Color.White;
    public float terrainShininess = 0.078125f;
    public float terrainGloss = 1;

    // Walking.
    public float blockHeight = 1;
    public float maxReachTerrainHeight = 500;

    /// <summary>Units other than gates and buildings block cells only within this distance from the viewer.</summary>
    public float collisionComputeRange = GameConfigManager.GetIntVal("CollisionComputeRange");

    /// <summary>The floors, obstacles and water of the walkable grid are found on these layers.</summary>
    public int mask = GameLayer.GetCombineMask(
        [GameLayer.Layer_Str_Ground, GameLayer.Layer_Str_Occlusion_Object, GameLayer.Layer_Str_Builder,
            GameLayer.Layer_Str_Builder_NO_Occlusion, GameLayer.Layer_Str_Water]);

    /// <summary>
    /// If the ground's layer is in this mask, all cells of the ground are blocked; the same goes for the floors of bridges. Other layers
    /// have no effect: obstacles are marked without it.
    /// </summary>
    public int occlusionMask = GameLayer.GetCombineMask(
        [GameLayer.Layer_Str_Occlusion_Water, GameLayer.Layer_Str_Occlusion_Object, GameLayer.Layer_Str_Builder]);
    public bool editorWalkData;
    public WalkMakerEditorType walkMakerEditorType = WalkMakerEditorType.GreenGrid;

    // View distances.
    public float tileCullingDistance = 100;
    public float tileCullingFactor = 1;
    public float unitCullingDistance = 10;
    public float cullingBaseDistance = 1;
    public float dynamiCullingDistance = 15;
    public float dynamicCullingFactor = 1;
    public float defautCullingFactor = 2;
    public bool enableCulling = true;
    public bool isShowAll;

    // Camera, sky, fog and weather.
    public Vector3 cameraPosition;
    public float cameraFarClip;
    public Vector3 cameraLocalEulerAngles;
    public bool useGlobalSkybox;
    public bool skyboxFollow;
    public Vector3 skyboxScale = Vector3.One;
    public Color fogColor = new(0.26666668f, 0.8156863f, 1);
    public float startDistance = 6;
    public float globalDensity = 1;
    public float heightScale = 1;
    public float height = 110;
    public Vector4 fogIntensity = Vector4.One;
    public int weather = 1;

    // Light.
    public Color coolColor = Color.White;
    public Color warmColor = Color.White;
    public bool enablePointLight = true;
    public float pointLightRangeMin = 2;
    public float pointLightRangeMax = 5.6f;
    public float pointLightIntensity = 1;
    public Color pointLightColor = Color.White;
    public Vector3 rolePointLightPostion = new(-100.12f, -12.86f, 270.2f);
    public Color rolePointLightColor = Color.White;
    public float rolePointLightRange = 19.7f;
    public float rolePointLightIntensity = 2.68f;

    // Water.
    public Vector4 sunLightDir = new(-0.41f, 0.74f, 0.18f, 0);
    public float waterSpecRange = 46.3f;
    public float waterSpecStrength = 0.84f;
    public float waterDiffRange;
    public float waterDiffStrength;
    public Vector4 waveSpeed = new(2, 2, -2, -2);
    public float waveScale = 0.02f;
    public Color horizonColor = Color.Clear;
    public Texture? colorControl;
    public Texture? waterBumpMap;
    public float defaultWaterHeight = 48;
    public float waterVisibleDepth = 0.5f;
    public float waterAlpha = 1;
    public float reflDistort = 0.44f;
    public float refrDistort = 0.2f;
    public float waterDiffValue;

    /// <summary>Computes the sizes that follow from the others.</summary>
    public void DeriveSizes()
    {
        tileCountPerSide = regionSize / tileSize;
        tileCountPerRegion = tileCountPerSide * tileCountPerSide;
        gridResolution = tileSize * gridCountPerUnit;
        tileHeightmapResolution = gridResolution;
        sceneHeightmapResolution = gridResolution * tileCountPerSide * Math.Max(reginRows, reginColumns);
        gridSize = (float)tileSize / gridResolution;
        sceneSplatsmapWidth = reginColumns * tileCountPerSide * splatmapResolution;
        sceneSplatsmapHeight = reginRows * tileCountPerSide * splatmapResolution;
        sceneWidth = regionSize * reginColumns;
        sceneHeight = regionSize * reginRows;
    }

    /// <summary>
    /// A region's scale and offset in a texture of the whole ground. The highest z is at v = 0, the bottom of the picture.
    /// </summary>
    public Vector4 PlaceOfRegion(int x, int y) => new(1f / reginColumns, 1f / reginRows,
        (x + (reginColumns - 1) / 2) / (float)reginColumns, (reginRows - 1 - y - (reginRows - 1) / 2) / (float)reginRows);
}
