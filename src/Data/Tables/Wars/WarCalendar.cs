using System.Globalization;
using System.Linq;

namespace Orrin.Data.Tables;

/// <summary>What guilds fight for on a day.</summary>
public enum WarKind
{
    None = -1,
    ChiefCities = 0,
    OtherCities = 1,
    Plunder = 3,
}

/// <summary>The hours of a day with wars. First guilds bid for the right to attack, then they fight.</summary>
/// <param name="Opens">The first full second in which bids are possible.</param>
public readonly record struct WarHours(TimeOnly Opens, TimeOnly Closes, TimeOnly Begins, TimeOnly Ends);

/// <summary>
/// The times at which guilds bid for cities and fight for them. A city's auction order decides when guilds can take the city. Raids have
/// their own days. The moments at which a time span begins and ends don't belong to it.
/// </summary>
public sealed class WarCalendar(CityAuction cities, GuildPlunder plunder)
{
    private const int ChiefOrder = 3;
    private const int SecondsPerDay = 24 * 60 * 60;

    public CityAuction Cities => cities;

    public GuildPlunder Plunder => plunder;

    /// <summary>Null if either table is empty.</summary>
    public static WarCalendar? Of(CityAuctionData? cities, GuildPlunderData? plunder) =>
        cities?.GetAll().FirstOrDefault() is { } taken && plunder?.GetAll().FirstOrDefault() is { } raided ? new(taken, raided) : null;

    /// <summary>
    /// Whether a time is within a part of the week, such as "5:20:00" to "6:22:00". The part may include the end of Sunday.
    /// </summary>
    public static bool IsBetweenWeekTimes(string start, string end, DateTime now)
    {
        (int from, int to, int second) = (WeekTime(start), WeekTime(end), SecondOfWeek(now));
        return from <= to ? from < second && second < to : from < second || second < to;
    }

    /// <summary>Whether a time lies between two hours of its day.</summary>
    public static bool IsBetweenTimes(string start, string end, DateTime now) =>
        DayTime(start) < now.TimeOfDay.TotalSeconds && now.TimeOfDay.TotalSeconds < DayTime(end);

    /// <param name="days">Such as "1:3:5", with 0 for Sunday. Empty for no day at all.</param>
    public static bool IsInWeekDays(DayOfWeek day, string days) =>
        days.Split(':', StringSplitOptions.RemoveEmptyEntries).Any(number => int.TryParse(number, out int parsed) && parsed == (int)day);

    /// <summary>The seconds from the start of Monday to a time such as "5:20:00". Sunday is 0 or 7.</summary>
    public static int WeekTime(string text) => Read(text) is [var day, var hour, var minute, ..]
        ? (((day + 6) % 7) * SecondsPerDay) + Seconds(hour, minute)
        : throw new FormatException($"{text} isn't day:hour:minute.");

    public static int DayTime(string text) =>
        Read(text) is [var hour, var minute, ..] ? Seconds(hour, minute) : throw new FormatException($"{text} isn't hour:minute.");

    public static int SecondOfWeek(DateTime now) => (((int)now.DayOfWeek + 6) % 7 * SecondsPerDay) + (int)now.TimeOfDay.TotalSeconds;

    public WarKind KindOf(DateTime day)
    {
        int today = SecondOfWeek(day) / SecondsPerDay;
        return today == WeekTime(cities.occupyStartTime_3) / SecondsPerDay ? WarKind.ChiefCities
            : today == WeekTime(cities.occupyStartTime_1) / SecondsPerDay ? WarKind.OtherCities
            : IsInWeekDays(day.DayOfWeek, plunder.PlunderOpenWeekDays) ? WarKind.Plunder
            : WarKind.None;
    }

    /// <summary>
    /// The hours of a day with this kind of war, from the first auction to the last one, and from the first war to the last.
    /// </summary>
    public WarHours HoursOf(WarKind kind)
    {
        (string Start, string End)[] auctions = kind switch
        {
            WarKind.ChiefCities => [AuctionOf(ChiefOrder)],
            WarKind.OtherCities => [AuctionOf(2), AuctionOf(1)],
            _ => [(plunder.AuctionStartTime, plunder.AuctionEndTime)],
        };
        (string Start, string End)[] wars = kind switch
        {
            WarKind.ChiefCities => [WarOf(ChiefOrder)],
            WarKind.OtherCities => [WarOf(2), WarOf(1)],
            _ => [PlunderOf(1), PlunderOf(2)],
        };
        return new(
            auctions.Min(static slot => HourOf(slot.Start)).Add(TimeSpan.FromSeconds(1)), auctions.Max(static slot => HourOf(slot.End)),
            wars.Min(static slot => HourOf(slot.Start)), wars.Max(static slot => HourOf(slot.End)));
    }

    /// <summary>When the wars for a nation's cities begin on a day of this kind. Only plundering has an hour for each nation.</summary>
    public TimeOnly BeginOf(WarKind kind, int nation) => kind == WarKind.Plunder ? HourOf(PlunderOf(nation).Start) : HoursOf(kind).Begins;

    /// <summary>When guilds bid for the cities that have this auction order. Both texts are empty if there is no such order.</summary>
    public (string Start, string End) AuctionOf(int order) => order switch
    {
        ChiefOrder => (cities.auctionStartTime_3, cities.auctionEndTime_3),
        2 => (cities.auctionStartTime_2, cities.auctionEndTime_2),
        1 => (cities.auctionStartTime_1, cities.auctionEndTime_1),
        _ => ("", ""),
    };

    public (string Start, string End) WarOf(int order) => order switch
    {
        ChiefOrder => (cities.occupyStartTime_3, cities.occupyEndTime_3),
        2 => (cities.occupyStartTime_2, cities.occupyEndTime_2),
        1 => (cities.occupyStartTime_1, cities.occupyEndTime_1),
        _ => ("", ""),
    };

    public bool IsAuction(int order, DateTime now) =>
        AuctionOf(order) is { Start.Length: > 0 } hours && IsBetweenWeekTimes(hours.Start, hours.End, now);

    public bool IsWar(int order, DateTime now) =>
        WarOf(order) is { Start.Length: > 0 } hours && IsBetweenWeekTimes(hours.Start, hours.End, now);

    public bool IsAnyAuction(DateTime now) => IsAuction(ChiefOrder, now) || IsAuction(2, now) || IsAuction(1, now);

    public bool IsAnyWar(DateTime now) => IsWar(ChiefOrder, now) || IsWar(2, now) || IsWar(1, now);

    public bool IsPlunderAuction(DateTime now) =>
        IsInWeekDays(now.DayOfWeek, plunder.AuctionOpenWeekDays) && IsBetweenTimes(plunder.AuctionStartTime, plunder.AuctionEndTime, now);

    /// <summary>When the cities of a nation are plundered. The columns are named after the other nation, which attacks.</summary>
    public (string Start, string End) PlunderOf(int nation) =>
        nation == 1
            ? (plunder.PlunderStartTimeChaoting, plunder.PlunderEndTimeChaoting)
            : (plunder.PlunderStartTimeJianghu, plunder.PlunderEndTimeJianghu);

    public bool IsPlunder(int nation, DateTime now) =>
        IsInWeekDays(now.DayOfWeek, plunder.PlunderOpenWeekDays) && IsBetweenTimes(PlunderOf(nation).Start, PlunderOf(nation).End, now);

    /// <summary>Whether it is the part of the week that belongs to taking cities instead of plundering them.</summary>
    public bool IsOccupyWeek(DateTime now) =>
        IsBetweenWeekTimes(cities.OccupyAuctionStartTimeInWeek, cities.OccupyAuctionEndTimeInWeek, now);

    /// <param name="time">Such as "20:00" or, with its day, "1:20:00".</param>
    private static TimeOnly HourOf(string time) =>
        Read(time) is [.., var hour, var minute] ? new(hour, minute) : throw new FormatException($"{time} isn't hour:minute.");

    private static int Seconds(int hour, int minute) => (hour * 60 * 60) + (minute * 60);

    private static int[] Read(string text) => [.. text.Split(':').Select(static part => int.Parse(part, CultureInfo.InvariantCulture))];
}
