/*
 * Turns the state of cities, auctions and wars into flat lists of values for the client. The
 * handlers set up in Register call the Tell methods, which combine the city table, the world's
 * page of cities and the guild book, then pass everything to Send. Changes such as the end of a
 * war push the same lists to all players through TellAllWars. Nothing here changes a city, though
 * CityAt adds an empty entry for one that has none yet. Values carry no names, so their order and
 * number in each message matter.
 */
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.Framework.Values;
using Orrin.LocalServer.Features.Guilds;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features.GuildWars;

// Messages to clients about cities and wars.
public sealed partial class CityWars
{
    /// <summary>
    /// The order of the checks matters. A city that isn't at stake is closed at any hour, and this
    /// also covers a missing calendar, which HoursToday couldn't handle. Once bidding isn't open,
    /// the time tells whether it is still to come or over.
    /// </summary>
    private static E_TownStepStatus StepOf(GameWorld world, PlunderRegionBound row, City city) =>
        !IsAtStake(KindToday(world), row, city) ? E_TownStepStatus.E_TownStep_Close
        : IsAuctionOpen(world, row) ? E_TownStepStatus.E_TownStep_Work
        : TimeOnly.FromDateTime(world.Now.DateTime) <= HoursToday(world).Opens ? E_TownStepStatus.E_TownStep_Ready
        : E_TownStepStatus.E_TownStep_End;

    /// <summary>
    /// Counts the owner's whole stock of the kind that this city produces, not a stock of the city
    /// itself. Empty if no guild owns the city.
    /// </summary>
    private static string TreasuresIn(GameWorld world, PlunderRegionBound row, City city)
    {
        if (GuildBook.Find(world, city.Owner) is not { } owner)
            return "";
        GuildRareTreasureType treasure = TreasureOf(row);
        return $"item_type:{(int)treasure},item_count:{owner.Treasures.GetValueOrDefault(treasure)},item_sum:{owner.TreasurePlaces},item_output:1";
    }

    private static void Send(Player player, S2C_Battle_Sub_Msg message, params object[] values) =>
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_GUILD_BATTLE, [message, .. values]);

    private static (int Icon, string ShortName) SignOf(GameWorld world, string guild) =>
        GuildBook.Find(world, guild) is { } found ? (found.Icon, found.ShortName) : (0, "");

    /// <summary>Null for an unknown id.</summary>
    private static (PlunderRegionBound Row, City City, Guild? Owner)? FindCity(GameWorld world, int id) =>
        RowOf(world, id) is { } row && CityAt(world, id) is var city ? (row, city, GuildBook.Find(world, city.Owner)) : null;

    /// <summary>The beginning of each summary of a city.</summary>
    private static object[] SummaryHead(GameWorld world, PlunderRegionBound row, City city)
    {
        (int icon, string sign) = SignOf(world, city.Owner);
        // These six values come first in all three summaries, so a change here shifts the values
        // in each of them.
        return [1, row.ID, LevelOf(row), new WideStr(city.Owner), icon, new WideStr(sign)];
    }

    private static void TellTown(Player player, int id)
    {
        GameWorld world = player.World;
        // Only an id without a table row gives null, and the request then gets no answer. A city
        // without an owner passes, with a null owner.
        if (FindCity(world, id) is not var (row, city, owner))
            return;
        // Without an owner, zeros and an empty text fill the places, so the number of values stays
        // the same. The casts matter because the values are boxed: an int would otherwise go out
        // in place of a long.
        Send(player, S2C_Battle_Sub_Msg.MSG2_SC_GUILD_BATTLE_TOWN_SUMMARY,
        [
            .. SummaryHead(world, row, city), 1, owner is null ? 0 : 1, TreasuresIn(world, row, city), owner?.Level ?? 0,
            (long)(owner?.Of(GuildNumType.GUILD_NUM_CAPITAL) ?? 0),
            (long)(owner?.Of(GuildNumType.GUILD_NUM_XINGDONGLI) ?? 0),
            (long)(owner?.Of(GuildNumType.GUILD_NUM_FANRONGDU) ?? 0),
            (long)(owner?.Power(world) ?? 0),
        ]);
    }

    private static int LevelOf(PlunderRegionBound row) => row.IsChief == 1 ? 3 : 1;

    private static void TellTowns(Player player)
    {
        GameWorld world = player.World;
        // One leading value, then four for each city without any separator: two cities make 1 + 8
        // = 9 values.
        Send(player, S2C_Battle_Sub_Msg.MSG2_SC_GUILD_BATTLE_TOWN_LIST,
            [1, .. world.Tables.Get<PlunderRegionBoundData>().GetAll().SelectMany(row =>
            {
                string owner = CityAt(world, row.ID).Owner;
                return (object[])[row.ID, new WideStr(owner), SignOf(world, owner).Icon, new WideStr(SignOf(world, owner).ShortName)];
            })]);
    }

    /// <summary>Sends on which days this week's wars for ownership and its raids begin. On Sunday, sends those of the next week.</summary>
    private static void TellDates(Player player)
    {
        // Going one day ahead first moves Sunday into the next week. Wednesday becomes Thursday
        // (4), and (4 + 6) % 7 = 3 days back is this week's Monday. Sunday becomes Monday (1),
        // which goes back 0 days.
        DateTime monday = player.World.Now.Date.AddDays(1);
        monday = monday.AddDays(-(((int)monday.DayOfWeek + 6) % 7));
        // Months and days have no leading zeros, unlike the dates in the war records.
        static string Format(DateTime day) => $"{day.Year}-{day.Month}-{day.Day}";
        Send(player, S2C_Battle_Sub_Msg.MSG2_SC_GUILD_BATTLE_TOWN_ACTIVITY, 0, Format(monday), Format(monday.AddDays(3)));
    }

    private static void TellOccupation(Player player, int id)
    {
        GameWorld world = player.World;
        if (FindCity(world, id) is not var (row, city, owner))
            return;
        // A sold city counts as closed with no seconds left, even while the auction hours still
        // run.
        Send(player, S2C_Battle_Sub_Msg.MSG2_SC_GUILD_BATTLE_OCCUPY_AUCTION_SUMMARY,
        [
            .. SummaryHead(world, row, city), TreasuresIn(world, row, city),
            city.IsSold || !IsAuctionOpen(world, row), new WideStr(city.Bidder), city.Price, city.IsSold ? 0L
            : AuctionSecondsLeft(world, row),
            owner?.Level ?? 0, (long)(owner?.Of(GuildNumType.GUILD_NUM_CAPITAL) ?? 0), (long)(owner?.Power(world) ?? 0),
        ]);
    }

    /// <summary>How many more raids on a city are possible this week.</summary>
    private static int RaidsLeft(GameWorld world, City city)
    {
        // Sunday (0) goes back (0 + 6) % 7 = 6 days, so here it still belongs to the week that is
        // ending, unlike in TellDates.
        string monday = $"{world.Now.AddDays(-(((int)world.Now.DayOfWeek + 6) % 7)):yyyy-MM-dd}";
        // EndWar writes times as date, then hour, so ordinal order is the order of time. A raid on
        // Monday itself counts, because its longer text sorts after the bare date.
        int raids = city.Wars.Count(war => war.IsPlunder && string.CompareOrdinal(war.Time, monday) > 0);
        return Math.Max(0, Calendar(world)!.Plunder.AuctionCountWeek - raids);
    }

    private static void TellPlunder(Player player, int id)
    {
        GameWorld world = player.World;
        if (FindCity(world, id) is not var (row, city, owner))
            return;
        // The stake is computed from the owner's present capital, so it changes during the day. A
        // capital of 25,000 gives 2,500, with at most one treasure.
        Booty stake = owner is null ? default : StakeOf(owner, row);
        Send(player, S2C_Battle_Sub_Msg.MSG2_SC_GUILD_BATTLE_PLUNDER_AUCTION_SUMMARY,
        [
            .. SummaryHead(world, row, city), RaidsLeft(world, city), city.IsSold || !IsAuctionOpen(world, row), 1, 1,
            (long)stake.Money, (long)stake.Treasures, stake.Treasures > 0 ? $"{(int)TreasureOf(row)}:{stake.Treasures}" : "",
            new WideStr(city.Bidder), city.Price, city.IsSold ? 0L : AuctionSecondsLeft(world, row),
        ]);
    }

    private static void TellAuctions(Player player, bool isPlunder)
    {
        GameWorld world = player.World;
        Send(player, isPlunder
            ? S2C_Battle_Sub_Msg.MSG2_SC_GUILD_BATTLE_PLUNDER_AUCTION_LIST
            : S2C_Battle_Sub_Msg.MSG2_SC_GUILD_BATTLE_OCCUPY_AUCTION_LIST,
            [1, .. world.Tables.Get<PlunderRegionBoundData>().GetAll().SelectMany(row =>
            {
                City city = CityAt(world, row.ID);
                // EndWar has already made the winner the owner, so the defender's name comes from
                // the newest war, which it inserts at index 0 together with the result. A raid
                // doesn't change the owner.
                string defender = city.Result == AttackersHaveWon && !isPlunder ? city.Wars[0].Defender : city.Owner;
                // A raid has six values for each city and no price, a war for ownership seven.
                return isPlunder
                    ? (object[])[row.ID, 0, new WideStr(city.Bidder), new WideStr(city.Owner),
                        StepOf(world, row, city), AuctionSecondsLeft(world, row)]
                    : [row.ID, city.IsSold, new WideStr(city.Bidder), city.Price, new WideStr(defender),
                        StepOf(world, row, city), AuctionSecondsLeft(world, row)];
            })]);
    }

    /// <summary>Updates the war map of all players.</summary>
    private static void TellAllWars(GameWorld world)
    {
        foreach (Player player in world.Players)
        {
            // On a day without wars IsRaid is false, so the lists for ownership go out.
            TellAuctions(player, IsRaid(world));
            TellWars(player);
        }
    }

    /// <summary>Tells all players that the auctions have opened or closed.</summary>
    private static void TellHours(GameWorld world)
    {
        foreach (Player player in world.Players)
            Send(player, S2C_Battle_Sub_Msg.MSG2_SC_GUILD_BATTLE_TOWN_ACTIVITY_TODAY_CHANGE);
    }

    private static void TellWars(Player player)
    {
        GameWorld world = player.World;
        // Today's kind of war picks the message, whichever of the two lists the client has
        // requested. Decided wars stay in it until StartDay clears the attackers.
        Send(player, IsRaid(world)
            ? S2C_Battle_Sub_Msg.MSG2_SC_GUILD_BATTLE_PLUNDER_WAR_LIST
            : S2C_Battle_Sub_Msg.MSG2_SC_GUILD_BATTLE_OCCUPY_WAR_LIST,
            [1, .. world.Notes<Page>().Cities.Where(static pair => pair.Value.Attacker.Length > 0).SelectMany(static pair =>
            {
                City city = pair.Value;
                string defender = city.Result == AttackersHaveWon ? city.Wars[0].Defender : city.Owner;
                return (object[])[pair.Key, 1, new WideStr(city.Attacker), new WideStr(defender), city.Result];
            })]);
    }

    private static void TellHistory(Player player, int id, bool isPlunder)
    {
        if (RowOf(player.World, id) is not { } row)
            return;
        // The newest wars come first, so Take keeps the latest five of the requested kind. Both
        // kinds share one list of at most ten, so there can be fewer.
        Send(player, isPlunder
            ? S2C_Battle_Sub_Msg.MSG2_SC_GUILD_BATTLE_PLUNDER_WAR_HISTORY_LIST
            : S2C_Battle_Sub_Msg.MSG2_SC_GUILD_BATTLE_OCCUPY_WAR_HISTORY_LIST,
            [1, id, .. CityAt(player.World, id).Wars.Where(war => war.IsPlunder == isPlunder).Take(WarsPerHistory).SelectMany(war =>
            {
                object[] summary = [war.Time, new WideStr(war.Attacker), new WideStr(war.Defender), war.Result];
                // A war stores only the number of treasures; their kind follows from the city.
                string treasures = war.Treasures > 0 ? $"item_type:{(int)TreasureOf(row)},item_count:{war.Treasures}" : "";
                return isPlunder ? [.. summary, war.Money, treasures] : summary;
            })]);
    }
}
