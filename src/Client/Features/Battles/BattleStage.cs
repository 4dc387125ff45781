using Orrin.Client.MainView;
using Orrin.Client.Objects.Stages;
using Orrin.Client.Role;
using Orrin.Client.Scene;

namespace Orrin.Client.Features.Battles;

/// <summary>The main window in the middle of a kind of battle.</summary>
/// <param name="message">The message with which the server reports on the battle.</param>
public abstract class BattleStage(int scene, MainMode mode, int message) : PlayerMainPanelStage
{
    protected override void Open()
    {
        GameSceneManager.sceneID = scene;
        base.Open();
        Prepare(ObjectManager.mRole!);
        Panel.EnterMode(ObjectManager.mRole!, mode);
    }

    /// <summary>Sets up the role before it enters the battle.</summary>
    protected virtual void Prepare(CRoleObject role) { }

    protected void Say(Enum type, params object[] values) => SampleServer.Send(message, [type, .. values]);
}
