/*
 * Lists the master first and then the others, and redraws when either the member or the trial
 * record changes. ShowMembers takes a sorted snapshot and gives each row its number; SubMATeamItem
 * then joins the member with its trial, found by name, to choose the title, the side button and a
 * countdown.
 */
using Orrin.Client.Features.Social;
using Orrin.Client.Records;
using Orrin.Client.Role;
using static Orrin.Client.Features.Social.SystemBtnItem;

namespace Orrin.Client.Features.Friends;

/// <summary>The player's master, apprentices and graduates. A graduate can be tested once a day.</summary>
[Page(typeof(FriendPanel), PageNumber.School, IsBox = true, NodePath = "Over/MyShiMen")]
public sealed class SubMATeamPanel : MentoringPage
{
    /// <summary>
    /// The row callback reads this by index, so the row count must come from the same list.
    /// </summary>
    private List<MAMemberInfoItem> _members = [];

    private RecyclingList List => Need<RecyclingList>("ApprenticeScroll");

    protected override void OnInit()
    {
        base.OnInit();
        CreateRowPool<SubMATeamItem>(Need("MATeamItem"));
        BindButton(Need<Button>("BtnHelp"), static () => FriendPanel.ShowTips("Friendpanel_MATeamTips"));
        BindButton(Need<Button>("RecordsBtn"), static () => Show<SubMALifePanel>());
    }

    protected override void OnRole(CRoleObject role)
    {
        role.Get<Mentoring>().masterApprenticeReccord.Changed.Add(this, OnMember);
        role.Get<Mentoring>().masterApprenticeFightReccord.Changed.Add(this, OnTrial);
        LoopScrollManager.Clear(List);
        ShowMembers();
    }

    private void OnMember(RecordChange<string, MAMemberInfoItem> news)
    {
        if (IsOpened)
            ShowMembers();
    }

    private void OnTrial(RecordChange<string, MAFightRecordItem> news)
    {
        // A trial decides the side button and red dot of its member, so the rows are drawn again.
        if (IsOpened)
            ShowMembers();
    }

    private void ShowMembers()
    {
        var bonds = Bonds!.masterApprenticeReccord;
        // OrderBy is stable: the master moves to the front and the others keep the record's order.
        _members = [.. bonds.GetValueList().OrderBy(member => bonds.IsMyMaster(member.name) ? 0 : 1)];
        bool hasMaster = _members is [var first, ..] && bonds.IsMyMaster(first.name);
        Need("ApprenticeTips").Active = _members.Count == 0;
        Need<Button>("RecordsBtn").Usable = _members.Count > 0;
        // With a master and two apprentices, rows 0, 1 and 2 get -1, 0 and 1, and the apprentices
        // are titled with 1 and 2. Without a master the numbers start at 0 in the first row.
        ShowRows<SubMATeamItem>(List, _members.Count, (row, index) => row.Show(_members[index], hasMaster ? index - 1 : index));
    }
}

/// <summary>A member, with a button for the test of a graduate or for its award.</summary>
[Layout("SubMATeamPanel/Root/All/ApprenticeScroll/MATeamItem")]
public sealed class SubMATeamItem : PersonRow
{
    private static Mentoring Bonds => ObjectManager.mRole!.Get<Mentoring>();

    /// <param name="index">The number of an apprentice from 0; -1 for the master.</param>
    public void Show(MAMemberInfoItem member, int index)
    {
        string title = index < 0
            ? TextManager.GetUIString("FriendPanel_MyMaster") ?? ""
            : UtilTools.FormatWith(TextManager.GetUIString("FriendPanel_Apprentice"), index + 1);
        string name = member.name;
        var trial = Bonds.masterApprenticeFightReccord.GetFightRecordItemByName(name);
        // A trial ending at 500 is over from tick 500 on. Its award waits while bGetAward is 0.
        bool isOver = trial != null && trial.testEndTime <= UtilTools.tick, hasAward = isOver && trial!.bGetAward == 0;
        // The order of the cases matters: an award already taken comes first, and any other trial,
        // even a running one, gets the award button. Without a trial only a graduate below the
        // player can be tested; the master gets no button.
        SystemBtnItem? operation = (trial, member.Relation) switch
        {
            ({ bGetAward: not 0 }, _) => Of("WantedPanel_Get1", static () => { }),
            ({ }, _) => Of("FriendPanel_GetTestAward", () => Mentoring.OnLogicMARequestGetAward(name)),
            (null, MasterApprenticeRS.RELATION_GRADUATE) when index >= 0 =>
                Of("FriendPanel_Test", () => Mentoring.OnLogicMARequestFight(name)),
            _ => null,
        };
        bool isAway = member.offline != 0 && member.Relation == MasterApprenticeRS.RELATION_GRADUATE;
        string remark = $"{title} · {(isAway ? MentoringPage.RelationOf(member) + " · " : "")}{MentoringPage.StateOf(member)}";
        if (operation == null)
            Show(member.Card, remark);
        else
            Show(member.Card, remark, operation);
        BindButton(Node.GetComponent<Button>(), () =>
        {
            // Looked up again at the click, so the menu gets the current data, or does not open if
            // the member has gone.
            if (Bonds.masterApprenticeReccord.GetMALocalItem(name) is { } info)
                Bonds.ShowMASystemBtnList(info);
        }, ButtonAniType.none);

        var label = Need<Text>("Side/Button1/Text");
        // A row can be shown repeatedly, so an earlier countdown must not go on writing to this
        // label.
        CountDown.Stop(label);
        // A running trial and a taken award both keep the button visible but unusable.
        Need<Button>("Side/Button1").Usable = trial == null || hasAward;
        Need("RedPoint").Active = hasAward;
        // At the end the row is drawn again; the trial then counts as over and the award can be
        // collected.
        if (trial != null && !isOver)
            CountDown.Until(label, trial.testEndTime, onEnd: () => Show(member, index));
    }
}
