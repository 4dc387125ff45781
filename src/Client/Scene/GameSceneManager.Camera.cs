using System.Numerics;
using Orrin.Client.Movement;
using Orrin.Client.Presentation;

namespace Orrin.Client.Scene;

/// <summary>The camera settings and the music of a scene, and the server's grid of positions.</summary>
public static partial class GameSceneManager
{
    /// <summary>Size of a cell of the server's grid.</summary>
    public const float fGridSize = 0.125f;

    /// <summary>A row of the camera table applies if the role is at most this far from its position along x and along z.</summary>
    private const float ArrivalRange = 2;

    /// <summary>The origin of the server's grid.</summary>
    public static Vector3 GSP { get; private set; }

    /// <summary>The number of columns in the server's grid.</summary>
    public static int iGWC { get; private set; }

    /// <summary>The number of rows in the server's grid.</summary>
    public static int iGHC { get; private set; }

    public static string strSceneType { get; private set; } = "";

    /// <summary>Plays the scene's music on the camera, unless it is playing already.</summary>
    /// <param name="bStopBgSound">Stops the current music first.</param>
    public static void PlayBgSound(bool bStopBgSound)
    {
        if (World.Current.FindByTag("MainCamera") is not { } camera || SceneConfigManager.GetCameraInfo(mstrSceneID) is not { } config)
            return;
        bool isGuide = bInBattleGuideScene();
        string music = mode == SceneMode.PlunderBattle ? GameConfigManager.GetStrVal("PlunderBG")
            : isGuide ? "Rain_Loop"
            : config.strBgMusic;
        if (music.Length == 0 || SoundControl.Isplaying(camera, music))
            return;
        if (bStopBgSound)
            SoundControl.StopLoopSound(camera);
        SoundControl.PlayObjectAudio(camera, music, bCGAudio: !isGuide);
    }

    /// <summary>Applies the camera table's offsets for the position where the role has arrived.</summary>
    public static void SetGotoCamera()
    {
        if (scene?.mainUnit is not { } unit || TemplateManager.GetTemplateData<CameraGotoConfigData>() is not { } table)
            return;
        foreach (var row in table.GetAll())
        {
            var offset = Vector3.Abs(TemplateUtilTools.ParseVector3(row.GotoPostion) - unit.position);
            if (row.SceneId != sceneID || offset.X > ArrivalRange || offset.Z > ArrivalRange)
                continue;
            Follower?.SetCameraOffSet(row.CameraPosOffset, row.CameraRotOffset);
            return;
        }
    }

    /// <summary>Returns the camera to its initial view of the role, without a transition.</summary>
    public static void SetCameraImmidietely() => Follower?.SetCameraImmediately();

    [LiveResult]
    private static FirstPersonCameraControl? Follower => Instance.Get<FirstPersonCameraControl>().OrNull();

    private static void SceneInfoSet()
    {
        var config = SceneConfigManager.GetCameraInfo(mstrSceneID);
        strSceneType = config?.strSceneType ?? "normal";
        (GSP, iGWC, iGHC) = (config?.GSP ?? Vector3.Zero, config?.iGWC ?? 0, config?.iGHC ?? 0);
        if (Follower is not { } follower)
        {
            LogSystem.LogError("Not Set First Person Camera");
            return;
        }
        follower.mOffsetPos = config?.OffsetPos ?? new Vector3(0, 0.5f, -4);
        follower.mOffsetRot = config?.OffsetRot ?? new Vector3(-1, 0, 0);
        follower.ViewField = config?.iViewField ?? 60;
        if (config is null)
            return;
        var view = (EnumView)config.CameraView;
        SystemSetting.CameraView = view == EnumView.Free && !SystemSetting.BCameraFree ? EnumView.Fixed : view;
    }
}
