using Orrin.Client.Features.Character;
using Orrin.Client.MainView.Maps;
using Orrin.Client.Messages;
using Orrin.Client.Role;
using static Orrin.Client.Messages.MessageDefine;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features.Treasury;

/// <summary>
/// The border's treasury, which is auctioned to the nation that has won the battle there, and to invited players. The items come up one
/// after the other, each for bids, then for a roll if the best bids are equal. Won items wait until the player collects them.
/// </summary>
public sealed class TreasuryGoods : RoleFeature
{
    private const int AllItems = -1;

    private double _stateEnd;

    /// <summary>Who can enter, as the server has sent it with the treasury's state.</summary>
    private (int First, int Second) _admission;

    public EmFrontierTreasuryState curBorderState { get; private set; }

    /// <summary>Whether the role can enter. Before the auction, an invitation in the bag may be enough.</summary>
    public bool IsOpen { get; private set; }

    /// <summary>The index of the item that is being auctioned.</summary>
    public int curAuctionIdx { get; private set; }

    public EmFrontierTreasuryAuctionState curAuctionState { get; private set; }

    /// <summary>Seconds until the current item's state ends.</summary>
    public int curAuctionLeftTime => Math.Max(0, (int)Math.Ceiling(_stateEnd - World.Current.Clock.RealTime));

    /// <summary>All items by their indices.</summary>
    public SortedDictionary<int, BorderAuctionItem> curAuctionDic { get; } = [];

    /// <summary>The highest bid or roll, and the total profit.</summary>
    public BorderAuctionInfo curAuctionInfo { get; } = new();

    /// <summary>The latest result; null if none has arrived.</summary>
    public (int Index, EmFrontierTreasuryAuctionResult Result, string Name, int Price)? Result { get; private set; }

    /// <summary>What the role has rolled; 0 before that, and again once the item is sold.</summary>
    public int OwnRoll { get; private set; }

    public List<PackDataViewBaseItem> curAuctionAwardItems { get; private set; } = [];

    public Listeners<TreasuryGoods> Changed { get; } = new();

    /// <summary>Raised when the server has sent the treasury's state, and when an invitation has opened it to the role.</summary>
    public Listeners<TreasuryGoods> StateChanged { get; } = new();

    public override void OnEnter()
    {
        Handle(CallbackDefine.SERVER_CUSTOMMSG_FRONTIER_TREASURY, OnMsgBorderAuctionCallBack);
        Instance.Get<PackageDataView>()!.Changed.Add(this, _ =>
        {
            // It stays open without the invitation, since one that is moved within the bag is gone for a moment.
            if (!IsOpen && CanEnter())
                UpdateState();
        });
    }

    public static void OnLogicEnterAuction() => Send(EmMsgFrontierTreasuryC2S.EM_MSG_FRONTIER_TREASURY_CS_ENTRY_SCENE_REQ);

    public static void OnLogicQuestAuctionItems() => Send(EmMsgFrontierTreasuryC2S.EM_MSG_FRONTIER_TREASURY_CS_AUCTION_LIST_REQ);

    public static void OnLogicBid(int index, int price) =>
        Send(EmMsgFrontierTreasuryC2S.EM_MSG_FRONTIER_TREASURY_CS_AUCTION_OUTBID_REQ, index, price);

    public static void OnLogicAuctionRoll() => Send(EmMsgFrontierTreasuryC2S.EM_MSG_FRONTIER_TREASURY_CS_ROLL_REQ);

    public static void OnLogicExitAuction() => Send(EmMsgFrontierTreasuryC2S.EM_MSG_FRONTIER_TREASURY_CS_EXIT_SCENE_REQ);

    /// <param name="index">The item's index in the list. By default all items are collected.</param>
    public static void OnLogicGetSelfAuction(int index = AllItems) =>
        Send(EmMsgFrontierTreasuryC2S.EM_MSG_FRONTIER_TREASURY_CS_AUCTION_PICKUP_ITEM_REQ, index);

    /// <summary>Asks the player before the transfer.</summary>
    public void OnEnterBorderAuction()
    {
        if (TemplateManager.GetTemplateData<SceneClientData>()?.Find(TreasuryScene) is not { } hall || Role.mLevel < hall.LowLevel)
            ShowNotice("TeamPanel_LimitLevel");
        else
            SystemPrompt.ShowMsgBox(
                strTitle: TextManager.GetUIString("CampBattleTransferTitle"),
                strContent: UtilTools.FormatWith(
                    TextManager.GetUIString("confirmTransfer"), MapConfigManager.GetSceneNameInText(TreasuryScene)),
                style: PromptType.Style.CANCEL_OK, funOk: static _ => OnLogicEnterAuction());
    }

    private const int TreasuryScene = 609;

    private static void Send(EmMsgFrontierTreasuryC2S message, params object[] values) =>
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_FRONTIER_TREASURY, [message, .. values]);

    private static void ShowNotice(string key) => SystemText.ShowNoneSystemText(TextManager.GetUIString(key), isSystem: true);

    private static BorderAuctionItem ReadPiece(MessageValues message)
    {
        string id = message.Text();
        return new() { packItem = ItemParcel.HandlePropJson(message.Skip().Text(), id), maxPrice = message.Int() };
    }

    private void OnMsgBorderAuctionCallBack(MessageValues message)
    {
        switch ((EmMsgFrontierTreasuryS2C)message.Int())
        {
            case EmMsgFrontierTreasuryS2C.EM_MSG_FRONTIER_TREASURY_SC_OPEN_SCENE_RSP when message.Int() is >= 0 and <= 2 and var opened:
                ShowNotice($"BorderAuctionPanel_OpenAuctionResult{opened}");
                return;
            case EmMsgFrontierTreasuryS2C.EM_MSG_FRONTIER_TREASURY_SC_AUCTION_LIST_RSP:
                var pieces = message.List(() => ReadPiece(message));
                curAuctionDic.Clear();
                Add(0, pieces);
                break;
            case EmMsgFrontierTreasuryS2C.EM_MSG_FRONTIER_TREASURY_SC_AUCTION_ADD_PUSH:
                OnAddAuctionItem(message);
                break;
            case EmMsgFrontierTreasuryS2C.EM_MSG_FRONTIER_TREASURY_SC_AUCTION_STATE_PSH:
                (curAuctionIdx, curAuctionState, OwnRoll) = (message.Int(), (EmFrontierTreasuryAuctionState)message.Int(), 0);
                break;
            case EmMsgFrontierTreasuryS2C.EM_MSG_FRONTIER_TREASURY_SC_AUCTION_INFO_PSH:
                (curAuctionInfo.index, curAuctionInfo.auctionName, curAuctionInfo.auctionPoint) = (message.Int(), message.WideText(),
                    message.Int());
                SetTimeLeft(message.Int());
                break;
            case EmMsgFrontierTreasuryS2C.EM_MSG_FRONTIER_TREASURY_SC_AUCTION_RESULT_PSH:
                Result = (message.Int(), (EmFrontierTreasuryAuctionResult)message.Int(), message.WideText(), message.Int());
                SetTimeLeft(message.Int());
                break;
            case EmMsgFrontierTreasuryS2C.EM_MSG_FRONTIER_TREASURY_SC_AUCTION_OUTBID_RSP:
                ShowNotice(message.Skip().Int() == 0 ? "BorderAuctionPanel_AskPriceSucc" : "BorderAuctionPanel_AskPriceFail");
                return;
            case EmMsgFrontierTreasuryS2C.EM_MSG_FRONTIER_TREASURY_SC_AUCTION_MY_LIST_RSP:
                curAuctionAwardItems = message.List(() =>
                {
                    string id = message.Text();
                    return ItemParcel.HandlePropJson(message.Skip().Text(), id);
                });
                break;
            case EmMsgFrontierTreasuryS2C.EM_MSG_FRONTIER_TREASURY_SC_AUCTION_PICKUP_ITEM_RSP:
                OnGetSelfAuctionResult((EmFrontierTreasuryPickupResult)message.Int(), message.Int());
                break;
            case EmMsgFrontierTreasuryS2C.EM_MSG_FRONTIER_TREASURY_SC_ROLL_RSP:
                OwnRoll = message.Skip().Int();
                break;
            case EmMsgFrontierTreasuryS2C.EM_MSG_FRONTIER_TREASURY_SC_STATE_PSH:
                curBorderState = (EmFrontierTreasuryState)message.Int();
                _admission = (message.Int(), message.Int());
                UpdateState();
                break;
            case EmMsgFrontierTreasuryS2C.EM_MSG_FRONTIER_TREASURY_SC_AUTION_PROFIT_PSH:
                (curAuctionInfo.profit, curAuctionInfo.personNum) = (message.Int(), message.Int());
                break;
        }
        Changed.Raise(this);
    }

    private void SetTimeLeft(int seconds) => _stateEnd = World.Current.Clock.RealTime + seconds;

    private void UpdateState()
    {
        IsOpen = CanEnter();
        StateChanged.Raise(this);
    }

    private bool CanEnter() => (curBorderState, _admission.First, _admission.Second) switch
    {
        (EmFrontierTreasuryState.EM_FRONTIER_TREASURY_STATE_AUCTION, _, 2) => true,
        (EmFrontierTreasuryState.EM_FRONTIER_TREASURY_STATE_OPENED, 0, _)
            or (EmFrontierTreasuryState.EM_FRONTIER_TREASURY_STATE_OPENED, 1, 1) => true,
        (EmFrontierTreasuryState.EM_FRONTIER_TREASURY_STATE_OPENED, 1, _) =>
            Instance.Get<PackageDataView>()!.GetPackItemCountByItemId(GameConfigManager.GetStrVal("EnterAuctionItem")) > 0,
        _ => false,
    };

    private void Add(int first, List<BorderAuctionItem> pieces)
    {
        foreach (var piece in pieces)
        {
            piece.index = first++;
            curAuctionDic[piece.index] = piece;
        }
    }

    /// <summary>New items must continue the list. Otherwise the whole list is requested again.</summary>
    private void OnAddAuctionItem(MessageValues message)
    {
        int count = message.Int(), first = message.Int();
        if (first != curAuctionDic.Count)
        {
            LogSystem.LogError("Auction data error!");
            OnLogicQuestAuctionItems();
            return;
        }
        List<BorderAuctionItem> pieces = [];
        while (pieces.Count < count && message.HasMore)
            pieces.Add(ReadPiece(message));
        Add(first, pieces);
    }

    private void OnGetSelfAuctionResult(EmFrontierTreasuryPickupResult result, int index)
    {
        if (result == EmFrontierTreasuryPickupResult.EM_FRONTIER_TREASURY_PICKUP_BAG_FULL)
            ShowNotice("AuctionAwardPanel_ReceiveFail");
        if (result != EmFrontierTreasuryPickupResult.EM_FRONTIER_TREASURY_PICKUP_SUCCEED)
            return;
        ShowNotice("AuctionAwardPanel_ReceiveSuccess");
        if (index == AllItems)
            curAuctionAwardItems = [];
        else if (index >= 0 && index < curAuctionAwardItems.Count)
            curAuctionAwardItems.RemoveAt(index);
        if (curAuctionAwardItems.Count == 0)
            UIManager.HidePanel<AuctionAwardPanel>();
    }
}
