/*
 * Lists everyone in the bond records and shows one sentence about the chosen person, with a button
 * to let an apprentice graduate. Choose, OnRole and OnMember all lead to ShowMembers, which reads
 * the records again, settles who is chosen and then fills the rows and the right side. The choice
 * is kept as a uid, so it survives a reloaded list.
 */
using Orrin.Client.Features.Social;
using Orrin.Client.Records;
using Orrin.Client.Role;

namespace Orrin.Client.Features.Friends;

/// <summary>The player's history with master, apprentices and graduates.</summary>
[Page(typeof(FriendPanel), PageNumber.Records, IsBox = true, NodePath = "Over/MyMALife")]
public sealed class SubMALifePanel : MentoringPage
{
    private List<MAMemberInfoItem> _members = [];
    private string _chosen = "";

    private RecyclingList List => Need<RecyclingList>("Members");

    public void Choose(MAMemberInfoItem member)
    {
        _chosen = member.uid;
        ShowMembers();
    }

    protected override void OnInit()
    {
        base.OnInit();
        CreateRowPool<SubMALifeItem>(Need("MALifeItem"));
        BindButton(Need<Button>("ChuShiBtn"), Graduate);
    }

    protected override void OnRole(CRoleObject role)
    {
        role.Get<Mentoring>().masterApprenticeReccord.Changed.Add(this, OnMember);
        _chosen = "";
        LoopScrollManager.Clear(List);
        ShowMembers();
    }

    private void OnMember(RecordChange<string, MAMemberInfoItem> news)
    {
        if (IsOpened)
            ShowMembers();
    }

    private void ShowMembers()
    {
        _members = Bonds!.masterApprenticeReccord.GetValueList();
        // Nobody is left to choose, so the page closes before the first member is read below.
        if (_members.Count == 0)
        {
            Hide();
            return;
        }
        // Falls back to the first member when nobody is chosen yet or the chosen one has left the
        // records. Storing that uid next lets the row highlight and Graduate agree with the text.
        var chosen = _members.Find(member => member.uid == _chosen) ?? _members[0];
        _chosen = chosen.uid;
        ShowRows<SubMALifeItem>(List, _members.Count, (row, index) => row.Show(_members[index], _members[index].uid == _chosen, Choose));
        bool isMaster = Bonds.masterApprenticeReccord.IsMyMaster(chosen.name),
            isGraduate = chosen.Relation == MasterApprenticeRS.RELATION_GRADUATE;
        Need<Text>("Right/Who").Content = Text.Escape(chosen.name);
        // Days are counted from 1: right after the bond began the quotient is 0 and the text says
        // day 1, and after 90,000 seconds it is 1, so day 2. A start time ahead of the clock also
        // gives day 1.
        BindTextFormat(
            Need<Text>("Record"), (isMaster, isGraduate) switch
            {
                (true, true) => "MasterPanel_RecordOfOldMaster",
                (true, false) => "MasterPanel_RecordOfMaster",
                (false, true) => "MasterPanel_RecordOfGraduate",
                _ => "MasterPanel_RecordOfApprentice",
            },
            Math.Max(0, (UtilTools.tick - chosen.apprenticeTime) / (24 * 60 * 60)) + 1, Text.Escape(chosen.name));
        Need("ChuShiBtn").Active = !isMaster && !isGraduate;
    }

    private void Graduate()
    {
        // The member is looked up again on the click, and nothing happens if the uid is no longer
        // there.
        if (_members.Find(member => member.uid == _chosen) is not { } apprentice)
            return;
        // The minimum level itself is enough to graduate. The request carries the apprentice's
        // name and a 1, while SubMAPanel sends the player's own name and a 0.
        if (apprentice.lv < GameConfigManager.GetIntVal("GraduationMinLevel"))
            ShowTipText("FriendPanelCantGraduation");
        else
            Mentoring.OnLoginRequestAsMaster(apprentice.name, 1);
    }
}

[Layout("Common/Person")]
public sealed class SubMALifeItem : PersonRow
{
    public void Show(MAMemberInfoItem member, bool isChosen, Action<MAMemberInfoItem> choose)
    {
        Show(member.Card);
        // Set for both values, so a row that was highlighted before loses the highlight.
        Node.GetComponent<Button>()!.IsChosen = isChosen;
        BindButton(Node.GetComponent<Button>(), () => choose(member), ButtonAniType.none);
    }
}
