using Orrin.Client.Features;
using Orrin.Client.MainView;
using Orrin.Client.MainView.Photos;
using Orrin.Client.Movement;
using Orrin.Client.Presentation;
using Orrin.Client.Quests;
using Orrin.Client.Quests.Talk;

namespace Orrin.Client.Role;

/// <summary>What takes the role away from what it is doing.</summary>
[Flags]
public enum Interruption
{
    Death = 1,
    Talk = 2,
    Film = 4,

    /// <summary>Through a door, or with the connection.</summary>
    Leaving = 8,

    /// <summary>Another player strikes him, out in the world.</summary>
    Attack = 16,

    Any = Death | Talk | Film | Leaving,
}

/// <summary>
/// Whatever the role does for a while, and how it ends. Who comes between calls <see cref="BreakOff"/>, and needn't know any of it.
/// </summary>
public partial class CRoleObject
{
    /// <summary>Ways into other scenes go on behind their doors, and films let the role go on by itself afterwards.</summary>
    private (Interruption By, Action End)[] Doings =>
    [
        (Interruption.Death | Interruption.Talk | Interruption.Leaving, HangUpManager.CloseHangup),
        (Interruption.Death, Get<Convoys>().BreakFollowConvoy),
        (Interruption.Death | Interruption.Talk, FindRoadTool.BreakAutoMove),
        (Interruption.Death, FindRoadTool.Clear),
        (Interruption.Death | Interruption.Talk | Interruption.Film, StopSprint),
        (Interruption.Talk, Get<Mounts>().GetOff),

        // What it gathers, and the bar that fills until it is carried away.
        (Interruption.Any, () => BreakCaiJi()),
        (Interruption.Any, static () => PlayerMainPanel.Get<PhotoMode>()?.CloseTakePhotoPanel()),
        (Interruption.Death | Interruption.Film | Interruption.Leaving | Interruption.Attack, UIManager.HidePanel<TaskDialoguePanel>),
        (Interruption.Death, static () => SequenceControl.StopAllCG(resetCam: false)),
    ];

    /// <summary>Ends all that the role can't go on with.</summary>
    public void BreakOff(Interruption by) => Run([.. Doings.Where(doing => (doing.By & by) != 0).Select(static doing => doing.End)]);
}
