/*
 * Draws one slot: either a member with state, menu and trial countdown, or a free place with a
 * button that opens the search. Show can run again on the same slot, so it sets both looks anew
 * and stops an old countdown. The click actions look up the role and the lesson when clicked, not
 * when drawn.
 */
using Orrin.Client.Features.Social;

namespace Orrin.Client.Features.Friends;

/// <summary>The player's master, an apprentice, or a free slot for one.</summary>
[Layout("Common/MAMember")]
public sealed class MasterApprenticeItem : SubPanelLogic
{
    public enum MAItemType
    {
        Master = 0,
        Apprentice = 1,
        None = 2,
    }

    /// <param name="member">Null for a free slot.</param>
    public void Show(MAItemType type, MAMemberInfoItem? member)
    {
        Open();
        Need("ActiveGo").Active = member != null;
        Need("UnActiveGo").Active = member == null;
        BindText("UnActiveGo/Desc", type == MAItemType.Apprentice ? "FriendPanel_ApplyApprentice" : "FriendPanel_ApplyMaster");
        BindButton(Need<Button>("BtnAdd"), () => SubMAPanel.OpenMasterApprentice(
            type == MAItemType.Apprentice ? SubMAPanel.OperationT.FindApprentice : SubMAPanel.OperationT.FindMaster));
        if (member == null)
            return;
        Need("ActiveGo").GetOrAddComponent<PersonRow>().Show(member.Card, MentoringPage.StateOf(member),
            new SystemBtnItem("…", () => MentoringPage.Show<SubMAPopMenu>(menu => menu.ShowBeside(Node, type, member))));
        BindButton(Need<Button>("ActiveGo"),
            () => ObjectManager.mRole?.Get<Mentoring>().ShowMASystemBtnList(InfoOf(member), MenuEntriesFor(type, member)),
            ButtonAniType.none);
        ShowTrial(member);
    }

    /// <summary>Shows the rest of the trial period of a member who is online.</summary>
    private void ShowTrial(MAMemberInfoItem member)
    {
        var remark = Need<Text>("ActiveGo/Side/Remark");
        // Has to come before the check, or a slot that now shows a graduate could go on counting
        // for an earlier member.
        CountDown.Stop(remark);
        // If MATrainerTimeDown were 86400, an apprenticeship begun 3600 seconds ago would have
        // 82800 seconds left. No countdown starts once the end has passed.
        if (member is { offline: 0, Relation: MasterApprenticeRS.RELATION_TRAINEE }
            && member.apprenticeTime + GameConfigManager.GetIntVal("MATrainerTimeDown") is var end && end > UtilTools.tick)
            CountDown.Until(remark, end,
                static left => UtilTools.FormatWith(TextManager.GetUIString("FriendPanel_MaState5"), UtilTools.ConvertSecsToHours(left)));
    }

    /// <summary>
    /// Runs lazily, when the menu adds the entries. A slot of type None yields none.
    /// </summary>
    private static IEnumerable<SystemBtnItem> MenuEntriesFor(MAItemType type, MAMemberInfoItem member)
    {
        if (type == MAItemType.Apprentice && ObjectManager.mRole?.Get<Mentoring>().LessonOf(member.name) is > 0 and var lesson)
            yield return new(TextManager.GetUIString("FriendPanel_ApprenticeTaskGiveUp"), () => Mentoring.OnLogicMAGiveUpTask(lesson));
        if (type != MAItemType.None)
            yield return new(TextManager.GetUIString(type == MAItemType.Apprentice ? "FriendPanel_ApprenticeKick" : "FriendPanel_Betray"),
                () => MentoringPage.ConfirmEndOfBond(member));
    }

    /// <summary>
    /// The ?. at the call skips the arguments too when there is no role, so mRole isn't null here.
    /// For a member who has left the record since, the name is enough for the menu's own buttons.
    /// </summary>
    private static MAApplyMemberInfo InfoOf(MAMemberInfoItem member) =>
        ObjectManager.mRole!.Get<Mentoring>().masterApprenticeReccord.GetMALocalItem(member.name) ?? new() { name = member.name };
}
