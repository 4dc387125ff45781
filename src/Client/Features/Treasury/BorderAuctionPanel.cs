/*
 * Follows the treasury auction and lets the player bid or roll for the current item. Every change
 * of TreasuryGoods runs Refresh, which updates the item rows and the profit, then the current
 * item, the suggested bid and the state with its clock. _shownIndex tells a new item from an
 * update of the same one, so the player's bid survives updates. BorderAuctionPanelStage feeds the
 * panel with sample messages.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Money;
using Orrin.Client.Objects.Stages;
using Orrin.Client.Role;
using Orrin.Client.Role.Stages;
using Orrin.Framework.Values;
using static Orrin.Data.Protocol.MessageDefine;
using static Orrin.Data.Protocol.MessageDefine.EmFrontierTreasuryAuctionState;

namespace Orrin.Client.Features.Treasury;

/// <summary>The auction of the border's treasury: all items at the left, the current one at the right.</summary>
public sealed class BorderAuctionPanel : PanelLogic
{
    /// <summary>
    /// The first factor also sets the suggested bid in Refresh.
    /// </summary>
    private static readonly (string Button, double Factor)[] s_raises = [("Raise5", 1.05), ("Raise10", 1.1), ("Raise50", 1.5)];

    private NodeCopies? _rows;
    private int _bid;
    /// <summary>
    /// The index of the item whose details are on display, or -1 for none. Closing resets it, so
    /// the next opening draws the item and its starting price again.
    /// </summary>
    private int _shownIndex = -1;

    /// <summary>The gold that the player can bid. It includes the player's own highest bid, which a new one replaces.</summary>
    private static long Gold => ObjectManager.mRole is not { } role ? 0
        : role.Get<Purse>().moneyData.MGold + (role.Get<TreasuryGoods>() is { curAuctionInfo: var best } goods
            && best.index == goods.curAuctionIdx && best.auctionName == role.Name
            ? best.auctionPoint
            : 0);

    /// <summary>A bid raised by a factor, but not beyond the player's gold.</summary>
    public static int Raise(int bid, double factor, long gold) => (int)Math.Min(Math.Truncate(bid * factor), gold);

    /// <summary>Each participant's share of the profit; 1 if there are none.</summary>
    public static int ShareOf(int profit, int persons) =>
        persons == 0 ? 1 : (int)((float)(int)(profit * GameConfigManager.GetFloatVal("AuctionRate")) / persons);

    protected override void OnInit()
    {
        _rows = new(Need("PieceRow"));
        BindButton("CloseBtn", HideSelf);
        // Each button raises the current bid, drops the fraction and stops at the player's gold:
        // 64 raised by 5% is 67.2, so 67, or 66 if that is all the gold there is.
        foreach (var (button, factor) in s_raises)
            BindButton(button, () => SetBid(Raise(_bid, factor, Gold)));
        BindButton("Pad", () =>
        {
            // Without this check the number pad would open with a maximum below its starting
            // value.
            if (Gold < _bid)
                ShowTipText("BorderAuctionPanel_NoMoney");
            else
                NumInputPanel.ShowInputPanel(_bid, (int)Math.Min(Gold, int.MaxValue), SetBid);
        });
        BindButton(Need<Button>("Bid"), () =>
        {
            // Gold includes the player's own highest bid on this item, so raising that bid needs
            // only the difference in the purse.
            if (Gold < _bid)
                ShowTipText("BorderAuctionPanel_NoPrice");
            else if (ObjectManager.mRole is { } role)
                TreasuryGoods.OnLogicBid(role.Get<TreasuryGoods>().curAuctionIdx, _bid);
        }, coolTime: 0.5f);
        BindButton(Need<Button>("Roll"), TreasuryGoods.OnLogicAuctionRoll, coolTime: 1);
    }

    protected override void OnRole(CRoleObject role)
    {
        // The event reports only later changes, so the state that is already there is drawn by the
        // direct call.
        role.Get<TreasuryGoods>().Changed.Add(this, Refresh);
        Refresh(role.Get<TreasuryGoods>());
    }

    protected override void OnClose(bool forceClose)
    {
        _shownIndex = -1;
        TreasuryRows.Recycle(_rows!);
        AwardCells.Recycle(Need("CurPoint"));
    }

    private void SetBid(int bid)
    {
        _bid = bid;
        Need<Text>("OwnBid").Content = $"{bid}";
    }

    private void Refresh(TreasuryGoods goods)
    {
        RefreshItems(goods);
        var info = goods.curAuctionInfo;
        // The share is rounded down twice. At a rate of 0.8, a profit of 310 gives 248, and 6
        // persons get 41 each.
        Need<Text>("Profit").Content = UtilTools.FormatWith(TextManager.GetUIString("BorderAuctionPanel_Profit"),
            info.profit, info.personNum, ShareOf(info.profit, info.personNum));
        // Without a current item the right side is hidden and the method returns below, leaving
        // _shownIndex as it was.
        Need("Right").Active = goods.curAuctionDic.TryGetValue(goods.curAuctionIdx, out var piece);
        if (piece?.packItem?.itemInfo is not { } item)
            return;
        // An item without its own price entry starts at half the maximum price, rounded down: 45
        // gives 22.
        int minPrice = TemplateManager.GetTemplateData<AuctionPriceData>()?.Find(piece.packItem.itemInfo.strID)?.MinPrice
            ?? piece.maxPrice / 2;
        // Runs only when the item changes. On every refresh it would overwrite the bid that the
        // player has set.
        if (_shownIndex != goods.curAuctionIdx)
        {
            AwardCells.Recycle(Need("CurPoint"));
            UIManager.CreateNormalItem(item, 0, () => ShowTip.ShowItemDetailTip(piece.packItem)).OrNull()?.AddTo(Need("CurPoint"));
            Need<Text>("CurName").Content = UtilsProp.GetColorName(item);
            Need<Text>("CurType").Content = UtilsProp.GetItemTypeStr(item);
            Need<Text>("Prices").Content = UtilTools.FormatWith(
                TextManager.GetUIString("BorderAuctionPanel_Prices"), minPrice, piece.maxPrice);
            // The starting price comes first, and the step below lifts it if a higher bid is
            // running. With a minimum of 45 and a highest bid of 64, the suggestion becomes 67;
            // with only 50 gold it is 64.
            SetBid(minPrice);
        }

        // A bid below the highest one is refused, so the suggestion is at least as high.
        if (info.index == goods.curAuctionIdx
            && goods.curAuctionState == EM_FRONTIER_TREASURY_AUCTION_STATE_RUNNING && info.auctionPoint > _bid)
            SetBid(Math.Max(info.auctionPoint, Raise(info.auctionPoint, s_raises[0].Factor, Gold)));
        // This comes last because it sets _shownIndex, which the comparison above needs with its
        // old value.
        RefreshCurState(goods);
    }

    private void RefreshItems(TreasuryGoods goods)
    {
        TreasuryRows.Show(this, _rows!, [.. goods.curAuctionDic.Values.Select(static piece => piece.packItem!)], "{0}");
        // A row's position is compared with curAuctionIdx, so the dictionary has to list its items
        // in index order from 0. Take leaves out rows beyond the number of items.
        foreach (var (index, row) in _rows!.All.Take(goods.curAuctionDic.Count).Index())
        {
            // Only the current item has a state from the server; the others follow from their
            // position. At index 1 of four items, row 0 is finished, row 1 has the live state, and
            // rows 2 and 3 are still to come.
            var state = index < goods.curAuctionIdx ? EM_FRONTIER_TREASURY_AUCTION_STATE_RESULT
                : index == goods.curAuctionIdx ? goods.curAuctionState
                : EM_FRONTIER_TREASURY_AUCTION_STATE_CLOSED;
            bool isCurrent = state is EM_FRONTIER_TREASURY_AUCTION_STATE_RUNNING or EM_FRONTIER_TREASURY_AUCTION_STATE_ROLL;
            row.Find("Chosen")!.Active = isCurrent;
            // The state named CLOSED is one that hasn't started, so it gets the "WillStart" text;
            // "Closed" belongs to RESULT.
            row.Find("State")!.GetComponent<Text>()!.Content = TextManager.GetUIString(
                isCurrent ? "BorderAuctionPanel_Aucting"
                    : state == EM_FRONTIER_TREASURY_AUCTION_STATE_RESULT ? "BorderAuctionPanel_Closed"
                    : "BorderAuctionPanel_WillStart")!;
        }
    }

    private void RefreshCurState(TreasuryGoods goods)
    {
        var state = goods.curAuctionState;
        bool isRoll = state == EM_FRONTIER_TREASURY_AUCTION_STATE_ROLL, isOver = state == EM_FRONTIER_TREASURY_AUCTION_STATE_RESULT;
        Need("BidBar").Active = state == EM_FRONTIER_TREASURY_AUCTION_STATE_RUNNING;
        Need("RollBar").Active = isRoll;
        Need("ResultText").Active = isOver;
        // A roll of 0 means that the player hasn't rolled yet, so the button goes away after the
        // first roll.
        Need("Roll").Active = goods.OwnRoll == 0;
        Need<Text>("OwnRoll").Content = goods.OwnRoll == 0 ? ""
            : UtilTools.FormatWith(TextManager.GetUIString("BorderAuctionPanel_OwnRoll"), goods.OwnRoll);
        // The bid information can still belong to the previous item, so its index must match
        // before its name is used.
        bool isNamed = goods.curAuctionInfo.index == goods.curAuctionIdx && goods.curAuctionInfo.auctionName.Length > 0;
        // For a finished auction the final result takes precedence over the last known bid,
        // provided that it is about this item. If neither applies, there is no leader.
        var (name, point) = isOver && goods.Result is { } end && end.Index == goods.curAuctionIdx ? (end.Name, end.Price)
            : isNamed ? (goods.curAuctionInfo.auctionName, goods.curAuctionInfo.auctionPoint)
            : ("", 0);
        // A roll phase without any points stays blank, while an empty name otherwise shows the
        // text for no leader.
        Need<Text>("Leader").Content = isRoll && point == 0 ? ""
            : name.Length == 0 ? TextManager.GetUIString("BorderAuctionPanel_NoLeader")!
            : UtilTools.FormatWith(TextManager.GetUIString(isRoll ? "BorderAuctionPanel_BestRoll" : "BorderAuctionPanel_BestBid"),
                Text.Escape(name), point);
        if (isOver && goods.Result is { } result)
            BindText(Need<Text>("ResultText"), result.Result switch
            {
                EmFrontierTreasuryAuctionResult.EM_FRONTIER_TREASURY_AUCTION_RESULT_SUCCEED => "BorderAuctionPanel_ResutlSuccess",
                EmFrontierTreasuryAuctionResult.EM_FRONTIER_TREASURY_AUCTION_RESULT_NO_PAY => "BorderAuctionPanel_ResutlNoPay",
                _ => "BorderAuctionPanel_ResutlRoll",
            });

        // The full length of the current phase, needed as the scale of the clock's bar. Other
        // states give 0, which hides the clock.
        int duration = state switch
        {
            EM_FRONTIER_TREASURY_AUCTION_STATE_RUNNING => GameConfigManager.GetIntVal("AuctionTotalTime"),
            EM_FRONTIER_TREASURY_AUCTION_STATE_ROLL => GameConfigManager.GetIntVal("AuctionRollTotalTime"),
            EM_FRONTIER_TREASURY_AUCTION_STATE_RESULT => GameConfigManager.GetIntVal("AuctionResultTotalTime"),
            _ => 0,
        };
        // From here on, refreshes of this item keep the player's bid.
        _shownIndex = goods.curAuctionIdx;
        Need("Clock").Active = duration > 0;
        CountDown.Start(Need<Text>("Clock/Text"), goods.curAuctionLeftTime, remaining =>
        {
            // The bar shows the part of the phase that remains: 21 of 30 seconds gives 0.7.
            Need<Slider>("Clock").Value = duration > 0 ? (float)remaining / duration : 0;
            return UtilTools.FormatWith(TextManager.GetUIString("BorderAuctionPanel_Sec"), remaining);
        });
    }
}

/// <summary>The second item is for sale, and another player has the highest bid.</summary>
public sealed class BorderAuctionPanelStage : PanelStage
{
    protected override void Open()
    {
        SampleRole.Enter();
        // The list holds four items of four values each. It is sent before the messages that refer
        // to an item by index, and the panel is created last, so its first refresh finds the
        // complete state.
        Send(EmMsgFrontierTreasuryS2C.EM_MSG_FRONTIER_TREASURY_SC_AUCTION_LIST_RSP, 4,
            "Equip1120001", 0, "{\"props\":{\"ColorLevel\":4,\"EquipStarLevel\":2}}", 240, "Jewel20104", 0, "", 90, "Item3110001",
            0, "", 40, "Item1010003", 0, "", 30);
        Send(EmMsgFrontierTreasuryS2C.EM_MSG_FRONTIER_TREASURY_SC_AUCTION_STATE_PSH, 1, 1);
        Send(EmMsgFrontierTreasuryS2C.EM_MSG_FRONTIER_TREASURY_SC_AUCTION_INFO_PSH, 1, WideStr.Make("Sera Wren"), 64, 21);
        Send(EmMsgFrontierTreasuryS2C.EM_MSG_FRONTIER_TREASURY_SC_AUTION_PROFIT_PSH, 310, 6);
        UIManager.CreatePanel<BorderAuctionPanel>();
    }

    internal static void Send(EmMsgFrontierTreasuryS2C what, params object[] values) =>
        SampleServer.Send(CallbackDefine.SERVER_CUSTOMMSG_FRONTIER_TREASURY, [what, .. values]);
}
