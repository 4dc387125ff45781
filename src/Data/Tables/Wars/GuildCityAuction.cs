/*
 * Holds the prices and steps of bids for a city, by ID.
 */
namespace Orrin.Data.Tables;

public class GuildCityAuction : ITemplate<int>
{
    public int ID { get; set; }
    public string officeName { get; set; } = "";
    /// <summary>
    /// WarCalendar.AuctionOf has times for the orders 1 to 3; for other numbers its texts are empty
    /// and IsAuction is false.
    /// </summary>
    public int auctionOrder { get; set; }
    public int startPrice { get; set; }
    public int minAddPrice { get; set; }
    public int moreAddPrice { get; set; }
    public int mostAddPrice { get; set; }
    public int auctionActionPoint { get; set; }
    public int auctionOneoff { get; set; }
    public int valueGateFix { get; set; }

    public int GetKey() => ID;
}

/// <summary>What it costs to bid for the occupation of a city.</summary>
[Asset("GuildCityAuction")]
public class GuildCityAuctionData : TemplateDict<int, GuildCityAuction>;
