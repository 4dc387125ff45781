/*
 * Supplies the city auction window with the data of an occupation auction: the city's summary,
 * prices, treasures, facts and requests. CityAuctionWindow drives it all, asks for the summary at
 * intervals under the name in Timer and reads these properties again at each redraw. The prices
 * come from a row for the city itself.
 */
using Orrin.Client.Features.Character;

namespace Orrin.Client.Features.GuildWar;

/// <summary>Bids for a city of the player's nation.</summary>
public sealed class AuctionCityOccupyPanel : CityAuctionWindow
{
    /// <summary>
    /// Null without a role or before a summary for this city has arrived. Treasure is then null,
    /// Facts is empty and OwnerLevel is 0.
    /// </summary>
    private CCityOccupyInfoData? Summary => ObjectManager.mRole?.Get<GuildWars>().cityOccupyInfoData.GetValueOrDefault(idCityReading);

    protected override string Timer => "OccupyDataUpdate";

    protected override CityAuctionInfo? City => Summary;

    /// <summary>
    /// Without a price row all five values are 0.
    /// </summary>
    protected override (int First, int Step, int Gate, int Fixed, int Points) Prices =>
        GuildWars.PricesOf(idCityReading) is { } row
            ? (row.startPrice, row.minAddPrice, row.valueGateFix, row.auctionOneoff, row.auctionActionPoint)
            : default;

    protected override int OwnerLevel => Summary?.guildLevel ?? 0;

    protected override (int Type, int Count)? Treasure =>
        Summary is { } city && AwardManager.GetMiBaoPlunderAllInfo(city.idItem, out int type, out int count, out _, out _)
            ? (type, count)
            : null;

    protected override IEnumerable<(string Label, string Value)> Facts => Summary is not { } city ? [] :
    [
        ("CityAuction_Level", $"{TextManager.GetString($"PlunderCityTypeLevel_{GuildWars.RowOf(idCityReading)?.IsChief}")}, {UtilTools.FormatWith(TextManager.GetString("CityAuction_LevelOf"), city.cityLevel)}"),
        ("CityAuction_Rich", $"{city.guildRich:N0}"), ("CityAuction_Strength", $"{city.guildStrength:N0}"),
        ("CityAuction_Treasure", AwardManager.GetMiBaoPlunderAllInfo(city.idItem, out _, out int count, out int max, out int rate)
            ? $"{UtilTools.FormatWith(TextManager.GetString("CityMibaoMake"), count, max)}, {UtilTools.FormatWith(TextManager.GetString("CityMibaoRate"), rate)}" : TextManager.GetUIString("CityAuctionPanel_None")!),
    ];

    protected override void Request_Auction_Info() => GuildWars.RequireOccupyCitySummary(idCityReading);

    /// <summary>
    /// For an outright purchase the base class passes an isFix of 1 and a price of 0, so the amount
    /// isn't sent from here.
    /// </summary>
    protected override void Send(int isFix, int price) => GuildWars.RequireOccupyAuction(idCityReading, isFix, price);
}
