using Orrin.Client.Messages;
using Orrin.Client.Role;
using Orrin.Client.Scene;

namespace Orrin.Client.Presentation;

/// <summary>
/// The cutscene or title card at the entrance of a scene. It shows until the player has seen or skipped it, or always if its row says so.
/// </summary>
public sealed class SceneIntroduction : RoleFeature
{
    private const string CardTimer = "SceneCGOver";

    public readonly CGRecordData sceneCgData = new();

    public override void OnEnter() => Mirror(sceneCgData);

    /// <summary>A cutscene ends when its role leaves.</summary>
    public override void OnLeave()
    {
        TimerManager.Destroy(CardTimer);
        UIManager.HidePanel<CGShowPanel>();
        SequenceControl.StopAllCG(resetCam: true);
    }

    /// <summary>Shows the scene's cutscene or title card. If there is none to show, the loading window closes at once.</summary>
    public void CheckPlayCG()
    {
        int scene = GameSceneManager.sceneID;
        if (TemplateManager.GetTemplateData<SceneCGData>()?.Find(scene) is not { } row || (row.IsLoop == 0 && sceneCgData.HasKey(scene)))
        {
            // The server records the first visit to a night city, with or without a cutscene.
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
        TimerManager.AddTimer(CardTimer, CGShowPanel.SceneSeconds, _ =>
        {
            Report();
            UIManager.HidePanel<CGShowPanel>();
        });
    }
}
