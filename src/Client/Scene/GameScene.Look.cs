/*
 * Gives the scene the look that its file describes. ApplyLook runs once while the file is read: it
 * copies fog, ambient light and sky into the world's shared Atmosphere and creates the sun. In
 * each frame UpdateView first calls FindCamera, which passes the settings to the camera when it
 * finds one, and ends with UpdateLook, which draws the grass and moves the sky dome. EndLook
 * releases what the scene made and clears its sky, lightmaps and hill shade from the Atmosphere.
 */
using System.Numerics;
using Orrin.Client.Presentation;
using Orrin.Client.Resources;
using Orrin.Client.Scene.Files;
using Orrin.Client.Scene.Grass;
using Orrin.Client.Scene.Terrain;
using Orrin.Engine.Drawing;
using Orrin.Engine.Platform;

namespace Orrin.Client.Scene;

/// <summary>Camera, sun, sky, fog, ambient light and grass. Post effects are in GameScene.Effects.cs.</summary>
public partial class GameScene
{
    private const int CreatureMask = GameLayer.Mask_NPC | GameLayer.Mask_Monster | GameLayer.Mask_Worship;
    private const int WindowMask = GameLayer.Mask_UIModel | GameLayer.Mask_UI | GameLayer.Mask_UIEffect;

    /// <summary>The share of the sky's distance to the viewer that remains after each frame.</summary>
    private const float SkyLag = 0.2f;

    private const float GrassDistance = 85;
    private const float PlainGrassDistance = 45;

    /// <summary>
    /// Passed to the grass renderer until loading has ended, then 1 takes its place. Loading lasts
    /// at least as long as the renderer is growing.
    /// </summary>
    private const int MaxPendingPlotsWhileLoading = 4;

    private SceneFog? _fog;

    public Camera? mainCamera { get; private set; }

    public Light? sunLight { get; private set; }

    /// <summary>The picture of the sun.</summary>
    public Node? sunIns { get; private set; }

    /// <summary>The sky dome, if the scene has one.</summary>
    public Node? skybox { get; set; }

    /// <summary>Draws the grass; null while there is none.</summary>
    public DetailRenderer? detailRenderer { get; private set; }

    /// <summary>Chooses which units cast real-time shadows.</summary>
    public void UpdateModelShadow()
    {
        if (sunLight == null)
            return;
        // Window layers are left out in all cases, the others only while their switch is off. With
        // the player's switch on and the NPCs' off, the mask is all layers but the windows' and
        // the creatures'.
        int excluded = WindowMask
            | (ObjectManager.openRealtimeShadowForMain ? 0 : GameLayer.Mask_Player)
            | (ObjectManager.openRealtimeShadowForNPC ? 0 : CreatureMask);
        sunLight.Mask = ~excluded;
    }

    /// <summary>Moves the sky dome after the viewer, if the scene's settings ask for this.</summary>
    public void UpdateSkyBox()
    {
        if (skybox == null || !terrainConfig.skyboxFollow)
            return;
        skybox.LocalScale = terrainConfig.skyboxScale;
        // The interpolation starts at the viewer, so a dome 10 units behind is 2 behind after this
        // frame and 0.4 after the next. Both ends have the dome's own height, which therefore
        // never changes here.
        skybox.Position = Vector3.Lerp(eyePos with { Y = skybox.Position.Y }, skybox.Position, SkyLag);
    }

    private static Atmosphere Atmosphere => World.Current.Atmosphere;

    /// <summary>Whether the scene's file defines the sky. Otherwise the camera keeps its clear mode.</summary>
    private bool _definesSky;

    private void ApplyLook(SceneFile file)
    {
        _fog = file.Fog;
        // A file without fog leaves the Atmosphere's fog as it is. Fog that is switched off still
        // sets its colour, which FindCamera uses as the camera's background.
        if (file.Fog is { } fog)
        {
            Atmosphere.Fog = fog.IsOn ? fog.Kind : FogKind.None;
            (Atmosphere.FogColor, Atmosphere.FogDensity) = (fog.Color, fog.Density);
            (Atmosphere.FogStart, Atmosphere.FogEnd) = (fog.Start, fog.End);
        }
        SetAmbient(file);
        SetSky(file.SkyMaterial);
        // Must come before the hill shade, which is made from the direction of this light.
        MakeSun(file);
        (Atmosphere.HillShade, Atmosphere.HillShadeWidth) =
            (HillShade.Make(terrainData, terrainConfig, -sunLight!.Node.Forward), HillShade.WidthOf(terrainConfig));
        Shader.Globals.Set("coolColor", terrainConfig.coolColor);
        Shader.Globals.Set("warmColor", terrainConfig.warmColor);
        foreach (var (name, settings) in file.PostEffects)
            peConfig[name] = settings;
    }

    private static void SetAmbient(SceneFile file)
    {
        // Without an ambient block, the file's single ambient colour is used at intensity 1.
        if (file.Ambient is not { } ambient)
        {
            Atmosphere.Ambient = AmbientKind.Flat;
            (Atmosphere.AmbientSky, Atmosphere.AmbientIntensity) = (file.AmbientLight, 1);
            return;
        }
        Atmosphere.Ambient = ambient.Mode switch { 0 => AmbientKind.Sky, 1 => AmbientKind.ThreeColors, _ => AmbientKind.Flat };
        // Flat light has its colour in another field of the record: mode 3, for instance, becomes
        // Flat and takes Light, while modes 0 and 1 take Sky.
        Atmosphere.AmbientSky = Atmosphere.Ambient == AmbientKind.Flat ? ambient.Light : ambient.Sky;
        (Atmosphere.AmbientEquator, Atmosphere.AmbientGround) = (ambient.Equator, ambient.Ground);
        Atmosphere.AmbientIntensity = ambient.Intensity;
    }

    private void SetSky(string? material)
    {
        // Null leaves _definesSky false, so the camera keeps its clear mode. A name of length zero
        // does define the sky: the camera then clears to a colour.
        if (material is null)
            return;
        _definesSky = true;
        terrainConfig.useGlobalSkybox = material.Length > 0;
        Assets.Load<Material>(material, TYPERES.ETE_MAT, sky => Atmosphere.Sky = sky, LoadedWeight.Low);
    }

    private void MakeSun(SceneFile file)
    {
        var sun = file.Sun;
        // The node is made even if the sun is off, because the hill shade needs its direction.
        // ShowsSun below concerns only the picture.
        sunLight = new Node("sunLight") { Rotation = sun.Rotation }.AddComponent<Light>(enabled: sun.IsOn);
        (sunLight.Color, sunLight.Intensity) = (sun.Color, sun.Intensity);
        (sunLight.Shadows, sunLight.ShadowStrength, sunLight.ShadowBias) = (sun.Shadows, sun.ShadowStrength, sun.ShadowBias);
        UpdateModelShadow();
        if (!file.ShowsSun)
            return;
        ResourceManagerEx.LoadRes("Prefabs/Other/", "sun", args =>
        {
            // The prefab may arrive after the scene has ended. No picture is made then, as EndLook
            // would no longer remove it.
            if (destroyed)
                ResourceManager.UnloadAsset(args[0]);
            else if (CacheObjects.Instantiate(args[0], file.Flare.Position, file.Flare.Rotation) is { } picture)
                SetUpSun(picture, file.Flare);
        }, LoadedWeight.Low, TYPERES.ETE_PREFAB);
    }

    private void SetUpSun(Node picture, SunFlare settings)
    {
        (sunIns = picture).Name = "sun";
        // The picture is already stored in sunIns, so one without a flare stays and is still
        // removed by EndLook.
        if (picture.GetComponent<LensFlare>() is not { } flare)
            return;
        (flare.color, flare.brightness) = (settings.Color, settings.Brightness);
        Assets.Load<Material>(ResourceDefine.FlaresPath + settings.Name, TYPERES.ETE_FLARE,
            loaded => flare.flare = loaded, LoadedWeight.Low);
        UpdateLensFlare();
    }

    /// <summary>Finds the main camera and gives it the scene's settings. False without a camera.</summary>
    private bool FindCamera()
    {
        if (mainCamera != null)
            return true;
        mainCamera = World.Current.FindByTag("MainCamera")?.GetComponent<Camera>();
        // UpdateView then stops before its first-frame work and tries again in the next frame.
        if (mainCamera == null)
            return false;
        mainCamera.Far = terrainConfig.cameraFarClip;
        mainCamera.Background = Atmosphere.FogColor;
        if (_definesSky)
            mainCamera.Clear = terrainConfig.useGlobalSkybox ? CameraClear.Sky : CameraClear.Color;
        return true;
    }

    private void UpdateLook()
    {
        LoadPostEffectConfig();
        // The renderer takes its lightmap index from the first tile, so it can't be made until
        // there is one.
        if (detailRenderer is null && detailDatabase is { } grass && tiles.Count > 0)
            detailRenderer = new(this, grass, tiles[0].lightmapPrototype.lightmapIndex);
        detailRenderer?.Render(
            Screen.IsScenePlain ? PlainGrassDistance : GrassDistance, loadSceneComplate ? 1 : MaxPendingPlotsWhileLoading);
        UpdateSkyBox();
    }

    private void EndLook()
    {
        detailRenderer?.Clear();
        detailRenderer = null;
        EndEffects();
        // The scene doesn't own the camera, so it only ends its override. If loading was cut
        // short, the mask that hides everything would otherwise remain.
        mainCamera.OrNull()?.EndOverride(this);
        sunLight.OrNull()?.Node.Destroy();
        ResourceManager.DestroyModel(sunIns, bCacheObject: false, poolName: null);
        Atmosphere.Sky = null;
        Atmosphere.Lightmaps.Clear();
        // The hill shade was made for this scene's terrain, so it is released here before the
        // reference is dropped.
        Atmosphere.HillShade.OrNull()?.Release();
        Atmosphere.HillShade = null;
    }
}
