using System.Globalization;
using Orrin.Client.Scene;
using Orrin.Client.Scene.Grass;
using Orrin.Engine.Platform;

namespace Orrin.Client.Presentation;

/// <summary>Settings that depend on the picture quality. For most of them, the game's constants hold a value for each level.</summary>
public static partial class SystemSetting
{
    /// <summary>The maximum total weight of the effects. Important ones ignore it.</summary>
    public static int effectWeight { get; private set; } = 20;

    /// <summary>How many nodes may sound at once.</summary>
    public static int soundNum { get; private set; } = 3;

    /// <summary>How many static objects may appear per frame once the scene is loaded.</summary>
    public static int visibleStaticUnitNumPerFrame { get; private set; } = 2;

    public static float tileCullingFactor { get; private set; } = 1;

    public static float dynamicCullingFactor { get; private set; } = 1;

    /// <summary>One less than the number of bundles that are downloaded in parallel.</summary>
    public static int multiThreadNum { get; private set; } = 1;

    public static int frameRate { get; private set; } = 20;

    public static int redPointNumPerFrame { get; private set; } = 4;

    /// <summary>For this many seconds after a chat line, the main window doesn't add other players' lines in public channels.</summary>
    public static float pmpChatDealy { get; private set; } = 2;

    public static bool realtimeShadowForMain { get; private set; }

    public static bool realtimeShadowForNPC { get; private set; }

    public static int maxHurtNumPerFrame { get; private set; } = 1;

    public static int combineNumPerFrame { get; private set; } = 2;

    public static int modelBlurSampleMaxNum { get; private set; } = 5;

    public static int FindPathMaxTryDis { get; private set; } = 50;

    /// <summary>Whether short effects such as waves and motion blur are shown. True until the settings have been read.</summary>
    public static bool ShowsMomentaryEffects =>
        s_imageQuality == GameQuality.NONE || (s_imageEffects && s_imageQuality >= GameQuality.MIDDLE);

    /// <summary>Not used.</summary>
    public static bool bMeshCollider => false;

    public static GameQuality GetRecommendQuality() => DetectRenderQuality.CheckAndroid();

    /// <summary>The best quality that this machine allows.</summary>
    public static GameQuality GetAllowedQuality() => DetectRenderQuality.CheckAndroid();

    /// <summary>How many players to show when a quality is chosen.</summary>
    public static int GetDefaultScreenCount(GameQuality quality) => GameConfigManager.GetIntVal(quality switch
    {
        GameQuality.LOW => "Quality_ScreenRole_Low_Default",
        GameQuality.MIDDLE => "Quality_ScreenRole_Middle_Default",
        GameQuality.HIGH => "Quality_ScreenRole_High_Default",
        _ => "Quality_ScreenRole_SuperLow_Default",
    });

    /// <summary>
    /// Applies all values of the current quality and notifies the listeners. Values from the tables stay as they are until those are
    /// loaded.
    /// </summary>
    public static void UpdateQuality()
    {
        effectWeight = Read("Quality_SkillEffect", effectWeight);
        soundNum = Read("Quality_Sound", soundNum);
        visibleStaticUnitNumPerFrame = Read("Quality_VisibleStaticUnitPerFrame", visibleStaticUnitNumPerFrame);
        tileCullingFactor = ReadPercent("Quality_TileCullingDistance", tileCullingFactor);
        dynamicCullingFactor = ReadPercent("Quality_DynamicUnitCullingDistance", dynamicCullingFactor);
        multiThreadNum = Read("Quality_MultiThreadNum", multiThreadNum);
        ResolutionConstrain.Instance.UpdateResolution(s_imageQuality switch
        {
            GameQuality.SUPER_LOW => ResolutionConstrain.ResolutionType.SuperLow,
            GameQuality.LOW or GameQuality.MIDDLE => ResolutionConstrain.ResolutionType.Low,
            _ => ResolutionConstrain.ResolutionType.High,
        });
        Screen.SceneSamples = Screen.IsSoftwareRendered ? 1 : s_imageQuality < GameQuality.MIDDLE ? 2 : 4;
        Screen.IsScenePlain = s_imageQuality < GameQuality.MIDDLE;
        UpdateMaxHDModelNum(s_imageQuality);
        UpdateGrassDensity();
        redPointNumPerFrame = Read("Quality_RedPointNumPerFrame", redPointNumPerFrame);
        maxHurtNumPerFrame = Read("Quality_HurtTextNum", maxHurtNumPerFrame);
        realtimeShadowForMain = s_imageQuality >= GameQuality.MIDDLE;
        realtimeShadowForNPC = s_imageQuality >= GameQuality.HIGH;
        combineNumPerFrame = Read("Quality_CombineNumPerFrame", combineNumPerFrame);
        UpdateFrameRate();
        ToggleDistortionShaders(s_imageQuality == GameQuality.HIGH);
        pmpChatDealy = Read("Quality_PMPChatDealy", pmpChatDealy);
        modelBlurSampleMaxNum = Read("Quality_ModelBlurMaxNum", modelBlurSampleMaxNum);
        FindPathMaxTryDis = Read("Quality_FindRoadMaxTryDis", FindPathMaxTryDis);
        imageQualityCallback.Raise(s_imageQuality);
    }

    /// <summary>Limits the number of players with a detailed model.</summary>
    public static void UpdateMaxHDModelNum(GameQuality quality) =>
        ObjectManager.maxHDPlayerNum = Read("Quality_MaxHDModelNum", ObjectManager.maxHDPlayerNum);

    /// <summary>Sets how much detail the shader of water may have. It needs little, so the water looks the same either way.</summary>
    public static void ToggleDistortionShaders(bool on)
    {
        if (CookShaders.Instance != null && CookShaders.Find("Vururodidi/Water").OrNull() is { } water)
            water.DetailLimit = on ? 200 : 100;
    }

    /// <summary>The start takes many steps of one frame each, so the frame rate isn't limited before the tables are loaded.</summary>
    private static void UpdateFrameRate()
    {
        if (Read("Quality_FrameRate", 0) is > 0 and var limit)
            Screen.TargetFrameRate = frameRate = limit;
    }

    private static void UpdateGrassDensity()
    {
        DetailRenderer.dynamicDetail = s_imageQuality == GameQuality.HIGH;
        float density = Read("Quality_GrassDensity", DetailRenderer.detailDensity);
        if (density == DetailRenderer.detailDensity)
            return;
        DetailRenderer.detailDensity = density;
        GameScene.mainScene?.detailRenderer?.BuildMesh();
    }

    private static float ReadPercent(string key, float fallback) => Read(key, fallback * 100) / 100;

    /// <summary>The constant's value for the current quality, or the fallback if it is missing or not a number.</summary>
    private static T Read<T>(string key, T fallback) where T : ISpanParsable<T>
    {
        string[] values = GameConfigManager.GetConfigDataById(key).Split(',');
        int level = (int)s_imageQuality;
        return level >= 0 && level < values.Length && T.TryParse(values[level], CultureInfo.InvariantCulture, out var value)
            ? value
            : fallback;
    }
}
