/*
 * Supplies the city auction window with the data of a plunder auction. The base class requests the
 * summary, redraws when it changes and calls Send once capital and action points suffice. Unlike
 * in an occupation auction, most prices come from rules that the cities share.
 */
using Orrin.Client.Features.Character;

namespace Orrin.Client.Features.GuildWar;

/// <summary>Bids for the right to plunder a city of the other nation.</summary>
public sealed class AuctionPlunderPanel : CityAuctionWindow
{
    /// <summary>
    /// Null until a summary for the city has been stored, which leaves Treasure null and Facts
    /// empty.
    /// </summary>
    private CCityPlunderData? Summary => ObjectManager.mRole?.Get<GuildWars>().cityPlunderData.GetValueOrDefault(idCityReading);

    protected override string Timer => "PlunderDataUpdate";

    protected override CityAuctionInfo? City => Summary;

    protected override (int First, int Step, int Gate, int Fixed, int Points) Prices
    {
        // Only the price for an outright purchase depends on the city; without a row for it that
        // price is 0.
        get
        {
            var rules = GuildWars.Calendar.Plunder;
            return (rules.AuctionBase, rules.auctionPriceAdd, rules.valueGateFix,
                GuildWars.RowOf(idCityReading)?.FixPrice ?? 0, rules.AuctionActionPoint);
        }
    }

    protected override (int Type, int Count)? Treasure =>
        Summary is { } city && AwardManager.GetMiBaoPlunderInfo(city.idItem, out int type, out int count) ? (type, count) : null;

    protected override IEnumerable<(string Label, string Value)> Facts => Summary is not { } city ? [] :
    [
        ("CityAuction_Level", UtilTools.FormatWith(TextManager.GetString("CityAuction_LevelOf"), city.cityLevel)),
        ("CityAuction_Money", $"{city.numMoneyCanPlunder:N0}"),
        ("CityAuction_Res", $"{city.numResCanPlunder:N0}"), ("CityAuction_Rest", $"{city.numRestCanPlunder}"),
    ];

    protected override void Request_Auction_Info() => GuildWars.RequireAuctionSummary(idCityReading);

    protected override void Send(int isFix, int price) => GuildWars.OnLogicPlunderAuction(idCityReading, isFix, price);
}
