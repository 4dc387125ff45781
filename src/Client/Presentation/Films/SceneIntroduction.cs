using Orrin.Client.Messages;
using Orrin.Client.Role;
using Orrin.Client.Scene;

namespace Orrin.Client.Presentation;

/// <summary>What plays when the role comes into a scene for the first time.</summary>
public sealed class SceneIntroduction : RoleFeature
{
    private const string SceneCGOver = "SceneCGOver";

    public readonly CGRecordData sceneCgData = new();

    public override void OnEnter() => Mirror(sceneCgData);

    /// <summary>A film doesn't outlast the role that it was shown to.</summary>
    public override void OnLeave()
    {
        TimerManager.Destroy(SceneCGOver);
        UIManager.HidePanel<CGShowPanel>();
        SequenceControl.StopAllCG(resetCam: true);
    }

    /// <summary>Plays the scene's cutscene, which then takes the loading window away, or shows the scene at once.</summary>
    public void CheckPlayCG()
    {
        int scene = GameSceneManager.sceneID;
        if (TemplateManager.GetTemplateData<SceneCGData>()?.Find(scene) is not { } row || (row.IsLoop == 0 && sceneCgData.HasKey(scene)))
        {
            // The server notes the first visit to a night city, with a film or without.
            if (GameSceneManager.bInNightCity() && !sceneCgData.HasKey(scene))
                Report();
            UIManager.ShowLoadingPanel(false);
        }
        else if (row.Introduce.Length == 0)
        {
            SequenceControl.StarCG(CGMode.SceneCG, row.CG);
        }
        else
        {
            Introduce(row.Introduce);
        }
    }

    private static void Report() => GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_RECORD_PLAY_CG_SCENE);

    private static void Introduce(string text)
    {
        UIManager.CreatePanel<CGShowPanel>(true, (int)CGShowPanel.CGPanelEnum.Scene, text);
        UIManager.ShowLoadingPanel(false);
        TimerManager.AddTimer(SceneCGOver, CGShowPanel.SceneSeconds, _ =>
        {
            Report();
            UIManager.HidePanel<CGShowPanel>();
        });
    }
}
