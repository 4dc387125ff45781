/*
 * Tells guild members when the evening feast, the thieves and the boss begin and end, and handles
 * the feast's wine and the gifts to the dancers. Timers set at the start of the world, and events
 * such as loading a scene or joining a guild, lead to TellState, which works out the current state
 * from the activity table instead of storing it. Wine takes two steps: DrinkWine notes the cup,
 * and FinishCup turns it into experience when the client confirms. The gift is kept with its day
 * in Evening and raises the experience of later cups.
 */
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.Features.Fights;
using Orrin.LocalServer.Net;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;
using static Orrin.Data.Protocol.MessageDefine.SC_GUILD_DINE;

namespace Orrin.LocalServer.Features.Guilds;

/// <summary>
/// The times of the guilds' evening events, the wine, and the rewards for the dancers. The events themselves take place in the
/// <see cref="Hall"/>.
/// </summary>
internal sealed class GuildEvening : IFeature
{
    private const float MaxTableDistance = 20;
    private const int ExperiencePercentPerDrinker = 5;
    /// <summary>
    /// Multiplied by the player's level, the wine's number and the percentage in FinishCup.
    /// </summary>
    private const int ExperiencePerCupAndLevel = 30;

    private static readonly TimeSpan s_announcementLead = TimeSpan.FromMinutes(5);

    /// <summary>The player's latest gift to the dancers and its day, and the day of the latest invitation to the feast.</summary>
    private sealed class Evening
    {
        /// <summary>
        /// The day for which Gift counts. GiftOf compares it with today, so nothing has to reset
        /// the gift at midnight.
        /// </summary>
        public int Day { get; set; }
        public int Gift { get; set; }
        /// <summary>
        /// Apart from Day, because a player can be invited on an evening without giving anything.
        /// </summary>
        public int Asked { get; set; }
    }

    /// <summary>The wine that the player has drunk, until the client confirms it.</summary>
    private sealed class Cup
    {
        public int Wine { get; set; }
    }

    public void Register(FeatureTable features)
    {
        features.OnStart(static world =>
        {
            // At midnight, clients must stop showing yesterday's feast as over.
            world.EveryDay(TimeOnly.MinValue, () => TellAll(world));
            // The timers take their times from the first unit of each activity and run every day.
            // TellState then looks up the unit of the current weekday, so a day without one is
            // reported as having no event.
            foreach (GuildActivityMode mode in (GuildActivityMode[])[GuildActivityMode.Dinner,
                GuildActivityMode.Break, GuildActivityMode.Boss])
                if (world.Tables.Get<GuildLocalActivityData>().Find((int)mode)?.Units is [var day, ..])
                {
                    world.EveryDay(TimeOf(day.start), () => TellAll(world));
                    world.EveryDay(TimeOf(day.end), () => TellAll(world));
                    // Members hear of the feast five minutes ahead: a start at 20:00 is announced
                    // at 19:55. Add wraps around midnight, so an early start still gives a valid
                    // time.
                    if (mode == GuildActivityMode.Dinner)
                        world.EveryDay(TimeOf(day.start).Add(-s_announcementLead),
                            () => ForEachMember(world, static player => Send(player, SC_GUILD_DANCING_GIRL_WILL_BEING)));
                }
        });
        features.OnSceneLoaded(static player =>
        {
            if (GuildBook.Of(player) is not null)
                TellState(player);
        });
        features.OnChanged(ObjPropDefine.PropGuildName, static player =>
        {
            // New members are invited, too. For players without a guild, the feast and the fight against thieves end.
            if (!player.IsOnline)
                return;
            if (GuildBook.Of(player) is not null)
            {
                TellState(player);
                return;
            }
            Send(player, SC_GUILD_DANCING_GIRL_ACTIVITY_END);
            Send(player, SC_GUILD_DANCING_INBREAK_END);
        });
        features.OnEntering(static player =>
        {
            // After a restart of the server, the player may still belong to a group that fought thieves.
            if (player.LastScene?.Run is not Hall)
                Hall.LeaveGroup(player);
        });
        features.OnChanged(ObjPropDefine.PropTeamID, static player =>
        {
            // A team number of 0 means that the player has left the team, and the group against
            // the thieves ends with it.
            if (player.Get(ObjPropDefine.PropTeamID, 0) == 0)
                Hall.LeaveGroup(player);
        });

        void On(CS_GUILD_DINE message, Action<Player, Request> handler) =>
            features.On(CustomHeader.CLIENT_CUSTOMMSG_GUILD_DINE, message, handler);

        On(CS_GUILD_DINE.CS_GUILD_DINE_SELECT, static (player, _) => FinishCup(player));
        On(CS_GUILD_DINE.CS_GUILD_BOSS_STATE, static (player, _) => TellBoss(player));
        On(CS_GUILD_DINE.CS_GUILD_DANCING_GIRL_STATE, static (player, _) => TellFeast(player));
        On(CS_GUILD_DINE.CS_GUILD_AWARD_DANCING_GIRL, static (player, request) => GiveToDancers(player, request.Int()));
        On(CS_GUILD_DINE.CS_GUILD_DANCING_AWARD_STATE, static (player, _) => TellGift(player));
        // Outside a hall the cast gives null and the message is ignored.
        On(CS_GUILD_DINE.CS_GUILD_CHANGE_INBREAK, static (player, _) => (player.Scene?.Run as Hall)?.FightThieves(player));
        On(CS_GUILD_DINE.CS_GUILD_GUILD_NBREAK_QUIT, static (player, _) => Hall.LeaveGroup(player));
    }

    /// <summary>
    /// Puts the message's own number before its values, so callers pass just the values.
    /// </summary>
    internal static void Send(Player player, SC_GUILD_DINE message, params object[] values) =>
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_GUILD_DINE, [message, .. values]);

    /// <summary>Whether an event takes place now. Clients read the hours from the same table.</summary>
    internal static bool IsOn(GameWorld world, GuildActivityMode mode) =>
        HoursToday(world, mode) is { } hours && world.Now.TimeOfDay.TotalSeconds >= hours.start
        && world.Now.TimeOfDay.TotalSeconds < hours.end;

    internal static void TellBoss(Player player)
    {
        // Once BeastDay is today, the boss is reported as absent even though its hours still run.
        bool isThere = IsOn(player.World, GuildActivityMode.Boss) && GuildBook.Of(player) is { } guild
            && guild.BeastDay != player.World.Today;
        Send(player, isThere ? SC_GUILD_BOSS_OPENING : SC_GUILD_BOSS_NO_START);
    }

    /// <summary>
    /// DrinkWine repeats none of these checks, so they belong before it.
    /// </summary>
    internal static bool CanDrink(Player player) => player.Scene?.Run is Hall && IsOn(player.World, GuildActivityMode.Dinner)
        && HasCupsLeft(player)
        && player.Position.DistanceTo(player.World.PositionOf("guild_wine")) <= MaxTableDistance;

    /// <summary>Starts drinking. Better wine brings more experience.</summary>
    internal static void DrinkWine(Player player, int wine)
    {
        // Nothing is counted or paid yet. A second cup before the confirmation replaces the first.
        player.State<Cup>().Wine = wine;
        player.Scene?.Broadcast(ServerMessages.Custom(CallbackDefine.SERVER_CUSTOMMSG_EFFECT, [player.Id, "Drink_wine"]));
    }

    private static bool HasCupsLeft(Player player) =>
        player.Get(ObjPropDefine.DailyDrinkTimes, 0) < player.World.Constant("GuildDineMaxStep");

    /// <summary>
    /// The second must lie within one day, from 0 to 86399, because FromTimeSpan throws for 24
    /// hours or more. 72000 becomes 20:00.
    /// </summary>
    private static TimeOnly TimeOf(int second) => TimeOnly.FromTimeSpan(TimeSpan.FromSeconds(second));

    /// <summary>
    /// Week uses the numbers of DayOfWeek, with Sunday as 0. Null means that the activity or
    /// today's unit is missing, which callers treat as no event.
    /// </summary>
    private static WeekDayUnit? HoursToday(GameWorld world, GuildActivityMode mode) =>
        world.Tables.Get<GuildLocalActivityData>().Find((int)mode)?.Units.Find(day => day.Week == (int)world.Now.DayOfWeek);

    private static void ForEachMember(GameWorld world, Action<Player> action)
    {
        foreach (Player player in world.Players.Where(static player => GuildBook.Of(player) is not null))
            action(player);
    }

    private static void TellAll(GameWorld world) => ForEachMember(world, TellState);

    private static void TellState(Player player)
    {
        TellFeast(player);
        TellBoss(player);
        // The thieves have no state for "not yet", so before their hours the client is told that
        // they have ended.
        Send(player, IsOn(player.World, GuildActivityMode.Break) ? SC_GUILD_DANCING_INBREAK_BEGIN : SC_GUILD_DANCING_INBREAK_END);
    }

    /// <summary>Invites the player once an evening. In the hall, shows the time that is left.</summary>
    private static void TellFeast(Player player)
    {
        GameWorld world = player.World;
        Evening evening = player.Notes<Evening>();
        // A day without a feast looks the same to the client as the hours before one.
        if (HoursToday(world, GuildActivityMode.Dinner) is not { } hours || world.Now.TimeOfDay.TotalSeconds < hours.start)
            Send(player, SC_GUILD_DANCING_GIRL_NO_START);
        else if (world.Now.TimeOfDay.TotalSeconds >= hours.end)
            Send(player, SC_GUILD_DANCING_GIRL_ACTIVITY_END);
        else if (player.Scene?.Run is Hall || evening.Asked != world.Today)
        {
            // Marked before sending, so the next call outside the hall on the same day sends the
            // plain opening message instead. In the hall the time is sent again each time: at
            // 73800 with an end of 75600, the client gets 1800 seconds.
            evening.Asked = world.Today;
            Send(player, SC_GUILD_DANCING_GIRL_END_TIME, hours.end - (long)world.Now.TimeOfDay.TotalSeconds);
        }
        else
            Send(player, SC_GUILD_DANCING_GIRL_OPENING);
    }

    private static void FinishCup(Player player)
    {
        Cup cup = player.State<Cup>();
        int wine = cup.Wine;
        // Emptied before any check, so a repeated confirmation brings nothing, and a cup is lost
        // if the player has left the hall or the guild.
        cup.Wine = 0;
        if (wine <= 0 || player.Scene?.Run is not Hall hall || GuildBook.Of(player) is null)
            return;
        // Comes before the percentage is worked out, so that Drinkers can include this player.
        hall.AddDrinker(player);
        player.Set(ObjPropDefine.DailyDrinkTimes, player.Get(ObjPropDefine.DailyDrinkTimes, 0) + 1);
        // Starts at 100 and adds 5 for each drinker and the bonus of today's gift; without a gift
        // the bonus is 0. Four drinkers and a gift of 20 make 140.
        int percent = 100 + (hall.Drinkers * ExperiencePercentPerDrinker)
            + (player.World.Tables.Get<GuildDineAwardDancingGirlData>().Find(GiftOf(player))?.AddExpPercent ?? 0);
        // The cast keeps the product from overflowing an int, and dividing last loses no fractions
        // on the way. Level 50, wine 2 and 140 percent give 30 * 50 * 2 * 140 / 100 = 4200.
        Experience.Gain(player, (long)ExperiencePerCupAndLevel * player.Level * wine * percent / 100);
        Purse.Gain(player, 2, Currency.Guild);
        DailyProgress.CountActivity(player, ActivityKind.DAILY_ACTIVITY_TYPE_GUILD_DRINK);
    }

    /// <summary>
    /// The kind of today's gift, or 0 if there is none; an older gift counts as none.
    /// </summary>
    private static int GiftOf(Player player) =>
        player.Notes<Evening>() is { } evening && evening.Day == player.World.Today ? evening.Gift : 0;

    private static void TellGift(Player player)
    {
        if (player.Scene?.Run is Hall && IsOn(player.World, GuildActivityMode.Dinner))
            Send(player, SC_GUILD_AWARD_DANCING_GIRL, GiftOf(player));
    }

    /// <summary>
    /// Gives the dancers a reward, once an evening. It increases the experience for wine, so it is useless after the last cup.
    /// </summary>
    private static void GiveToDancers(Player player, int kind)
    {
        // A gift already made today or a kind that isn't in the table ends this silently, before
        // anything is paid.
        if (player.Scene?.Run is not Hall || !IsOn(player.World, GuildActivityMode.Dinner) || GiftOf(player) != 0
            || player.World.Tables.Get<GuildDineAwardDancingGirlData>().Find(kind) is not { } gift)
            return;
        // Checked before the payment, so nobody pays for a bonus that can't be used any more.
        if (!HasCupsLeft(player))
        {
            Notices.Show(player, "guild_dancers_late");
            return;
        }
        int price = TemplateUtilTools.IntParse(gift.SpendValue);
        // The gift is recorded after Pay has succeeded; a player who can't afford it may try
        // again.
        if (!Purse.Pay(player, gift.SpendType switch { 0 => Currency.Copper, 1 => Currency.BindGold, _ => Currency.TradeSilver }, price))
            return;
        Evening evening = player.Notes<Evening>();
        (evening.Day, evening.Gift) = (player.World.Today, kind);
        // Reads the gift back through GiftOf, so it must follow the assignment.
        TellGift(player);
    }
}
