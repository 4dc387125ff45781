/*
 * Runs the cleanup and preparation around a change of scene, as lists of actions that Run works
 * through in order. ExitScene makes the full exit: leave steps, reset of the camera and
 * atmosphere, then destroy steps, and only afterwards is the scene reference cleared, because
 * earlier steps still use it. DropOldConnection shares the leave steps but keeps the GameScene
 * object, and PrepareEntry runs the entry list. The lambdas in the static lists look up scene and
 * sceneID when a step runs, not when the list is built.
 */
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

/// <summary>What other features do when a scene is left or entered, in this order. A step that fails doesn't stop the others.</summary>
public static partial class GameSceneManager
{
    /// <summary>Also run when the same scene continues after a lost connection.</summary>
    private static readonly Action[] s_leaveSteps =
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

    /// <summary>
    /// The quality callbacks are removed before the scene is destroyed, so that a changed setting
    /// can't reach a half-destroyed scene. Pools and caches are emptied after it, which also clears
    /// whatever the destruction puts into them.
    /// </summary>
    private static readonly Action[] s_destroySteps =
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

    /// <summary>Run on each entry, also into the same scene.</summary>
    private static readonly Action[] s_enterSteps =
    [
        SequenceControl.ClearCGQuery,
        () => ItemPickUp.SetPickupDistance(sceneID),
        SoundControl.StopMusicBack,
        UtilsLoader.ClearAnsycCalls,
    ];

    /// <summary>Ends what other features do in the scene. The scene itself stays.</summary>
    public static void OnLeaveScene() => Run(s_leaveSteps);

    private static void PrepareEntry() => Run(s_enterSteps);

    /// <summary>Keeps the scene, but removes its objects: the server sends them again.</summary>
    private static void DropOldConnection()
    {
        OnLeaveScene();
        // The scene must exist here: its method is bound while this list is built, before the try
        // in Run can catch anything.
        Run([EffectLoader.Clear, scene!.RemvoeWillRemoveDynUnits, ObjectManager.RemovePlayerAll, ChatModule.OnReconnect,
            CustomSelection.Clear]);
        ForgetRole();
    }

    private static void ExitScene()
    {
        // An id of -1 means that there is no scene to leave, so lastSceneId keeps its value.
        if (sceneID == -1)
            return;
        LogSystem.LogWarning("on_exit_scene begin");
        UIManager.ShowLoadingPanel(true);
        UIManager.ClearCachePanelList();
        lastSceneId = sceneID;
        SequenceControl.ClearCGQuery();
        OnLeaveScene();
        // Has to come before the destroy steps, since it reaches the camera through the scene.
        ResetLook();
        mstrSceneID = "";
        mbSceneLoaded = false;
        Run(s_destroySteps);
        // If this were cleared earlier, the destroy step would find null and skip the scene's
        // ground and units.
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
        // Null drops every subscriber of this callback, while the next line takes just this
        // class's handler out of its list.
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
                // The text is the same for leaving, entering and reconnecting, so only the
                // exception tells which step failed.
                LogSystem.LogError("Scene Exit ", error);
            }
        }
    }
}
