using Orrin.Client.Messages;
using Orrin.Client.Movement;
using Orrin.Client.Presentation;
using Orrin.Client.Scene;
using Orrin.Engine.Sound;

namespace Orrin.Client.Role;

/// <summary>What the player sees and hears first of a scene.</summary>
public partial class CRoleObject
{
    private const string SceneCGOver = "SceneCGOver";
    private const double IntroductionTime = 3;

    /// <summary>The ear through which the player hears the scene; null before the role is ready.</summary>
    public AudioListener? al;

    [LiveResult]
    private static FirstPersonCameraControl? Camera => Instance.Get<FirstPersonCameraControl>().OrNull();

    private static void InitCamera() => Camera?.InitCamera();

    private void HearThroughRole()
    {
        if (al == null && mVisualTrans != null)
            al = mVisualTrans.AddComponent<AudioListener>();
        if (Camera is not { } camera)
            return;
        camera.Enabled = true;
        camera.ChangeAL(al);
    }

    private void StopListening()
    {
        al.OrNull()?.Destroy();
        al = null;
        Camera?.ResetAL();
    }

    /// <summary>Plays the scene's cutscene, which then takes the loading window away, or shows the scene at once.</summary>
    private void CheckPlayCG()
    {
        int scene = GameSceneManager.sceneID;
        if (TemplateManager.GetTemplateData<SceneCGData>()?.Find(scene) is not { } row || (row.IsLoop == 0 && sceneCgData.HasKey(scene)))
            UIManager.ShowLoadingPanel(false);
        else if (row.Introduce.Length == 0)
            SequenceControl.StarCG(CGMode.SceneCG, row.CG);
        else
            Introduce(row.Introduce);
    }

    private static void Introduce(string text)
    {
        UIManager.CreatePanel("CGShowPanel", true, 1, text);
        UIManager.ShowLoadingPanel(false);
        TimerManager.AddTimer(SceneCGOver, IntroductionTime, _ =>
        {
            GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_RECORD_PLAY_CG_SCENE);
            HidePanel("CGShowPanel");
        });
    }
}
