using Orrin.Client.Features.Character;
using Orrin.Client.Messages;
using Orrin.Client.Role;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features.Activities;

/// <summary>The events that give awards for a while, as the server tells of them.</summary>
public sealed class Welfare : RoleFeature
{
    /// <summary>Shops, each with the event that it belongs to.</summary>
    private static readonly Dictionary<int, int> s_shopOf = new() { [13] = 10, [14] = 11, [15] = 12, [19] = 18 };

    public readonly DynamicActivityRecordData dynamicActivityRecordData = new();
    public readonly EventBuffRecordData eventBuffData = new();

    private readonly HashSet<string> _claims = [];

    /// <summary>Those that are on, by the number of their <see cref="BelongType"/>.</summary>
    public Dictionary<int, List<WelfareInfo>> welfareDic { get; } = [];

    /// <summary>There is another list of events.</summary>
    public Listeners<Welfare> GetActivityListCallBack { get; } = new();

    /// <summary>The awards or goods of an event have come.</summary>
    public Listeners<WelfareInfo> ShowActivityAwardCallBack { get; } = new();

    /// <summary>Something was bought: its id in its event, and how many of it the player has bought by now.</summary>
    public Listeners<(int Award, int Count)> buySuccessCallBack { get; } = new();

    /// <summary>The player's place in an event that has ranks; 0 for none.</summary>
    public Listeners<(int Activity, int Rank)> RankCallBack { get; } = new();

    /// <summary>An event has begun or ended.</summary>
    public Listeners<(int Activity, bool IsOn)> ShowActivity { get; } = new();

    public override void OnEnter()
    {
        Mirror(dynamicActivityRecordData);
        Mirror(eventBuffData);
        Hear(CallbackDefine.SERVER_CUSTOMMSG_DYNAMIC_ACTIVITY, ServerToCustomInfo);
    }

    public override void OnReady() => OnLogicRequestWelfareList(BelongType.BELONG_TYPE_ALL);

    /// <summary>Asks which events are on.</summary>
    public static void OnLogicRequestWelfareList(BelongType type) => Send(CustomToServer.CS_DYNAMIC_ACT_LIST, (int)type);

    /// <summary>Asks for all about one event; its awards follow.</summary>
    public static void OnLogicRequestWelfareState(int id) => Send(CustomToServer.CS_DYNAMIC_ACT_INFO, id);

    public static void OnLogicRequestWelfareAwards(int id) =>
        Send(CustomToServer.CS_DYNAMIC_ACT_SUB_INFO, s_shopOf.GetValueOrDefault(id, id));

    /// <summary>Asks for the goods of an event that is a shop.</summary>
    public static void AskForGoods(int id) => Send(CustomToServer.CS_DYNAMIC_ACT_GET_SHOP_INFO, id);

    /// <summary>Asks for the player's place in an event that has ranks.</summary>
    public static void AskForRank(int id) => Send(CustomToServer.CS_DYNAMIC_ACT_GET_MYSELF_RANK, id);

    public static void OnLogiBuyWelfareAward(int id, int index, int num) =>
        Send(CustomToServer.CS_DYNAMIC_ACT_BUY_SHOP_ITEM, id, index, num);

    /// <summary>The shop of an event that is on; 0 for one without.</summary>
    public int ShopOf(int id) => s_shopOf.FirstOrDefault(shop => shop.Value == id && Find(shop.Key) != null).Key;

    /// <summary>An event that is on, or null.</summary>
    public static WelfareInfo? GetWelfareInfoByID(int id) => ObjectManager.mRole?.Get<Welfare>().Find(id);

    public WelfareInfo? Find(int id) => welfareDic.Values.SelectMany(static tab => tab).FirstOrDefault(info => info.ID == id);

    /// <summary>Takes an award. Until the server has told anew how many are left, it counts as gone.</summary>
    public void OnLogicRequestGetWelfareAward(int id, int awardID)
    {
        _claims.Add($"{id}_{awardID}");
        Send(CustomToServer.CS_DYNAMIC_ACT_GET_AWARD, id, awardID);
    }

    /// <summary>How many of an award there still are for all players.</summary>
    public int LeftOf(WelfareInfo info, WelfareAward award) => award.surplusNum - (_claims.Contains($"{info.ID}_{award.ID}") ? 1 : 0);

    private static void Send(CustomToServer request, params object[] values) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_DYNAMIC_ACTIVITY, [request, .. values]);

    private void ServerToCustomInfo(MessageValues read)
    {
        switch ((ServerToCustom)read.Int())
        {
            case ServerToCustom.SC_DYNAMIC_ACT_LIST:
                SetList(read.List(() => WelfareInfo.ReadShort(read)));
                break;
            case ServerToCustom.SC_DYNAMIC_ACT_INFO:
                if (Find(read.Int()) is { } known)
                {
                    known.Read(read);
                    OnLogicRequestWelfareAwards(known.ID);
                }
                break;
            case ServerToCustom.SC_DYNAMIC_ACT_SUB_INFO or ServerToCustom.SC_DYNAMIC_ACT_REV_SHOP_INFO:
                SetAwards(read);
                break;
            case ServerToCustom.SC_DYNAMIC_ACT_GET_AWARD:
                ShowGain(id: read.Int(), awardId: read.Int(), isDone: read.Int() == 1);
                break;
            case ServerToCustom.SC_DYNAMIC_ACT_BUY_SUCCESS:
                SystemText.ShowMsgTips(TextManager.GetUIString("WelfarePanel_BuySuccessTip"), PromptType.Style.SUCCESS);
                buySuccessCallBack.Raise((read.Int(), read.Int()));
                break;
            case ServerToCustom.SC_DYNAMIC_ACT_GET_MYSELF_RANK:
                RankCallBack.Raise((read.Int(), read.Int()));
                break;
            case ServerToCustom.SC_DYNAMIC_ACT_CLOSE_ACTIVITY:
                Close(type: read.Int(), id: read.Int());
                break;
            case ServerToCustom.SC_DYNAMIC_ACT_REFRESH:
                read.List(() => WelfareInfo.ReadShort(read)).ForEach(Refresh);
                break;
            case ServerToCustom.SC_DYNAMIC_ACT_OPEN_ACTIVITY:
                Open(type: read.Int(), id: read.Int());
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

    private void SetAwards(MessageValues read)
    {
        int id = read.Int();
        bool isShop = s_shopOf.ContainsKey(id);
        var awards = read.List(() => WelfareAward.Read(read, isShop));
        if (Find(id) is not { } info)
            return;
        info.awardList = awards;
        _claims.RemoveWhere(claim => claim.StartsWith($"{id}_", StringComparison.Ordinal));
        ShowActivityAwardCallBack.Raise(info);
    }

    private void ShowGain(int id, int awardId, bool isDone)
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
        int place = tab.FindIndex(known => known.ID == info.ID);
        if (place < 0)
            tab.Add(info);
        else
            tab[place] = info;
    }
}
