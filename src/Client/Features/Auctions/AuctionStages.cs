/*
 * Opens the auction panel on sample data: a role with six stalls and some income, money, two
 * things in the bag, and prepared answers to the requests for lists, counts and history. Tab
 * chooses the page that opens, so a derived stage needs to override just that.
 */
using Orrin.Client.Features.Character;
using Orrin.Client.Features.Money;
using Orrin.Client.Objects.Stages;
using Orrin.Client.Role.Stages;
using Orrin.Framework.Values;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features;

public class AuctionPanelStage : PanelStage
{
    private const string Rare = "{\"props\":{\"ColorLevel\":4}}";

    protected virtual AuctionPanel.AuctionTab Tab => AuctionPanel.AuctionTab.Buy;

    protected override void Open()
    {
        var role = SampleRole.Enter();
        SampleServer.Set(role, ObjPropDefine.PropAuctionStallNum, 6);
        SampleServer.Set(role, ObjPropDefine.PropAuctionProfit, 54);
        SampleServer.AddRow(DataViewRecordNameDefine.MoneyDataRecordId, "Gold", (int)MoneyRecordData.CapitalType.CAPITAL_Gold, 120L);
        SampleServer.AddRow(DataViewRecordNameDefine.MoneyDataRecordId, "TradeSilver",
            (int)MoneyRecordData.CapitalType.CAPITAL_TRADE_SILVER, 400L);
        SampleServer.AddItem<PackageDataView>(0, ("Config", "Item2020001"), ("Amount", 12), ("ColorLevel", 1), ("UniqueID", "a"));
        SampleServer.AddItem<PackageDataView>(1, ("Config", "Jewel20102"), ("Amount", 3), ("ColorLevel", 2), ("UniqueID", "b"));
        // The times below are relative to this one, so the offers are in the same phases whenever
        // the stage is opened.
        long now = UtilTools.tick;
        Answer(CS_AUCTION.SM_CS_AUCTION_STATISTICS_LIST, SC_AUCTION.SM_SC_AUCTION_PRE_STATISTICS_DATA,
            4, 11001L, 3, 120031L, 2, 21002L, 7, 31001L, 1);
        Answer(CS_AUCTION.SM_CS_AUCTION_LIST, SC_AUCTION.SM_SC_AUCTION_LIST_DATA, 2, 7L, "Equip1120001", 60, 1, 0, Rare, now + 1500, 8L,
            "Jewel20202", 5, 9, 2, "", now - 60);
        Answer(CS_AUCTION.SM_CS_AUCTION_FAVORITE_LIST, SC_AUCTION.SM_SC_AUCTION_PRE_FAVORITE_DATA, 2, 7L, "Equip1120001",
            60, 1, Rare, now + 1500, now + 90_000, 9L, "Equip2120001", 60, 1, Rare, now - 60, now + 80_000);
        // The time of stall 1 is over, while stalls 2 and 4 are within theirs. Stall 3 is the
        // first free one.
        Answer(CS_AUCTION.SM_CS_AUCTION_QUERY_SELF, SC_AUCTION.SM_SC_AUCTION_SELF_SALE_LIST, 3, 1, "Equip2120001", 60, 1, 0, Rare,
            now - 90_000, now - 100,
            2, "Jewel20102", 5, 6, 2, "", now - 4000, now + 50_000, 4, "Item2020001", 2, 9, 9, "", now - 4000, now + 50_000);
        // The buyer of the second sale is "SYSNAME", which brings up the other text in
        // AuctionSellPage.ShowHistory.
        Answer(CS_AUCTION.SM_CS_AUCTION_RECORD, SC_AUCTION.SM_SC_AUCTION_RECORD_DATA, 2, "Jewel20102", 5, 2, now - 900,
            WideStr.Make("Odo Marsh"), 2, 9, "Item2020001", 2, 9, now - 300, WideStr.Make("SYSNAME"), 1, 9);
        AuctionPanel.Show(Tab);
    }

    /// <summary>
    /// The answer's id goes first. The values must follow in the order in which
    /// Auctions.OnAuctionMsgReceive reads them, beginning with the number of entries.
    /// </summary>
    private static void Answer(CS_AUCTION request, SC_AUCTION answer, params object[] values) =>
        SampleServer.Answer(CustomHeader.CLIENT_CUSTOMMSG_AUCTION, request,
            _ => SampleServer.Send(CallbackDefine.SERVER_CUSTOMMSG_AUCTION, [answer, .. values]));
}

public sealed class AuctionStallsStage : AuctionPanelStage
{
    protected override AuctionPanel.AuctionTab Tab => AuctionPanel.AuctionTab.Sell;
}
