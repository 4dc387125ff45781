/*
 * Changes the main window while the cart is under attack and restores it afterwards. The Attacked
 * event drives it: a positive number of seconds calls Begin, anything else End. Begin hides some
 * nodes, shows the way out with its countdown and, for a role with the quest or beside the cart,
 * starts two timers in turn that lead to auto combat. End stops the combat and may put the role
 * back on the cart.
 */
using Orrin.Client.MainView;
using Orrin.Client.Movement;
using Orrin.Client.Presentation;
using Orrin.Client.Quests;
using Orrin.Client.Role;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features;

/// <summary>
/// The main window during an attack on the role's cart. Auto combat starts only once the server has set the role's "GroupID" for the
/// fight.
/// </summary>
public sealed class EscortAttack : MainBlock
{
    private const string GroupDelayTimer = "WaitChangeGroupIdDelay";
    private const string GroupCheckTimer = "WaitChangeGroupId";
    private const float GroupDelaySeconds = 2;
    private const int NoGroup = -1;
    private const int Attack = (int)EscortActivity.ESCORT_EVENT_TYPE_ATTACKED;

    [NodeName]
    private static readonly string[] s_hiddenNodes = ["Mail", "LeftCenterPanel", "RightTopPanel", "map"];

    /// <summary>
    /// Recorded when the attack begins, since the role may have left the cart by the end. Clear
    /// leaves it alone, so End can still read it.
    /// </summary>
    private bool _wasBesideCart;

    private static bool HasQuest => Role?.Get<QuestLog>().taskRecordData.GetTaskList(TaskType.Type.QUEST_TYPE_ESCORT).Count > 0;

    protected internal override void OnReady(CRoleObject role) => role.Get<Escorts>().Attacked.Add(this, seconds =>
    {
        if (seconds > 0)
            Begin(role, seconds);
        else
            End(role);
    });

    protected internal override void OnLeave() => Clear();

    private void Begin(CRoleObject role, int seconds)
    {
        // A second start without an end between them must not leave old timers running.
        Clear();
        _wasBesideCart = role.Get<Escorts>().IsBesideCart;
        foreach (string node in s_hiddenNodes)
            Need(node).Hide(this);

        // Only the owner can give up the cart.
        bool isOwner = role.IntOf(ObjPropDefine.EscortWork, 0) == (int)CGameObject.EscortWork.ESCORT_WORK_MAIN;
        Node.GetComponent<WayOut>()!.Begin(this, seconds,
            isOwner ? static () => Escorts.SendRequest(C2S_Escort_Sub_Msg.C2S_ESCORT_SUB_MSG_EVENT_RESPOND, 1, Attack) : null,
            "EscortGiveUp");
        // After two seconds, a check with interval 0 repeats until WaitForGroup destroys its
        // timer.
        if (HasQuest || _wasBesideCart)
            TimerManager.AddDelayTimer(GroupDelayTimer, GroupDelaySeconds,
                _ => TimerManager.AddTimerRepeat(GroupCheckTimer, 0, _ => WaitForGroup(role)));
    }

    private static void WaitForGroup(CRoleObject role)
    {
        // Also waits while a sequence plays, even if the group is already set.
        if (role.IntOf(ObjPropDefine.PropGroupID, NoGroup) == NoGroup || SequenceControl.isTotlePlaying)
            return;
        TimerManager.Destroy(GroupCheckTimer);
        HangUpManager.SetHangUp();
    }

    private void End(CRoleObject role)
    {
        Clear();
        if (!HasQuest && !_wasBesideCart)
            return;
        HangUpManager.CloseHangup();
        if (role.linkNPC == null)
            role.Get<Escorts>().EscortClimb(true);
    }

    private void Clear()
    {
        // Either timer may be pending, as the first one starts the second, so both are destroyed.
        TimerManager.Destroy(GroupDelayTimer);
        TimerManager.Destroy(GroupCheckTimer);
        foreach (string node in s_hiddenNodes)
            Need(node).Unhide(this);
        Node.GetComponent<WayOut>()!.End(this);
    }
}
