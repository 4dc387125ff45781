/*
 * Lists the player's apprentices, followed by empty rows for the slots still free at the player's
 * rank. ShowMembers rebuilds the rows from the bond records, both when a role arrives and when a
 * record changes while the page is open.
 */
using Orrin.Client.Records;
using Orrin.Client.Role;
using static Orrin.Client.Features.Friends.MasterApprenticeItem;

namespace Orrin.Client.Features.Friends;

/// <summary>The player's apprentices and the free slots.</summary>
[Page(typeof(FriendPanel), PageNumber.Apprentices, IsBox = true, NodePath = "Over/ApprenticePart")]
public sealed class SubApprenticePanel : MentoringPage
{
    private RecyclingList List => Need<RecyclingList>("All/Content");

    protected override void OnInit()
    {
        base.OnInit();
        CreateRowPool<MasterApprenticeItem>(Need("MAMemberItem"));
    }

    protected override void OnRole(CRoleObject role)
    {
        role.Get<Mentoring>().masterApprenticeReccord.Changed.Add(this, OnMember);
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
        var members = Bonds!.masterApprenticeReccord.GetApprentice();
        // The tip needs at least one apprentice, and disappears as soon as one of them is official
        // with a release other than 1.
        Need("Tip").Active = members.Count > 0
            && !members.Exists(static member => member is { release: not 1, Relation: MasterApprenticeRS.RELATION_OFFICIA });
        // With 2 apprentices and 3 slots there are 3 rows, and the last gets null. With 2
        // apprentices and 1 slot both are still listed.
        ShowRows<MasterApprenticeItem>(List, Math.Max(members.Count, SubMAPanel.ApprenticeSlots(ObjectManager.mRole!.mTopTeacherLv)),
            (row, index) => row.Show(MAItemType.Apprentice, members.ElementAtOrDefault(index)));
    }
}
