using Orrin.Client.App;
using Orrin.Client.Combat;
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Chat;
using Orrin.Client.Features.Dungeons;
using Orrin.Client.Features.Equipment;
using Orrin.Client.MainView;
using Orrin.Client.Movement;
using Orrin.Client.Presentation;
using Orrin.Client.Resources;
using Orrin.Client.Scene.Weather;
using Orrin.Client.Units;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Scene;

/// <summary>What other features must forget when a scene is left, in this order. A step that fails doesn't hold up the others.</summary>
public static partial class GameSceneManager
{
    /// <summary>What belongs to the time in one scene, and also ends when the same scene goes on after a lost connection.</summary>
    private static readonly Action[] s_leaving =
    [
        () => SequenceControl.StopAllCG(resetCam: true),
        () => UIManager.GetPanelScript<PlayerMainPanel>()?.OnSceneExit(),
        UtilTools.UnInit,
        RoleEquipmentInfo.ClearData,
        SoundControl.StopMusicBack,
        HangUpManager.UnInit,
        SkillControl.DestroyLockEffect,
        ButtonCoolTimerManager.Clear,
        () => Instance.Get<CharacterCombineControl>().OrNull()?.Clear(),
        EffectControl.Clear,
        DeadEffect.Clear,
    ];

    private static readonly Action[] s_ending =
    [
        RemoveQualityCalls,
        ItemPickUp.DestroyAll,
        SecretPassControl.DestoryInfo,
        EffectLoader.Clear,
        CustomSelection.Clear,
        ObjectManager.RemovePlayerAll,
        () => Instance.Get<WeatherControl>().OrNull()?.ClearWeather(),
        () => scene?.Destroy(),
        PoolManagerUtils.ClearDynamicUnitPool,
        CacheObjects.ClearAllCache,
        PoolManagerUtils.ResetPools,
    ];

    /// <summary>What a new entry begins with.</summary>
    private static readonly Action[] s_entering =
    [
        SequenceControl.ClearCGQuery,
        () => ItemPickUp.SetPickupDistance(sceneID),
        SoundControl.StopMusicBack,
        UtilsLoader.ClearAnsycCalls,
    ];

    /// <summary>Has the features forget their time in the scene, which itself stays.</summary>
    public static void OnLeaveScene() => Run(s_leaving);

    private static void StartAnew() => Run(s_entering);

    /// <summary>The scene stays as it is, but who was in it comes anew.</summary>
    private static void DropOldConnection()
    {
        OnLeaveScene();
        Run([EffectLoader.Clear, scene!.RemvoeWillRemoveDynUnits, ObjectManager.RemovePlayerAll, ChatModule.GoOn, CustomSelection.Clear]);
        ForgetRole();
    }

    private static void ExitScene()
    {
        if (sceneID == -1)
            return;
        LogSystem.LogWarning("on_exit_scene begin");
        UIManager.ShowLoadingPanel(true);
        UIManager.ClearCachePanelList();
        lastSceneId = sceneID;
        SequenceControl.ClearCGQuery();
        OnLeaveScene();
        ResetLook();
        mstrSceneID = "";
        mbSceneLoaded = false;
        Run(s_ending);
        scene = null;
        ForgetRole();
        LogSystem.LogWarning("on_exit_scene end");
    }

    private static void ForgetRole()
    {
        ObjectManager.mRole = null;
        ObjectManager.bSceneExist = false;
    }

    private static void ResetLook()
    {
        var atmosphere = World.Current.Atmosphere;
        (atmosphere.Ambient, atmosphere.AmbientSky, atmosphere.Fog) = (AmbientKind.Flat, Color.White, FogKind.None);
        if (scene?.mainCamera.OrNull() is { } camera)
            camera.Background = Color.Black;
        if (Instance.Get<FirstPersonCameraControl>().OrNull() is { } follower)
            follower.mbInterruption = true;
    }

    private static void RemoveQualityCalls()
    {
        SystemSetting.imageEffectSwitchCallback = null;
        SystemSetting.imageQualityCallback.Remove(OnQualityChanged);
    }

    private static void OnQualityChanged(GameQuality quality)
    {
        scene?.UpdateImageEffectQuality(quality);
        scene?.UpdateVisibleStaticUnitPerFrameLimit();
        scene?.UpdateCullingDis();
    }

    private static void Run(Action[] steps)
    {
        foreach (var step in steps)
        {
            try
            {
                step();
            }
            catch (Exception error)
            {
                LogSystem.LogError("Scene Exit ", error);
            }
        }
    }
}
