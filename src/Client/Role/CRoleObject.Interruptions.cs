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
public enum Interruption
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
/// Lists everything that the role does for a while, and how to end it. Code that interrupts the role calls <see cref="BreakOff"/> and
/// needn't know this list.
/// </summary>
public partial class CRoleObject
{
    /// <summary>
    /// Walks into other scenes aren't ended by <see cref="Interruption.Leaving"/>, since they go on there. Films don't end the automatic
    /// fight, which goes on afterwards.
    /// </summary>
    private (Interruption By, Action End)[] Doings =>
    [
        (Interruption.Death | Interruption.Talk | Interruption.Leaving, HangUpManager.CloseHangup),
        (Interruption.Death, Get<Convoys>().BreakFollowConvoy),
        (Interruption.Death | Interruption.Talk, FindRoadTool.BreakAutoMove),
        (Interruption.Death, FindRoadTool.Clear),
        (Interruption.Death | Interruption.Talk | Interruption.Film, StopSprint),
        (Interruption.Talk, Get<Mounts>().Dismount),

        // Gathering, and the progress bar before a transfer.
        (Interruption.Any, () => BreakCaiJi()),
        (Interruption.Any, static () => PlayerMainPanel.Get<PhotoMode>()?.CloseTakePhotoPanel()),
        (Interruption.Death | Interruption.Film | Interruption.Leaving | Interruption.Attack, UIManager.HidePanel<TaskDialoguePanel>),
        (Interruption.Death, static () => SequenceControl.StopAllCG(resetCam: false)),
    ];

    /// <summary>Ends everything that can't go on after this interruption.</summary>
    public void BreakOff(Interruption by) => Run([.. Doings.Where(doing => (doing.By & by) != 0).Select(static doing => doing.End)]);
}
