using Orrin.Client.Quests;
using static Orrin.Client.Features.Friends.MasterApprenticeItem;

namespace Orrin.Client.Features.Friends;

/// <summary>What can be done with a master or an apprentice, beside his row.</summary>
[Page(typeof(FriendPanel), Place.PopMenu, IsOver = true, At = "Over/ShiTuPopMenu")]
public sealed class SubMAPopMenu : MentoringPage
{
    private MAMemberInfoItem? _data;

    private static List<TaskRecordItem> Guides =>
        ObjectManager.mRole!.Get<QuestLog>().taskRecordData.GetTaskList(TaskType.Type.QUEST_TYPE_MASTER);

    public void ShowBeside(Node row, MAItemType type, MAMemberInfoItem member)
    {
        _data = member;
        Need<Text>("Who").Content = Text.Escape(member.name);
        bool isApprentice = type == MAItemType.Apprentice, isOnTrial = member.Relation == MasterApprenticeRS.RELATION_TRAINEE;
        BindText("MyShiMenBtn3/Text", isApprentice ? "FriendPanel_ApprenticeKick" : "FriendPanel_ApprenticeLeave");
        Need("MyShiMenBtn2").Active = isApprentice && !isOnTrial;
        Need("MyShiMenBtn3").Active = member.Relation != MasterApprenticeRS.RELATION_GRADUATE;
        Need("MyShiMenBtn4").Active = isApprentice && !isOnTrial && Guides.Count > 0;
        Need("Root").Position = row.Position;
    }

    protected override void OnInit()
    {
        base.OnInit();
        BindButton(Need<Button>("MyShiMenBtn1"), () => Leave(static member => Show<SubMALifePanel>(page => page.Choose(member))));
        BindButton(Need<Button>("MyShiMenBtn2"), Release);
        BindButton(Need<Button>("MyShiMenBtn3"), () => Leave(static member => AskToPart(member)));
        BindButton(Need<Button>("MyShiMenBtn4"), () => Leave(static _ =>
        {
            if (Guides is [var guide, ..])
                Mentoring.OnLogicMAGiveUpTask(guide.taskNo);
        }));
    }

    private void Release()
    {
        if (_data?.release == 1)
            Tell("FriendPanel_HasReleaseTask");
        else
            Leave(static member => Show<SubMATaskPanel>(page => page.Offer(member.uid)));
    }

    private void Leave(Action<MAMemberInfoItem> act)
    {
        Hide();
        if (_data is { } member)
            act(member);
    }
}
