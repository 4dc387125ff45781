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
/// When guilds feast, and what a cup of wine and a gift to the dancers bring. What happens in a hall is the <see cref="Hall"/>'s.
/// </summary>
internal sealed class GuildEvening : IFeature
{
    private const float ToTable = 20;
    private const int PercentForDrinker = 5;
    private const int ExperienceOfCup = 30;

    private static readonly TimeSpan s_calledBefore = TimeSpan.FromMinutes(5);

    /// <summary>The gift to the dancers, on which day; and the day on which he was last asked to come.</summary>
    private sealed class Evening
    {
        public int Day { get; set; }
        public int Gift { get; set; }
        public int Asked { get; set; }
    }

    /// <summary>The wine that he has just drunk, and hasn't been thanked for.</summary>
    private sealed class Cup
    {
        public int Wine { get; set; }
    }

    public void Register(FeatureTable features)
    {
        features.OnStart(static world =>
        {
            // What is over for today comes again.
            world.EveryDay(TimeOnly.MinValue, () => TellAll(world));
            foreach (GuildActivityMode mode in (GuildActivityMode[])[GuildActivityMode.Dinner,
                GuildActivityMode.Break, GuildActivityMode.Boss])
                if (world.Tables.Get<GuildLocalActivityData>().Find((int)mode)?.Units is [var day, ..])
                {
                    world.EveryDay(HourOf(day.start), () => TellAll(world));
                    world.EveryDay(HourOf(day.end), () => TellAll(world));
                    if (mode == GuildActivityMode.Dinner)
                        world.EveryDay(HourOf(day.start).Add(-s_calledBefore),
                            () => TellMembers(world, static player => Tell(player, SC_GUILD_DANCING_GIRL_WILL_BEING)));
                }
        });
        features.OnReady(static player =>
        {
            if (GuildBook.Of(player) is not null)
                TellState(player);
        });
        features.OnChange(ObjPropDefine.PropGuildName, static player =>
        {
            // Whoever joins in the middle of the evening is asked to come, too. Without a guild, nothing goes on for him.
            if (!player.IsPlayed)
                return;
            if (GuildBook.Of(player) is not null)
            {
                TellState(player);
                return;
            }
            Tell(player, SC_GUILD_DANCING_GIRL_ACTIVITY_END);
            Tell(player, SC_GUILD_DANCING_INBREAK_END);
        });
        features.OnArriving(static player =>
        {
            // A server that was stopped while he fought thieves has seen nobody leave the hall.
            if (player.Home?.Run is not Hall)
                Hall.LetGo(player);
        });
        features.OnChange(ObjPropDefine.PropTeamID, static player =>
        {
            if (player.Get(ObjPropDefine.PropTeamID, 0) == 0)
                Hall.LetGo(player);
        });

        void On(CS_GUILD_DINE about, Action<Player, Request> answer) =>
            features.On(CustomHeader.CLIENT_CUSTOMMSG_GUILD_DINE, about, answer);

        On(CS_GUILD_DINE.CS_GUILD_DINE_SELECT, static (player, _) => Thank(player));
        On(CS_GUILD_DINE.CS_GUILD_BOSS_STATE, static (player, _) => TellBoss(player));
        On(CS_GUILD_DINE.CS_GUILD_DANCING_GIRL_STATE, static (player, _) => TellFeast(player));
        On(CS_GUILD_DINE.CS_GUILD_AWARD_DANCING_GIRL, static (player, request) => Reward(player, request.Int()));
        On(CS_GUILD_DINE.CS_GUILD_DANCING_AWARD_STATE, static (player, _) => TellGift(player));
        On(CS_GUILD_DINE.CS_GUILD_CHANGE_INBREAK, static (player, _) => (player.Scene?.Run as Hall)?.TakeOn(player));
        On(CS_GUILD_DINE.CS_GUILD_GUILD_NBREAK_QUIT, static (player, _) => Hall.LetGo(player));
    }

    internal static void Tell(Player player, SC_GUILD_DINE about, params object[] values) =>
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_GUILD_DINE, [about, .. values]);

    /// <summary>Whether it is the hour for something, by the table that clients read, too.</summary>
    internal static bool IsOn(GameWorld world, GuildActivityMode mode) =>
        Today(world, mode) is { } hours && world.Now.TimeOfDay.TotalSeconds >= hours.start && world.Now.TimeOfDay.TotalSeconds < hours.end;

    internal static void TellBoss(Player player)
    {
        bool isThere = IsOn(player.World, GuildActivityMode.Boss) && GuildBook.Of(player) is { } guild
            && guild.BeastDay != player.World.Today;
        Tell(player, isThere ? SC_GUILD_BOSS_OPENING : SC_GUILD_BOSS_NO_START);
    }

    /// <summary>Whether wine would do him any good now.</summary>
    internal static bool MayDrink(Player player) => player.Scene?.Run is Hall && IsOn(player.World, GuildActivityMode.Dinner)
        && HasCupsLeft(player)
        && player.Place.DistanceTo(player.World.PlaceOf("guild_wine")) <= ToTable;

    /// <summary>He has drunk a cup; the better the wine, the more it brings.</summary>
    internal static void Pour(Player player, int wine)
    {
        player.State<Cup>().Wine = wine;
        player.Scene?.Tell(ServerMessages.Custom(CallbackDefine.SERVER_CUSTOMMSG_EFFECT, [player.Id, "Drink_wine"]));
    }

    private static bool HasCupsLeft(Player player) =>
        player.Get(ObjPropDefine.DailyDrinkTimes, 0) < player.World.Constant("GuildDineMaxStep");

    private static TimeOnly HourOf(int second) => TimeOnly.FromTimeSpan(TimeSpan.FromSeconds(second));

    private static WeekDayUnit? Today(GameWorld world, GuildActivityMode mode) =>
        world.Tables.Get<GuildLocalActivityData>().Find((int)mode)?.Units.Find(day => day.Week == (int)world.Now.DayOfWeek);

    private static void TellMembers(GameWorld world, Action<Player> tell)
    {
        foreach (Player player in world.Players.Where(static player => GuildBook.Of(player) is not null))
            tell(player);
    }

    private static void TellAll(GameWorld world) => TellMembers(world, TellState);

    private static void TellState(Player player)
    {
        TellFeast(player);
        TellBoss(player);
        Tell(player, IsOn(player.World, GuildActivityMode.Break) ? SC_GUILD_DANCING_INBREAK_BEGIN : SC_GUILD_DANCING_INBREAK_END);
    }

    /// <summary>He is asked to come once an evening. In the hall, he sees how long it lasts.</summary>
    private static void TellFeast(Player player)
    {
        GameWorld world = player.World;
        Evening evening = player.Notes<Evening>();
        if (Today(world, GuildActivityMode.Dinner) is not { } hours || world.Now.TimeOfDay.TotalSeconds < hours.start)
            Tell(player, SC_GUILD_DANCING_GIRL_NO_START);
        else if (world.Now.TimeOfDay.TotalSeconds >= hours.end)
            Tell(player, SC_GUILD_DANCING_GIRL_ACTIVITY_END);
        else if (player.Scene?.Run is Hall || evening.Asked != world.Today)
        {
            evening.Asked = world.Today;
            Tell(player, SC_GUILD_DANCING_GIRL_END_TIME, hours.end - (long)world.Now.TimeOfDay.TotalSeconds);
        }
        else
            Tell(player, SC_GUILD_DANCING_GIRL_OPENING);
    }

    private static void Thank(Player player)
    {
        Cup cup = player.State<Cup>();
        int wine = cup.Wine;
        cup.Wine = 0;
        if (wine <= 0 || player.Scene?.Run is not Hall hall || GuildBook.Of(player) is null)
            return;
        hall.Drink(player);
        player.Set(ObjPropDefine.DailyDrinkTimes, player.Get(ObjPropDefine.DailyDrinkTimes, 0) + 1);
        int percent = 100 + (hall.Drinkers * PercentForDrinker)
            + (player.World.Tables.Get<GuildDineAwardDancingGirlData>().Find(GiftOf(player))?.AddExpPercent ?? 0);
        Experience.Gain(player, (long)ExperienceOfCup * player.Level * wine * percent / 100);
        Purse.Gain(player, 2, Currency.Guild);
        Days.Done(player, ActivityKind.DAILY_ACTIVITY_TYPE_GUILD_DRINK);
    }

    private static int GiftOf(Player player) =>
        player.Notes<Evening>() is { } evening && evening.Day == player.World.Today ? evening.Gift : 0;

    private static void TellGift(Player player)
    {
        if (player.Scene?.Run is Hall && IsOn(player.World, GuildActivityMode.Dinner))
            Tell(player, SC_GUILD_AWARD_DANCING_GIRL, GiftOf(player));
    }

    /// <summary>Once an evening, while they dance. After the last cup it would bring nothing.</summary>
    private static void Reward(Player player, int kind)
    {
        if (player.Scene?.Run is not Hall || !IsOn(player.World, GuildActivityMode.Dinner) || GiftOf(player) != 0
            || player.World.Tables.Get<GuildDineAwardDancingGirlData>().Find(kind) is not { } gift)
            return;
        if (!HasCupsLeft(player))
        {
            Notices.Tell(player, "guild_dancers_late");
            return;
        }
        int price = TemplateUtilTools.IntParse(gift.SpendValue);
        if (!Purse.Pay(player, gift.SpendType switch { 0 => Currency.Copper, 1 => Currency.BindGold, _ => Currency.TradeSilver }, price))
            return;
        Evening evening = player.Notes<Evening>();
        (evening.Day, evening.Gift) = (player.World.Today, kind);
        TellGift(player);
    }
}
