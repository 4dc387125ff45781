using System.Globalization;
using Orrin.Client.Scene;
using Orrin.Client.Scene.Grass;
using Orrin.Engine.Platform;

namespace Orrin.Client.Presentation;

/// <summary>What follows from the quality of the picture. The game's constants hold a value for each level.</summary>
public static partial class SystemSetting
{
    /// <summary>How heavy all effects together may be.</summary>
    public static int effectWeight { get; private set; } = 20;

    /// <summary>How many things may sound at once.</summary>
    public static int soundNum { get; private set; } = 3;

    /// <summary>How many things of the scene may appear in one frame.</summary>
    public static int visibleStaticUnitNumPerFrame { get; private set; } = 2;

    public static float tileCullingFactor { get; private set; } = 1;

    public static float dynamicCullingFactor { get; private set; } = 1;

    /// <summary>How many bundles are fetched at once.</summary>
    public static int multiThreadNum { get; private set; } = 1;

    public static int frameRate { get; private set; } = 20;

    public static int redPointNumPerFrame { get; private set; } = 4;

    /// <summary>Seconds between two looks at private messages.</summary>
    public static float pmpChatDealy { get; private set; } = 2;

    public static bool realtimeShadowForMain { get; private set; }

    public static bool realtimeShadowForNPC { get; private set; }

    public static int maxHurtNumPerFrame { get; private set; } = 1;

    public static int combineNumPerFrame { get; private set; } = 2;

    public static int modelBlurSampleMaxNum { get; private set; } = 5;

    public static int FindPathMaxTryDis { get; private set; } = 50;

    /// <summary>
    /// Waves and blurs of single moments run through the picture. Until the settings are read, nothing speaks against them.
    /// </summary>
    public static bool ShowsMoments => s_imageQuality == GameQuality.NONE || (s_imageEffects && s_imageQuality >= GameQuality.MIDDLE);

    /// <summary>Static things can be hit by rays.</summary>
    public static bool bMeshCollider => false;

    public static GameQuality GetRecommendQuality() => DetectRenderQuality.CheckAndroid();

    /// <summary>The best quality that may be chosen here.</summary>
    public static GameQuality GetAllowedQuality() => DetectRenderQuality.CheckAndroid();

    /// <summary>How many players to show at a quality, until the player decides.</summary>
    public static int GetDefaultScreenCount(GameQuality quality) => GameConfigManager.GetIntVal(quality switch
    {
        GameQuality.LOW => "Quality_ScreenRole_Low_Default",
        GameQuality.MIDDLE => "Quality_ScreenRole_Middle_Default",
        GameQuality.HIGH => "Quality_ScreenRole_High_Default",
        _ => "Quality_ScreenRole_SuperLow_Default",
    });

    /// <summary>
    /// Takes over all values of the present quality and tells everybody. Before the tables are there, only what needs none.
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

    /// <summary>How many models may show their fine version.</summary>
    public static void UpdateMaxHDModelNum(GameQuality quality) =>
        ObjectManager.maxHDPlayerNum = Read("Quality_MaxHDModelNum", ObjectManager.maxHDPlayerNum);

    /// <summary>Lets water bend what is behind it, or not.</summary>
    public static void ToggleDistortionShaders(bool on)
    {
        if (CookShaders.Instance != null && CookShaders.Find("Vururodidi/Water").OrNull() is { } water)
            water.DetailLimit = on ? 200 : 100;
    }

    /// <summary>A start has many steps of one frame, so nothing holds it up before the tables say how fast the game may run.</summary>
    private static void UpdateFrameRate()
    {
        if (Read("Quality_FrameRate", 0) is > 0 and var wanted)
            Screen.TargetFrameRate = frameRate = wanted;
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

    private static float ReadPercent(string key, float otherwise) => Read(key, otherwise * 100) / 100;

    /// <summary>The constant's value for the present quality. One that isn't there or no number changes nothing.</summary>
    private static T Read<T>(string key, T otherwise) where T : ISpanParsable<T>
    {
        string[] values = GameConfigManager.GetConfigDataById(key).Split(',');
        int level = (int)s_imageQuality;
        return level >= 0 && level < values.Length && T.TryParse(values[level], CultureInfo.InvariantCulture, out var value)
            ? value
            : otherwise;
    }
}
