using Orrin.Client.Features.Character;
using Orrin.Client.Messages;
using Orrin.Client.Role;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features.Activities;

/// <summary>Server events with awards or goods.</summary>
public sealed class Welfare : RoleFeature
{
    /// <summary>Shop events, each with the event to which it belongs.</summary>
    private static readonly Dictionary<int, int> s_eventOfShop = new() { [13] = 10, [14] = 11, [15] = 12, [19] = 18 };

    public readonly DynamicActivityRecordData dynamicActivityRecordData = new();
    public readonly EventBuffRecordData eventBuffData = new();

    private readonly HashSet<string> _pendingClaims = [];

    /// <summary>The current events by <see cref="BelongType"/>.</summary>
    public Dictionary<int, List<WelfareInfo>> welfareDic { get; } = [];

    /// <summary>Raised when the list of events has arrived.</summary>
    public Listeners<Welfare> GetActivityListCallBack { get; } = new();

    /// <summary>Raised when the awards or goods of an event have arrived.</summary>
    public Listeners<WelfareInfo> ShowActivityAwardCallBack { get; } = new();

    /// <summary>Raised after a purchase, with the id of the goods in the event and the total number that the player has bought.</summary>
    public Listeners<(int Award, int Count)> buySuccessCallBack { get; } = new();

    /// <summary>Raised with the player's rank in an event; 0 for none.</summary>
    public Listeners<(int Activity, int Rank)> RankCallBack { get; } = new();

    /// <summary>Raised when an event starts or ends. When the list arrives, also raised for events that the main window shows.</summary>
    public Listeners<(int Activity, bool IsOn)> ShowActivity { get; } = new();

    public override void OnEnter()
    {
        Mirror(dynamicActivityRecordData);
        Mirror(eventBuffData);
        Handle(CallbackDefine.SERVER_CUSTOMMSG_DYNAMIC_ACTIVITY, ServerToCustomInfo);
    }

    public override void OnReady() => OnLogicRequestWelfareList(BelongType.BELONG_TYPE_ALL);

    /// <summary>Requests the current events.</summary>
    public static void OnLogicRequestWelfareList(BelongType type) => Send(CustomToServer.CS_DYNAMIC_ACT_LIST, (int)type);

    /// <summary>Requests the details of an event. Its awards follow.</summary>
    public static void OnLogicRequestWelfareState(int id) => Send(CustomToServer.CS_DYNAMIC_ACT_INFO, id);

    public static void OnLogicRequestWelfareAwards(int id) =>
        Send(CustomToServer.CS_DYNAMIC_ACT_SUB_INFO, s_eventOfShop.GetValueOrDefault(id, id));

    /// <summary>Requests the goods of a shop event.</summary>
    public static void RequestGoods(int id) => Send(CustomToServer.CS_DYNAMIC_ACT_GET_SHOP_INFO, id);

    /// <summary>Requests the player's rank in an event with a ranking.</summary>
    public static void RequestRank(int id) => Send(CustomToServer.CS_DYNAMIC_ACT_GET_MYSELF_RANK, id);

    public static void OnLogiBuyWelfareAward(int id, int index, int num) =>
        Send(CustomToServer.CS_DYNAMIC_ACT_BUY_SHOP_ITEM, id, index, num);

    /// <summary>The current shop of an event; 0 for none.</summary>
    public int ShopOf(int id) => s_eventOfShop.FirstOrDefault(shop => shop.Value == id && Find(shop.Key) != null).Key;

    /// <summary>A current event, or null.</summary>
    public static WelfareInfo? GetWelfareInfoByID(int id) => ObjectManager.mRole?.Get<Welfare>().Find(id);

    public WelfareInfo? Find(int id) => welfareDic.Values.SelectMany(static tab => tab).FirstOrDefault(info => info.ID == id);

    /// <summary>Takes an award, and counts it off the stock until the server sends the new one.</summary>
    public void OnLogicRequestGetWelfareAward(int id, int awardID)
    {
        _pendingClaims.Add($"{id}_{awardID}");
        Send(CustomToServer.CS_DYNAMIC_ACT_GET_AWARD, id, awardID);
    }

    /// <summary>How many are left of an award that is limited for all players together.</summary>
    public int LeftOf(WelfareInfo info, WelfareAward award) =>
        award.surplusNum - (_pendingClaims.Contains($"{info.ID}_{award.ID}") ? 1 : 0);

    private static void Send(CustomToServer request, params object[] values) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_DYNAMIC_ACTIVITY, [request, .. values]);

    private void ServerToCustomInfo(MessageValues message)
    {
        switch ((ServerToCustom)message.Int())
        {
            case ServerToCustom.SC_DYNAMIC_ACT_LIST:
                SetList(message.List(() => WelfareInfo.ReadShort(message)));
                break;
            case ServerToCustom.SC_DYNAMIC_ACT_INFO:
                if (Find(message.Int()) is { } known)
                {
                    known.Read(message);
                    OnLogicRequestWelfareAwards(known.ID);
                }
                break;
            case ServerToCustom.SC_DYNAMIC_ACT_SUB_INFO or ServerToCustom.SC_DYNAMIC_ACT_REV_SHOP_INFO:
                SetAwards(message);
                break;
            case ServerToCustom.SC_DYNAMIC_ACT_GET_AWARD:
                ShowReceived(id: message.Int(), awardId: message.Int(), isDone: message.Int() == 1);
                break;
            case ServerToCustom.SC_DYNAMIC_ACT_BUY_SUCCESS:
                SystemText.ShowMsgTips(TextManager.GetUIString("WelfarePanel_BuySuccessTip"), PromptType.Style.SUCCESS);
                buySuccessCallBack.Raise((message.Int(), message.Int()));
                break;
            case ServerToCustom.SC_DYNAMIC_ACT_GET_MYSELF_RANK:
                RankCallBack.Raise((message.Int(), message.Int()));
                break;
            case ServerToCustom.SC_DYNAMIC_ACT_CLOSE_ACTIVITY:
                Close(type: message.Int(), id: message.Int());
                break;
            case ServerToCustom.SC_DYNAMIC_ACT_REFRESH:
                message.List(() => WelfareInfo.ReadShort(message)).ForEach(Refresh);
                break;
            case ServerToCustom.SC_DYNAMIC_ACT_OPEN_ACTIVITY:
                Open(type: message.Int(), id: message.Int());
                break;
        }
    }

    private List<WelfareInfo> Tab(int type)
    {
        if (!welfareDic.TryGetValue(type, out var tab))
            welfareDic.Add(type, tab = []);
        return tab;
    }

    private void SetList(List<WelfareInfo> infos)
    {
        welfareDic.Clear();
        infos.ForEach(info => Tab(info.type).Add(info));
        foreach (var info in infos.Where(static info => Messages.MessageDefine.IsPlayerMainActivity(info.ID)))
            ShowActivity.Raise((info.ID, true));
        GetActivityListCallBack.Raise(this);
    }

    private void SetAwards(MessageValues message)
    {
        int id = message.Int();
        bool isShop = s_eventOfShop.ContainsKey(id);
        var awards = message.List(() => WelfareAward.Read(message, isShop));
        if (Find(id) is not { } info)
            return;
        info.awardList = awards;
        _pendingClaims.RemoveWhere(claim => claim.StartsWith($"{id}_", StringComparison.Ordinal));
        ShowActivityAwardCallBack.Raise(info);
    }

    private void ShowReceived(int id, int awardId, bool isDone)
    {
        if (isDone && Find(id)?.awardList.Find(award => award.ID == awardId) is { } award)
            Gains.ShowPickedUp(AwardManager.ConvertToList(award.awardItems)
                .Where(static item => UtilsProp.GetTypeByItemId(item.itemInfo?.strID ?? "") != ItemInfoType.Capital));
    }

    private void Open(int type, int id)
    {
        if (Find(id) == null)
            Tab(type).Add(new() { ID = id, type = type });
        ShowActivity.Raise((id, true));
    }

    private void Close(int type, int id)
    {
        welfareDic.GetValueOrDefault(type)?.RemoveAll(info => info.ID == id);
        ShowActivity.Raise((id, false));
    }

    private void Refresh(WelfareInfo info)
    {
        var tab = Tab(info.type);
        int index = tab.FindIndex(known => known.ID == info.ID);
        if (index < 0)
            tab.Add(info);
        else
            tab[index] = info;
    }
}
