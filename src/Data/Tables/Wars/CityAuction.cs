/*
 * Holds the times from which WarCalendar works out when guilds bid for cities and fight for them.
 * The endings _3, _2 and _1 are the auction orders, and 3 is that of the chief cities.
 */
namespace Orrin.Data.Tables;

public class CityAuction : ITemplate<int>
{
    public int ID { get; set; }
    public int guildLevel { get; set; }
    public int auctionWaitTime { get; set; }
    /// <summary>
    /// If a start is empty, WarCalendar.IsAuction is false for that order.
    /// </summary>
    public string auctionStartTime_3 { get; set; } = "";
    public string auctionEndTime_3 { get; set; } = "";
    public string auctionStartTime_2 { get; set; } = "";
    public string auctionEndTime_2 { get; set; } = "";
    public string auctionStartTime_1 { get; set; } = "";
    public string auctionEndTime_1 { get; set; } = "";
    /// <summary>
    /// KindOf takes the day of the chief cities from this start, so it can't be empty.
    /// </summary>
    public string occupyStartTime_3 { get; set; } = "";
    public string occupyEndTime_3 { get; set; } = "";
    public string occupyStartTime_2 { get; set; } = "";
    public string occupyEndTime_2 { get; set; } = "";
    public string occupyStartTime_1 { get; set; } = "";
    public string occupyEndTime_1 { get; set; } = "";
    public string OccupyAuctionStartTimeInWeek { get; set; } = "";
    public string OccupyAuctionEndTimeInWeek { get; set; } = "";

    public int GetKey() => ID;
}

/// <summary>When cities are auctioned and occupied. The first row counts. Times are "day:hour:minute".</summary>
[Asset("CityAuction")]
public class CityAuctionData : TemplateDict<int, CityAuction>;
