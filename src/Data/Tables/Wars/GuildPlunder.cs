/*
 * Holds the days, hours and prices for plundering cities. WarCalendar takes the first row and
 * works out from it when guilds bid and raid. The two methods here give the raw texts of that row
 * for one nation.
 */
namespace Orrin.Data.Tables;

public class GuildPlunder : ITemplate<int>
{
    public int ID { get; set; }
    /// <summary>
    /// Day numbers such as "1:3:5", with 0 for Sunday. An empty text means no auction on any day.
    /// </summary>
    public string AuctionOpenWeekDays { get; set; } = "";
    public string PlunderOpenWeekDays { get; set; } = "";
    public int AuctionCountWeek { get; set; }
    public int PlunderHistoryCount { get; set; }
    public int CapitalType { get; set; }
    public int AuctionBase { get; set; }
    public int AuctionOneOff { get; set; }
    public int valueGateFix { get; set; }
    public int AuctionGuildLvLimit { get; set; }
    public int AuctionActionPoint { get; set; }
    public int auctionPriceAdd { get; set; }
    /// <summary>
    /// Must be hour:minute without a day, because WarCalendar.DayTime reads the first two numbers:
    /// "5:20:00" would count as 5:20.
    /// </summary>
    public string AuctionStartTime { get; set; } = "";
    public string AuctionEndTime { get; set; } = "";
    public string PlunderStartTimeJianghu { get; set; } = "";
    public string PlunderEndTimeJianghu { get; set; } = "";
    public string PlunderStartTimeChaoting { get; set; } = "";
    public string PlunderEndTimeChaoting { get; set; } = "";
    public float PlunderUpdateTime { get; set; }
    public string PlunderStartTimeInWeek { get; set; } = "";
    public string PlunderEndTimeInWeek { get; set; } = "";

    public int GetKey() => ID;
}

/// <summary>The rules for plundering cities. The first row counts.</summary>
[Asset("GuildPlunder")]
public class GuildPlunderData : TemplateDict<int, GuildPlunder>
{
    /// <summary>When raids on the cities of a nation begin. The columns are named after the other nation, which attacks.</summary>
    public string GetPlunderStartTime(int nation) => nation == 1 ? data[0].PlunderStartTimeChaoting : data[0].PlunderStartTimeJianghu;

    /// <summary>
    /// Nation 1 has its own column, and every other number gets the second one. The table needs at
    /// least one row, or data[0] throws.
    /// </summary>
    public string GetPlunderEndTime(int nation) => nation == 1 ? data[0].PlunderEndTimeChaoting : data[0].PlunderEndTimeJianghu;
}
