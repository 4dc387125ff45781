/*
 * Lists every lesson of the task template, and sends a request for the one the player picks. The
 * page creates one SubAMTaskItem row per lesson and hands it RequestLesson, which the row's button
 * calls with its own lesson. Changes in the bag refresh the rows, because they show how many of
 * the needed item the player owns.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Money;
using Orrin.Client.Role;

namespace Orrin.Client.Features.Friends;

/// <summary>All lessons for which the player can ask the master.</summary>
[Page(typeof(FriendPanel), PageNumber.AllTasks, IsBox = true, NodePath = "Over/AMTask")]
public sealed class SubAMTaskPanel : MentoringPage
{
    private RecyclingList List => Need<RecyclingList>("ApprenticeScroll");

    protected override void OnInit()
    {
        base.OnInit();
        CreateRowPool<SubAMTaskItem>(Need("AMTaskItem"));
        BindButton(Need<Button>("BtnHelp"), static () => FriendPanel.ShowTips("Friendpanel_AMTaskTips"));
    }

    protected override void OnRole(CRoleObject role)
    {
        Instance.Get<PackageDataView>()!.Changed.Add(this, OnBag);
        var lessons = TemplateManager.GetTemplateData<MasterarptcTaskData>()!.GetAll();
        ShowRowsFromStart<SubAMTaskItem>(List, lessons.Length, (row, index) => row.Show(lessons[index], RequestLesson));
    }

    private void OnBag(BagChange news)
    {
        if (IsOpened)
            LoopScrollManager.RefreshData(List);
    }

    private void RequestLesson(MasterarptcTaskTpl lesson)
    {
        // This is a local function because it has two callers: RequestLesson itself and
        // HaveEnoughItem, which receives it as a callback.
        void Send()
        {
            Mentoring.OnLogicMAApplyTask(UtilTools.IntParse(lesson.AcceptTaskID));
            Hide();
        }

        // A lesson without an item is sent at once, since the first test ends the condition before
        // the purse is asked. Otherwise one piece is needed, and only a result of true sends here.
        // Without a role the comparison is null == true, which is false, so nothing is sent.
        if (lesson.NeedItemID.Length == 0
            || ObjectManager.mRole?.Get<Purse>().HaveEnoughItem(lesson.NeedItemID, 1, jumpTo: true, Send) == true)
            Send();
    }
}

/// <summary>A lesson with its quest, the item that it needs, and its awards.</summary>
[Layout("SubAMTaskPanel/Root/All/ApprenticeScroll/AMTaskItem")]
public sealed class SubAMTaskItem : SubPanelLogic
{
    public void Show(MasterarptcTaskTpl lesson, Action<MasterarptcTaskTpl> request)
    {
        Open();
        // An empty item ID marks a free lesson. It must skip the bag lookup and the item cell,
        // because there is no ID to look up or to put into the "ID:1" award text.
        bool isFree = lesson.NeedItemID.Length == 0;
        int owned = isFree ? 0 : Instance.Get<PackageDataView>()!.GetPackItemCountByItemId(lesson.NeedItemID);
        BindText("Desc", $"AMTaskDesc{lesson.AcceptTaskID}");
        Need<Text>("Value").Content = isFree ? TextManager.GetUIString("MasterPanel_Free") ?? "" : UtilTools.BuildConsumeString(owned, 1);
        AwardCells.Show(Need("Item"), isFree ? [] : AwardManager.ConvertToList($"{lesson.NeedItemID}:1"));
        AwardCells.Show(Need("Awards"), AwardManager.ConvertToList(lesson.ApprenticeAward));
        // The button is bound on each Show, so that a row that is shown again requests its current
        // lesson.
        BindButton(Need<Button>("BtnOperate"), () => request(lesson));
    }

    protected override void OnClose()
    {
        AwardCells.Recycle(Need("Item"));
        AwardCells.Recycle(Need("Awards"));
    }
}
