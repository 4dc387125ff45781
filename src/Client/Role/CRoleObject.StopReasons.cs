using Orrin.Client.Features;
using Orrin.Client.MainView;
using Orrin.Client.MainView.Photos;
using Orrin.Client.Movement;
using Orrin.Client.Presentation;
using Orrin.Client.Quests;
using Orrin.Client.Quests.Talk;

namespace Orrin.Client.Role;

/// <summary>The reasons for which the role has to stop what it is doing.</summary>
[Flags]
public enum StopReason
{
    Death = 1,
    Dialogue = 2,
    Cutscene = 4,

    /// <summary>The role leaves the scene, or the connection is lost.</summary>
    Leaving = 8,

    /// <summary>Another player hits the role in the open world.</summary>
    Attack = 16,

    AllButAttack = Death | Dialogue | Cutscene | Leaving,
}

/// <summary>
/// Lists what the role has to stop for each reason, and how. Code that interrupts the role calls <see cref="StopActions"/> and needn't know
/// this list.
/// </summary>
public partial class CRoleObject
{
    /// <summary>
    /// <see cref="StopReason.Leaving"/> doesn't stop walks to other scenes, since they continue there. <see cref="StopReason.Cutscene"/>
    /// doesn't stop auto combat, which continues afterwards.
    /// </summary>
    private (StopReason Reasons, Action End)[] OngoingActions =>
    [
        (StopReason.Death | StopReason.Dialogue | StopReason.Leaving, HangUpManager.CloseHangup),
        (StopReason.Death, Get<Convoys>().BreakFollowConvoy),
        (StopReason.Death | StopReason.Dialogue, FindRoadTool.BreakAutoMove),
        (StopReason.Death, FindRoadTool.Clear),
        (StopReason.Death | StopReason.Dialogue | StopReason.Cutscene, StopSprint),
        (StopReason.Dialogue, Get<Mounts>().Dismount),

        // Gathering, and the progress bar before a transfer.
        (StopReason.AllButAttack, () => BreakCaiJi()),
        (StopReason.AllButAttack, static () => PlayerMainPanel.Get<PhotoMode>()?.CloseTakePhotoPanel()),
        (StopReason.Death | StopReason.Cutscene | StopReason.Leaving | StopReason.Attack, UIManager.HidePanel<TaskDialoguePanel>),
        (StopReason.Death, static () => SequenceControl.StopAllCG(resetCam: false)),
    ];

    /// <summary>Stops everything that can't continue for this reason.</summary>
    public void StopActions(StopReason reason) => Run([.. OngoingActions.Where(action => (action.Reasons & reason) != 0)
        .Select(static action => action.End)]);
}
