/*
 * Shows the treasury's items in two windows, one for the goods on offer and one for the player's
 * uncollected winnings. Both read their list from TreasuryGoods when they get the role and again
 * whenever it raises Changed, so they keep no items of their own. TreasuryRows fills the rows for
 * both and hands the item cells back on closing. The two stages open the windows with sample
 * messages instead of a live auction.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Role;
using Orrin.Client.Role.Stages;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features.Treasury;

/// <summary>The items that the treasury's auction will offer.</summary>
public sealed class AuctionDropPanel : PanelLogic
{
    private NodeCopies? _rows;

    protected override void OnInit()
    {
        _rows = new(Need("BaseItem"));
        BindButton("CloseBtn", HideSelf);
    }

    protected override void OnRole(CRoleObject role)
    {
        role.Get<TreasuryGoods>().Changed.Add(this, RefreshItems);
        RefreshItems(role.Get<TreasuryGoods>());
    }

    protected override void OnClose(bool forceClose) => TreasuryRows.Recycle(_rows!);

    private void RefreshItems(TreasuryGoods treasury)
    {
        Need("BaseTip").Active = treasury.curAuctionDic.Count == 0;
        // The dictionary is sorted by index, so the rows stand in the order of the auction. The
        // bare "{0}" leaves only the item's coloured name as the text.
        TreasuryRows.Show(this, _rows!, [.. treasury.curAuctionDic.Values.Select(static piece => piece.packItem!)], "{0}");
    }
}

/// <summary>The items that the player has won and not yet collected.</summary>
public sealed class AuctionAwardPanel : PanelLogic
{
    private NodeCopies? _rows;

    protected override void OnInit()
    {
        _rows = new(Need("BaseItem"));
        BindButton("CancelBtn", HideSelf);
        BindButton("BtnReceive", () =>
        {
            // Without an index this sends -1, which asks for all items. The window closes without
            // waiting for the answer; TreasuryGoods shows the notice of success or of a full bag.
            TreasuryGoods.OnLogicGetSelfAuction();
            HideSelf();
        });
    }

    protected override void OnRole(CRoleObject role)
    {
        role.Get<TreasuryGoods>().Changed.Add(this, RefreshItems);
        RefreshItems(role.Get<TreasuryGoods>());
    }

    protected override void OnClose(bool forceClose) => TreasuryRows.Recycle(_rows!);

    private void RefreshItems(TreasuryGoods treasury)
    {
        var awards = treasury.curAuctionAwardItems;
        Need("BaseTip").Active = awards.Count == 0;
        TreasuryRows.Show(this, _rows!, awards, TextManager.GetUIString("AuctionAwardPanel_Tip"));
        // The index is the award's current place in the list, which the server expects. Once award
        // 0 of three is collected, the former 1 and 2 become 0 and 1, so the buttons must be bound
        // again at each refresh.
        foreach (var (index, row) in _rows!.All.Take(awards.Count).Index())
            BindButton(row.Find("Btn")!.GetComponent<Button>(), () => TreasuryGoods.OnLogicGetSelfAuction(index));
    }
}

/// <summary>Rows of items with their tips.</summary>
internal static class TreasuryRows
{
    public static void Show(UIBase window, NodeCopies rows, List<PackDataViewBaseItem> items, string words) =>
        rows.Show(items, (row, item) =>
        {
            Node point = row.Find("ItemPointPlace/ItemPoint")!;
            // A refresh reuses rows that may still hold a cell, so the old one goes back before a
            // new one is added.
            AwardCells.Recycle(point);
            UIManager.CreateNormalItem(item.itemInfo, 0, () => ShowTip.ShowItemDetailTip(item)).OrNull()?.AddTo(point);
            row.Find("textName")!.GetComponent<Text>()!.Content = UtilTools.FormatWith(words,
                item.itemInfo is { } info ? UtilsProp.GetColorName(info) : "");
            window.BindButton(row.Find("ShopTipBtn")!.GetComponent<Button>(), () => ShowTip.ShowItemDetailTip(item));
        });

    public static void Recycle(NodeCopies rows)
    {
        foreach (Node row in rows.All)
            AwardCells.Recycle(row.Find("ItemPointPlace/ItemPoint")!);
    }
}

public sealed class AuctionDropPanelStage : PanelStage
{
    protected override void Open()
    {
        SampleRole.Enter();
        // The values follow the order in which ReadPiece takes them: after the count of 2, each
        // item has its id, a skipped value, its properties as JSON and its price, here 240 and 90.
        BorderAuctionPanelStage.Send(EmMsgFrontierTreasuryS2C.EM_MSG_FRONTIER_TREASURY_SC_AUCTION_LIST_RSP, 2, "Equip1120001", 0,
            "{\"props\":{\"ColorLevel\":4,\"EquipStarLevel\":2}}", 240, "Jewel20104", 0, "", 90);
        UIManager.CreatePanel<AuctionDropPanel>();
    }
}

public sealed class AuctionAwardPanelStage : PanelStage
{
    protected override void Open()
    {
        SampleRole.Enter();
        // Unlike the auction's list, won items carry no price, so each takes three values.
        BorderAuctionPanelStage.Send(EmMsgFrontierTreasuryS2C.EM_MSG_FRONTIER_TREASURY_SC_AUCTION_MY_LIST_RSP, 2, "Equip1120001", 0,
            "{\"props\":{\"ColorLevel\":4,\"EquipStarLevel\":2}}", "Jewel20104", 0, "");
        UIManager.CreatePanel<AuctionAwardPanel>();
    }
}
