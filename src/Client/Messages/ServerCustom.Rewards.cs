using Orrin.Client.Features.Activities;
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Chat;
using Orrin.Client.MainView;
using Orrin.Client.MainView.Maps;
using Orrin.Client.Quests;
using Orrin.Client.Units;
using Orrin.Framework.Values;

namespace Orrin.Client.Messages;

/// <summary>Tells what the player has gained. The bag itself hears of it by other ways.</summary>
public static partial class ServerCustom
{
    /// <summary>The day of the gifts that are sold for a short time.</summary>
    public static int day;

    private static readonly string[] s_giftTips = ["LimitGiftSuccess", "LimitGift_Tip02", "LimitGift_Tip03", "LimitGift_Tip01"];

    /// <summary>What the role has gained while the player was away.</summary>
    private static void on_offline_reward(int id, ValueList args, object? context)
    {
        var read = new MessageValues(args);
        var (time, award) = (read.Long(), read.Text());
        object[] news = [time, award, read.Int(), read.Int()];
        var items = AwardManager.GetPackList(award, haveCapital: true, containCapital: false, containItem: true);
        TimerManager.AddDelayTimer("DelayShowOfflineHangUpAwards", 1, _ => ItemPickUp.AddItemInfo(items));
        TimerManager.AddDelayTimer("DelayShowOfflineHangUpPanel", 10, _ =>
        {
            if (!UIManager.HasPanel<GuidePanel>())
                UIManager.CreatePanel<OfflineHangUpPanel>(true, news);
        });
    }

    /// <summary>What came of a code for a compensation.</summary>
    private static void on_return_award(int id, ValueList args, object? context)
    {
        var read = new MessageValues(args);
        if (read.Int() == 1)
            SystemText.ShowNoneSystemText(((ERedemptionsResult)read.Int()).ToString(), isSystem: true);
    }

    private static void on_task_award_recive(int id, ValueList args, object? context)
    {
        var read = new MessageValues(args);
        if (read.Int() != 1)
            return;
        string award = read.Text();
        TimerManager.AddDelayTimer("DelayShowReward", 0.5, _ => ShowTaskAward(award));
    }

    private static void ShowTaskAward(string id)
    {
        if (TemplateManager.GetTemplateData<AwardData>() is not { } awards || !awards.HasTemplate(id))
            return;
        var items = AwardManager.SetPercentToList(awards.GetTemplate(id)!, 1);
        ShowPickedUp(items.Where(item => UtilsProp.GetTypeByItemId(item.itemInfo?.strID ?? "") != ItemInfoType.Capital));
    }

    private static void ShowPickedUp(IEnumerable<PackDataViewBaseItem> items)
    {
        if (ObjectManager.mRole?.mItemPickPanel.OrNull() is not { } notice)
            return;
        foreach (var item in items)
            notice.AddItem(item);
    }

    /// <summary>Gifts that are sold for a short time: the offer, and what came of a purchase.</summary>
    private static void OnLimitGiftCallBack(int id, ValueList args, object? context)
    {
        var read = new MessageValues(args);
        switch (read.Int())
        {
            case 1:
                ShowPurchase(result: read.Int(), giftDay: read.Int(), index: read.Int());
                break;
            case 2:
                (day, int seconds) = (read.Int(), read.Int());
                UIManager.GetPanelScript<PlayerMainPanel>()?.SetLimitGiftBtnState(seconds);
                break;
        }
    }

    private static void ShowPurchase(int result, int giftDay, int index)
    {
        if (TemplateManager.GetTemplateData<LimitGiftData>()?.GetLimitData(giftDay, index) is not { } gift
            || result < 0 || result >= s_giftTips.Length)
            return;
        SystemText.ShowNoneSystemText(s_giftTips[result], isSystem: true);
        if (result != 0)
            return;
        ShowPickedUp(AwardManager.ActivityToAward(gift.GiftId));
        UIManager.GetPanelScript<TimeLimitGiftPanel>()?.RefreshItemState(giftDay, index);
    }

    /// <summary>Treasure boxes in the scenes: they appear, somebody finds one, one is opened.</summary>
    private static void OnSceneBoxesReceived(int id, ValueList args, object? context)
    {
        var read = new MessageValues(args);
        switch (read.Int())
        {
            case 0:
                Announce(TextManager.GetString("scenes_box_sys_info_4", Text.Escape(read.WideText()), SceneName(read.Int())));
                break;
            case 1:
                Announce(TextManager.GetString("scenes_box_sys_info_3", SceneName(read.Int())));
                break;
            case 2:
                ObjectManager.FindObject(read.Identity().ToString())?.DoAction(ActionName.AC_DIE, 1);
                break;
        }
    }

    private static string SceneName(int scene) => MapConfigManager.GetNationNameAndSceneNameBySceneId(scene) ?? "";

    private static void Announce(string text)
    {
        SystemText.ShowMsgTips(text, PromptType.Style.OK);
        ChatModule.AddSpeechInfos(ChatType.System, TextManager.GetUIString("Chat_BtnSystem"), text, time: UtilTools.GetTotleSeconds());
    }

    /// <summary>Offers to use what has just come into the bag, or shows it.</summary>
    private static void OnFastUseItem(int id, ValueList args, object? context)
    {
        var read = new MessageValues(args);
        switch (read.Int())
        {
            case 1:
                ShowFromBag(read.List(() => (Uid: read.Skip().Text(), Count: read.Int())));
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
        if (UIManager.HasPanel<TaskAwardPanel>())
            UIManager.GetPanelScript<TaskAwardPanel>()!.RefreshAwardItems(items, TaskAwardPanel.AwardType.getAward, true);
        else
            UIManager.CreatePanel<TaskAwardPanel>(true, items, TaskAwardPanel.AwardType.getAward, true);
    }

    /// <summary>Counts values, not items: two for each.</summary>
    private static void OnGetItems(int id, ValueList args, object? context)
    {
        var read = new MessageValues(args);
        int values = read.Skip().Int();
        if (values % 2 != 0)
            return;
        string award = string.Concat(Enumerable.Range(0, values / 2).Select(_ => $"{read.Text()}:{read.Int()},"));
        Hide<TaskAwardPanel>();
        UIManager.CreatePanel<TaskAwardPanel>(true, AwardManager.ConvertToList(award), TaskAwardPanel.AwardType.getAward, true);
    }
}
