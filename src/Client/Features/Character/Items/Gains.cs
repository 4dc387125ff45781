using Orrin.Client.Features.Activities;
using Orrin.Client.Features.Chat;
using Orrin.Client.Messages;
using Orrin.Client.Quests;
using Orrin.Client.Role;

namespace Orrin.Client.Features.Character;

/// <summary>Messages about items that the player receives. The bag itself is updated separately.</summary>
public sealed class Gains : RoleFeature
{
    private const int MaxMessageValues = 1000;

    private readonly List<PackDataViewBaseItem> _drops = [];

    public override void OnEnter()
    {
        Handle(CallbackDefine.SERVER_CUSTOMMSG_GET_ITEM, OnGetItems);
        Handle(CallbackDefine.SERVER_CUSTOMMSG_SHOWAWARD_MSG, on_task_award_recive);
        Handle(CallbackDefine.SERVER_CUSTOMMSG_OFFLINE_INFO, on_offline_reward);
        Handle(CallbackDefine.SERVER_CUSTOMMSG_COMPENSATE_REWARD, on_return_award);
        Handle(CallbackDefine.SERVER_CUSTOMMSG_ITEM_REMIND, OnFastUseItem);
        Handle(CallbackDefine.SERVER_CUSTOMMSG_ITEM_DROP, message => ItemPickUp.AddItemInfo(message.All));
    }

    /// <summary>Items that the player has picked up from the ground in this scene, the best first.</summary>
    public IEnumerable<PackDataViewBaseItem> Drops => _drops.OrderByDescending(static drop => drop.itemInfo!.iColorLevel);

    /// <summary>The victory window lists the drops, so they need no notices.</summary>
    public bool AreListed { get; set; }

    /// <summary>Raised when the player has picked up an item from the ground.</summary>
    public Listeners<Gains> DropAdded { get; } = new();

    internal void AddDrop(ItemInfo item, int count)
    {
        if (_drops.Find(drop => drop.itemInfo!.strID == item.strID) is { } same)
            same.stackNumber += count;
        else
            _drops.Add(new() { itemInfo = item, stackNumber = count });
        DropAdded.Raise(this);
    }

    /// <summary>Awards for the time in which the player was offline.</summary>
    private static void on_offline_reward(MessageValues message)
    {
        var (experience, award, away, counted) = (message.Long(), message.Text(), message.Int(), message.Int());
        var items = AwardManager.GetPackList(award, haveCapital: true, containCapital: false, containItem: true);
        TimerManager.AddDelayTimer("DelayShowOfflineHangUpAwards", 1, _ => ItemPickUp.AddItemInfo(items));
        Interruptions.Open<OfflineHangUpPanel>(Speech.Window, window => window.Show(experience, award, away, counted));
    }

    /// <summary>The result of a request for missed awards.</summary>
    private static void on_return_award(MessageValues message)
    {
        if (message.Int() == 1)
            SystemText.ShowNoneSystemText(((ERedemptionsResult)message.Int()).ToString(), isSystem: true);
    }

    private static void on_task_award_recive(MessageValues message)
    {
        if (message.Int() != 1)
            return;
        string award = message.Text();
        TimerManager.AddDelayTimer($"DelayShowReward{award}", 0.5, _ => ShowTaskAward(award));
    }

    private static void ShowTaskAward(string id)
    {
        if (TemplateManager.GetTemplateData<AwardData>() is not { } awards || !awards.HasTemplate(id))
            return;
        var items = AwardManager.SetPercentToList(awards.GetTemplate(id)!, 1);
        ShowPickedUp(items.Where(item => UtilsProp.GetTypeByItemId(item.itemInfo?.strID ?? "") != ItemInfoType.Capital));
    }

    /// <summary>Shows notices of received items, except for currencies that the server has already reported.</summary>
    public static void ShowPickedUp(IEnumerable<PackDataViewBaseItem> items)
    {
        if (UIManager.GetPanelScript<ItemPickPanel>().OrNull() is not { } notice)
            return;
        foreach (var item in items.Where(static item => !SystemNews.IsGainAnnounced(item.itemInfo?.strID ?? "")))
            notice.AddItem(item);
    }

    /// <summary>What the player has just taken, such as the content of a box. The message counts values, two for each item.</summary>
    private static void OnGetItems(MessageValues message)
    {
        int values = message.Skip().Count(0, MaxMessageValues);
        if (values % 2 != 0)
            return;
        string award = string.Concat(Enumerable.Range(0, values / 2).Select(_ => $"{message.Text()}:{message.Int()},"));
        var items = AwardManager.ConvertToList(award);

        // In a fight, the window would have to wait. It then came right after a death, like a prize for it.
        if ((Attention.FindBusy(null) & Busy.ManualFight) != 0)
            ShowPickedUp(items.Where(static item => item.itemInfo?.itemType != (int)ItemInfoType.Capital));
        else
            TaskAwardPanel.Show(items, TaskAwardPanel.AwardType.getAward);
    }

    /// <summary>Offers new items for immediate use, or shows them.</summary>
    private static void OnFastUseItem(MessageValues message)
    {
        switch (message.Int())
        {
            case 1:
                ShowFromBag(message.List(() => (Uid: message.Skip().Text(), Count: message.Int())));
                break;
            case 2:
                UIManager.CreatePanel<FastUsePanel>();
                break;
        }
    }

    private static void ShowFromBag(List<(string Uid, int Count)> gained)
    {
        var items = new List<PackDataViewBaseItem>();
        foreach (var (uid, count) in gained)
        {
            if (Instance.Get<PackageDataView>()!.GetPackItemByUID(uid) is { } item)
                items.Add(new() { itemInfo = item.itemInfo, stackNumber = count });
        }
        TaskAwardPanel.Show(items, TaskAwardPanel.AwardType.getAward);
    }

    /// <summary>An award as "id:count,id:count", with the experience for the role's level.</summary>
    public string GetReward(Reward reward)
    {
        string experience = reward.Exp is "" or "0" ? "" : $",Exp:{UtilsProp.GetRewardExpFormula(reward.Exp, Role.mLevel)}";
        return $"{reward.Capitals}{experience},{reward.Items}";
    }
}
