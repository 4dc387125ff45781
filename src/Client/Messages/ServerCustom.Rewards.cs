using System.Linq;
using System.Text;
using Orrin.Client.Features.Activities;
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Chat;
using Orrin.Client.MainView;
using Orrin.Client.MainView.Maps;
using Orrin.Client.Objects;
using Orrin.Client.Quests;
using Orrin.Client.Tables;
using Orrin.Client.Ui;
using Orrin.Client.Units;
using Orrin.Client.Util;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Engine;
using Orrin.Framework.Tools;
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
        string award = args.GetString(1);
        object[] news = [args.GetInt64(0), award, args.GetInt32(2), args.GetInt32(3)];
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
        if (args.GetInt32(0) == 1)
            SystemText.ShowNoneSystemText(((ERedemptionsResult)args.GetInt32(1)).ToString(), isSystem: true);
    }

    private static void on_task_award_recive(int id, ValueList args, object? context)
    {
        if (args.GetInt32(0) != 1)
            return;
        string award = args.GetString(1);
        TimerManager.AddDelayTimer("DelayShowReward", 0.5, _ => ShowTaskAward(award));
    }

    private static void ShowTaskAward(string id)
    {
        if (TemplateManager.GetTemplateData<AwardData>() is not { } awards || !awards.HasTemplate(id))
            return;
        ShowPickedUp(AwardManager.SetPercentToList(awards.GetTemplate(id)!, 1).Where(item => UtilsProp.GetTypeByItemId(item.itemInfo?.strID ?? "") != ItemInfoType.Capital));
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
        if (args.GetInt32(0) == 2)
        {
            day = args.GetInt32(1);
            UIManager.GetPanelScript<PlayerMainPanel>()?.SetLimitGiftBtnState(args.GetInt32(2));
        }
        else if (args.GetInt32(0) == 1)
        {
            ShowPurchase(args.GetInt32(1), args.GetInt32(2), args.GetInt32(3));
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
        switch (args.GetInt32(0))
        {
            case 0:
                Announce(TextManager.GetString("scenes_box_sys_info_4", args.GetWideStr(1), SceneName(args.GetInt32(2))));
                break;
            case 1:
                Announce(TextManager.GetString("scenes_box_sys_info_3", SceneName(args.GetInt32(1))));
                break;
            case 2:
                ObjectManager.FindObject(args.GetObject(1).ToString())?.DoAction(ActionName.AC_DIE, 1);
                break;
        }
    }

    private static string SceneName(int scene) => MapConfigManager.GetNationNameAndSceneNameBySceneId(scene);

    private static void Announce(string text)
    {
        SystemText.ShowMsgTips(text, PromptType.Style.OK);
        ChatModule.AddSpeechInfos(ChatType.System, TextManager.GetUIString("Chat_BtnSystem"), text, time: UtilTools.GetTotleSeconds());
    }

    /// <summary>Offers to use what has just come into the bag, or shows it.</summary>
    private static void OnFastUseItem(int id, ValueList args, object? context)
    {
        if (args.GetInt32(0) == 2)
            UIManager.CreatePanel<FastUsePanel>();
        if (args.GetInt32(0) != 1 || ObjectManager.mRole is null)
            return;

        var items = new List<PackDataViewBaseItem>();
        for (int left = args.GetInt32(1), at = 2; left > 0; left--, at += 3)
        {
            if (Instance.Get<PackageDataView>()!.GetPackItemByUID(args.GetString(at + 1)) is { } item)
                items.Add(new() { itemInfo = item.itemInfo, stackNumber = args.GetInt32(at + 2) });
        }
        if (UIManager.HasPanel<TaskAwardPanel>())
            UIManager.GetPanelScript<TaskAwardPanel>()!.RefreshAwardItems(items, TaskAwardPanel.AwardType.getAward, true);
        else
            UIManager.CreatePanel<TaskAwardPanel>(true, items, TaskAwardPanel.AwardType.getAward, true);
    }

    private static void OnGetItems(int id, ValueList args, object? context)
    {
        int count = args.GetInt32(1);
        if (count % 2 != 0)
            return;
        var award = new StringBuilder();
        for (int at = 2; at < count + 2; at += 2)
            award.Append(args.GetString(at)).Append(':').Append(args.GetInt32(at + 1)).Append(',');
        Hide<TaskAwardPanel>();
        UIManager.CreatePanel<TaskAwardPanel>(true, AwardManager.ConvertToList(award.ToString()), TaskAwardPanel.AwardType.getAward, true);
    }
}
