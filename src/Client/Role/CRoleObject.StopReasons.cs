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
    Talk = 2,
    Film = 4,

    /// <summary>The role leaves the scene, or the connection is lost.</summary>
    Leaving = 8,

    /// <summary>Another player attacks the role in the open world.</summary>
    Attack = 16,

    Any = Death | Talk | Film | Leaving,
}

/// <summary>
/// Lists everything that the role does for a while, and how to end it. Code that interrupts the role calls <see cref="StopActions"/> and
/// needn't know this list.
/// </summary>
public partial class CRoleObject
{
    /// <summary>
    /// Walks into other scenes aren't ended by <see cref="StopReason.Leaving"/>, since they go on there. Films don't end the automatic
    /// fight, which goes on afterwards.
    /// </summary>
    private (StopReason Reasons, Action End)[] OngoingActions =>
    [
        (StopReason.Death | StopReason.Talk | StopReason.Leaving, HangUpManager.CloseHangup),
        (StopReason.Death, Get<Convoys>().BreakFollowConvoy),
        (StopReason.Death | StopReason.Talk, FindRoadTool.BreakAutoMove),
        (StopReason.Death, FindRoadTool.Clear),
        (StopReason.Death | StopReason.Talk | StopReason.Film, StopSprint),
        (StopReason.Talk, Get<Mounts>().Dismount),

        // Gathering, and the progress bar before a transfer.
        (StopReason.Any, () => BreakCaiJi()),
        (StopReason.Any, static () => PlayerMainPanel.Get<PhotoMode>()?.CloseTakePhotoPanel()),
        (StopReason.Death | StopReason.Film | StopReason.Leaving | StopReason.Attack, UIManager.HidePanel<TaskDialoguePanel>),
        (StopReason.Death, static () => SequenceControl.StopAllCG(resetCam: false)),
    ];

    /// <summary>Ends everything that can't go on after this interruption.</summary>
    public void StopActions(StopReason reason) => Run([.. OngoingActions.Where(action => (action.Reasons & reason) != 0)
        .Select(static action => action.End)]);
}
