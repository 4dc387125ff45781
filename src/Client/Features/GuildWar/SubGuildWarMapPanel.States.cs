/*
 * Works out a CityStatus from a city's record, the lists in GuildWars and the local time.
 * CityInfoInOccupyMap and CityInfoInPlunderMap go through the stages in order, from before the
 * auction to the war, and the first that fits returns, so later checks rely on the earlier ones
 * having failed. Both end in WarStatus once two guilds face each other. The result is a snapshot,
 * so the panel has to ask again when the time or the data change.
 */
using Orrin.Client.Features.Battles;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features.GuildWar;

// What a city's button and its text show, depending on its auction, its war and the time.
public sealed partial class SubGuildWarMapPanel
{
    /// <param name="Act">What the button does; null shows the details of the city.</param>
    /// <param name="IsOpen">Whether the button is highlighted.</param>
    internal sealed record CityStatus(string Button, string State, Action? Act = null, bool IsOpen = false, bool IsOurs = false);

    private static DateTime Now => UtilTools.GetLocalDataTime();

    private static string MyGuild => ObjectManager.mRole!.GuildName;

    /// <summary>
    /// Without the length check, an empty name of the player's guild would match each city that has
    /// no guild.
    /// </summary>
    private static bool IsMine(string guild) => guild.Length > 0 && guild == MyGuild;

    internal static CityStatus CityInfoInOccupyMap(PlunderRegionBound row, CCityOccupyInfoData record)
    {
        if (!Wars.cityId2AuctionInfo.TryGetValue(row.ID, out var auction))
            return new(Label("State_0"), "");
        int slot = GuildWars.PricesOf(row.ID)?.auctionOrder ?? 1;
        // Chief cities open on the first day, the others a day later. With an opening at midnight
        // of day one and a slot at 20:00, that is 20:00 on day one or on day two.
        DateTime opens = Wars.cityAutionOpenTime.AddDays(row.IsChief == 1 ? 0 : 1)
            + Hour(GuildWars.HourOf(GuildWars.Calendar.AuctionOf(slot).Start));
        if (opens > Now)
            return new(Label("State_0"), GetCityAuctionTime(row.ID));

        bool isOurs = IsMine(record.nameGuildAuctiton) || IsMine(auction.guildAuction) || IsMine(auction.guildOwn),
            isOwnNation = row.Nation == ObjectManager.mRole!.Nation;
        // The action is there even where the button isn't highlighted, since OnAuctionOccupy then
        // tells why a bid isn't possible. If the player's guild leads, isAuctionEnd picks State_3
        // or State_4; otherwise the label is State_2.
        if (auction.stateAuction == E_TownStepStatus.E_TownStep_Work)
            return new(
                IsMine(record.nameGuildAuctiton) ? Label(record.isAuctionEnd == 1 ? "State_3" : "State_4") : Label("State_2"),
                Leader(record),
                () => OnAuctionOccupy(auction, row),
                isOwnNation && bAutionOccupy(auction, slot) && record.isAuctionEnd != 1, isOurs);
        if (auction.guildAuction.Length == 0)
            return new(Label("CityState_3"), Label("CityState_3"), IsOurs: isOurs);
        if (auction.guildOwn.Length == 0)
            return new(Label("State_11"), Fill("OccupyNullCity", Text.Escape(auction.guildAuction)), IsOurs: isOurs);
        if (auction.guildAuction == auction.guildOwn)
            return new(Label("State_8"), "", IsOurs: isOurs);
        // Past the checks above, both names are set and differ, so there are two sides for a war.
        string sides = Fill("GuildWar_Sides", Text.Escape(auction.guildAuction), Text.Escape(auction.guildOwn));
        var battle = ObjectManager.mRole.Get<AreaBattle>();
        var (start, end) = GuildWars.Calendar.WarOf(slot);
        return WarStatus(row.ID, sides, isOurs, GuildWars.HourOf(start), GuildWars.HourOf(end), IsOn(battle.battleState), battle.Join);
    }

    internal static CityStatus CityInfoInPlunderMap(PlunderRegionBound row, CCityPlunderData record)
    {
        var hours = GuildWars.Calendar.Plunder;
        if (Wars.plunderOpenTime > Now)
            return new(Label("State_0"), $"{Wars.plunderOpenTime:yyyy-M-d} {hours.AuctionStartTime}~{hours.AuctionEndTime}");
        if (record.guildOwn.Length == 0)
            return new(Label("State_0"), GetCityAuctionTime(row.ID));
        if (!Wars.m_dictPlunderData.TryGetValue(row.ID, out var state))
            return new(Label("State_0"), "");
        if (state.stateAuction == E_TownStepStatus.E_TownStep_Ready)
            return new(Label("State_0"), Today(hours.AuctionStartTime, hours.AuctionEndTime));
        if (state.stateAuction == E_TownStepStatus.E_TownStep_Work)
            return new(
                Label(!IsMine(record.nameGuildAuctiton) ? "State_2" : record.isAuctionEnd == 1 ? "State_3" : "State_4"), Leader(record),
                () => OnAuctionPlunder(row.ID, state, row),
                row.Nation != ObjectManager.mRole!.Nation && record.numRestCanPlunder > 0, IsMine(record.nameGuildAuctiton));
        // At the end of the auction the pair comes from the state itself. In a stage other than
        // Ready, Work and End it comes from today's war list, and a city missing there gets two
        // empty names, which the next check turns into CityState_3.
        var (attacker, defender) = state.stateAuction == E_TownStepStatus.E_TownStep_End ? (state.guildPlunder, state.guildPlundered)
            : Wars.m_dictPlunderTodayData.TryGetValue(row.ID, out var war) ? (war.guildPlunder, war.guildPlundered) : ("", "");
        if (attacker.Length == 0)
            return new(Label("CityState_3"), Label("CityState_3"));
        bool isOurs = IsMine(attacker) || IsMine(defender);
        string sides = Fill("GuildWar_Sides", Text.Escape(attacker), Text.Escape(defender));
        var battle = ObjectManager.mRole!.Get<PlunderBattle>();
        var (start, end) = GuildWars.Calendar.PlunderOf(row.Nation);
        // The role has one battle state for the raids on both nations, so it must also be the raid
        // time of this city's nation. Otherwise cities of the other nation would show the war as
        // on.
        return WarStatus(row.ID, sides, isOurs, start, end, IsOn(battle.battleState) && GuildWars.IsRaidTimeOf(row.Nation), battle.Join);
    }

    private static bool IsOn(BattleState state) => state is BattleState.BATTLE_STATE_PREPARE or BattleState.BATTLE_STATE_START;

    /// <summary>
    /// The battle is on for several cities at the same time. Only those for which the player's guild fights have the button that joins it.
    /// </summary>
    private static CityStatus WarStatus(int cityId, string sides, bool isOurs, string start, string end, bool isOn, Action join) =>
        IsOver(cityId, end) ? new(Label("State_10"), sides, IsOurs: isOurs)
        : !isOn ? new(Today(start, end), sides, IsOurs: isOurs)
        : isOurs ? new(Label("State_6"), sides, join, true, true) : new(Label("State_9"), sides);

    /// <summary>
    /// Whether a bid is suggested to the player's guild, by a highlighted button. Its level must allow bids. If it already holds a city,
    /// only chief cities are suggested.
    /// </summary>
    private static bool bAutionOccupy(CCityOccupyAuction auction, int order)
    {
        if (Guild.guildInfo.level < GuildWars.Calendar.Cities.guildLevel)
            return false;
        int[] held = [.. Wars.cityGuildInfoList
            .Where(static city => IsMine(city.guildOwn))
            .Select(static city => GuildWars.PricesOf(city.cityId)?.auctionOrder ?? 0)];
        // With no city held, each auction is suggested. A guild that holds just a city of order 1
        // gets false for order 2 and true for order 3. Once it holds one of order 3, only an order
        // 3 city without an owner is still suggested.
        return held.Length == 0 || (order == 3 && (auction.guildOwn.Length == 0 || !held.Contains(3)));
    }

    private static void OnAuctionOccupy(CCityOccupyAuction auction, PlunderRegionBound row)
    {
        // Checked on the click, which may come long after the button was set up; outside Work
        // nothing happens.
        if (auction.stateAuction != E_TownStepStatus.E_TownStep_Work)
            return;
        // The first failed check decides the tip: nation, guild level, then rank. Bids here are
        // for cities of the player's own nation.
        if (ObjectManager.mRole!.Nation != row.Nation)
            GuildWars.Tip("OccupyOnlyEnermyTip");
        else if (Guild.guildInfo.level < GuildWars.Calendar.Cities.guildLevel)
            GuildWars.Tip("CityAutionPanel_AuctionGuildLv", GuildWars.Calendar.Cities.guildLevel);
        else if (!Guild.IsOfficer)
            GuildWars.Tip("CityAutionPanel_OnlyMasterTip");
        else
            UIManager.CreatePanel<AuctionCityOccupyPanel>(window => window.ShowCity(row.ID));
    }

    private static void OnAuctionPlunder(int cityId, CCityPlunderStateData state, PlunderRegionBound row)
    {
        if (state.stateAuction != E_TownStepStatus.E_TownStep_Work)
            return;
        // The reverse of OnAuctionOccupy: the city must belong to the other nation. Rank is
        // checked before level here, so if both fail, the tip is about the rank.
        if (ObjectManager.mRole!.Nation == row.Nation)
            GuildWars.Tip("PlunderOnlyEnermyTip");
        else if (!Guild.IsOfficer)
            GuildWars.Tip("PlunderAuctionOnlyMasterTip");
        else if (Guild.guildInfo.level < GuildWars.Calendar.Plunder.AuctionGuildLvLimit)
            GuildWars.Tip("PlunderNoGuildLvl");
        else
            UIManager.CreatePanel<AuctionPlunderPanel>(window => window.ShowCity(cityId));
    }

    /// <summary>The day and the hours of a city's next auction.</summary>
    internal static string GetCityAuctionTime(int cityId)
    {
        var (start, end) = GuildWars.Calendar.AuctionOf(GuildWars.PricesOf(cityId)?.auctionOrder ?? 0);
        if (start.Length == 0)
            return "";
        // The start begins with the weekday. The remainder turns 7 into 0, which is Sunday in
        // DayOfWeek, and leaves 1 to 6 as they are.
        int weekday = UtilTools.IntParse(start.Split(':')[0]) % 7;
        DateTime opens = Wars.cityAutionOpenTime;
        // The first such weekday on or after the opening. If that is a Friday (5) and the weekday
        // is 3, (3 - 5 + 7) % 7 gives 5 days, which leads to Wednesday; the same weekday gives 0.
        DateTime day = opens.AddDays((weekday - (int)opens.DayOfWeek + 7) % 7);
        return $"{(opens > Now ? $"{day:yyyy-M-d}" : TextManager.GetUIString($"CampBattle_Week_{weekday}"))} {GuildWars.HourOf(start)}~{GuildWars.HourOf(end)}";
    }

    private static string Leader(CityAuctionInfo city) =>
        city.nameGuildAuctiton.Length == 0
            ? TextManager.GetUIString("OccupyCityNoText")
            : Fill("OccupyCityText", Text.Escape(city.nameGuildAuctiton));

    private static string Label(string state) => TextManager.GetUIString($"CityAutionPanel_{state}") ?? "";

    private static TimeSpan Hour(string time) => TimeSpan.FromSeconds(WarCalendar.DayTime(time));

    /// <summary>
    /// With a start of 20:00, 19:59 still gives today's text, and 20:00 already the one for the
    /// next day.
    /// </summary>
    private static string Today(string start, string end) =>
        Fill(Now.TimeOfDay < Hour(start) ? "CityAutionPanel_Today" : "CityAutionPanel_NextDay", start, end);

    /// <summary>Whether today's war is over, by its hours or by the result that the server has sent.</summary>
    private static bool IsOver(int cityId, string end) =>
        Now.TimeOfDay >= Hour(end) || Wars.m_dictPlunderTodayData.GetValueOrDefault(cityId)?.result_plunder > 0;
}
