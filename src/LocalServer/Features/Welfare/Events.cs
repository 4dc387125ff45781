using System.Globalization;
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Framework.Values;
using Orrin.LocalServer.Features.Social;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features.Welfare;

/// <summary>
/// Events that give awards while they are on, by the table <see cref="EventRules"/>. Features tell what players do with
/// <see cref="Count"/>; who has done enough can take his award. What he hasn't taken when an event ends comes as a letter.
/// </summary>
public sealed class Events : IFeature
{
    private const int StateColumn = 2;
    private const int Minute = 60;

    /// <summary>Some events don't count what somebody does meanwhile, but how far he has come.</summary>
    private static readonly Dictionary<DynamicActType, Func<Player, int>> s_measures = new()
    {
        [DynamicActType.DYNAMIC_ACT_TYPE_PLAYER_LEVEL] = static player => player.Level,
        [DynamicActType.DYNAMIC_ACT_TYPE_PAY_TOTAL] = static player => (int)player.Get(ObjPropDefine.PropTotalPay, 0f),
    };

    /// <summary>Those that sell something.</summary>
    private static readonly int[] s_selling = [13, 14, 15, 19];

    /// <summary>The dots that clients show for the events of a window.</summary>
    private static readonly (BelongType Tab, int Dot)[] s_dots =
        [(BelongType.BELONG_TYPE_WanderFulActivity, 15), (BelongType.BELONG_TYPE_LimitActivity, 12)];

    private enum State
    {
        NotEarned = 1,
        Taken = 2,
        Waits = 3,
    }

    /// <summary>What the console has switched, against the table.</summary>
    private sealed class Switches
    {
        public Dictionary<int, bool> Events { get; } = [];

        /// <summary>How often each award was given that there isn't for everybody.</summary>
        public Dictionary<string, int> Given { get; } = [];
    }

    /// <summary>The events with ranks that go on, each with its time.</summary>
    private sealed class Contests
    {
        public Dictionary<int, int> On { get; } = [];
    }

    /// <summary>In which events a player takes part.</summary>
    private sealed class Parts
    {
        public Dictionary<int, Part> Events { get; } = [];
    }

    private sealed class Part
    {
        /// <summary>Which time of the event it is, so that the next one begins anew.</summary>
        public int Time { get; set; }
        public int Count { get; set; }
        public Dictionary<int, int> Bought { get; } = [];
    }

    public void Register(FeatureTable features)
    {
        features.OnArriving(static player => Meet(player));
        features.OnNewDay(static player => Meet(player));
        features.OnReady(TellDots);
        features.OnStart(static world =>
        {
            world.EveryDay(TimeOnly.MinValue, () => SettleRanks(world));
            world.Every(TimeSpan.FromSeconds(Minute), () =>
            {
                foreach (Player player in world.Players.Where(static player => player.IsPlayed))
                    Count(player, DynamicActType.DYNAMIC_ACT_TYPE_ON_LINE_TIME);
                return true;
            });
        });
        features.OnChange(ObjPropDefine.PropLevel, static player => Measure(player, DynamicActType.DYNAMIC_ACT_TYPE_PLAYER_LEVEL));
        features.OnChange(ObjPropDefine.PropTotalPay, static player => Measure(player, DynamicActType.DYNAMIC_ACT_TYPE_PAY_TOTAL));
        features.OnCommand("event", "event 16 on       begins an event; off ends it, and auto leaves it to its table", Switch);

        void On(CustomToServer about, Action<Player, Request> answer) =>
            features.On(CustomHeader.CLIENT_CUSTOMMSG_DYNAMIC_ACTIVITY, about, answer);
        On(CustomToServer.CS_DYNAMIC_ACT_LIST, static (player, request) => List(player, (BelongType)request.Int()));
        On(CustomToServer.CS_DYNAMIC_ACT_INFO, static (player, request) => Describe(player, request.Int()));
        On(CustomToServer.CS_DYNAMIC_ACT_SUB_INFO, static (player, request) => ListAwards(player, request.Int()));
        On(CustomToServer.CS_DYNAMIC_ACT_GET_SHOP_INFO, static (player, request) => ListAwards(player, request.Int()));
        On(CustomToServer.CS_DYNAMIC_ACT_GET_AWARD, static (player, request) => Take(player, request.Int(), request.Int()));
        On(CustomToServer.CS_DYNAMIC_ACT_GET_MYSELF_RANK, static (player, request) =>
        {
            if (Find(player.World, request.Int()) is { Ranks.Length: > 0 } rule)
                Tell(player, ServerToCustom.SC_DYNAMIC_ACT_GET_MYSELF_RANK, rule.Id,
                    player.World.Features.Ranks.PlaceOf(player, rule.Ranks));
        });
        On(CustomToServer.CS_DYNAMIC_ACT_BUY_SHOP_ITEM,
            static (player, request) => Buy(player, request.Int(), request.Int(), request.Int()));
    }

    /// <summary>Whether an event goes on now.</summary>
    public static bool IsOn(GameWorld world, DynamicActType kind) => Find(world, (int)kind) is not null;

    /// <summary>Somebody has done what an event counts. Nothing happens while it isn't on.</summary>
    public static void Count(Player player, DynamicActType kind, int times = 1)
    {
        if (Find(player, (int)kind) is var (rule, part))
            Reach(player, rule, part, part.Count + times);
    }

    private static void Measure(Player player, DynamicActType kind)
    {
        if (Find(player, (int)kind) is var (rule, part))
            Reach(player, rule, part, s_measures[kind](player));
    }

    private static void Reach(Player player, EventRule rule, Part part, int count)
    {
        part.Count = count;
        foreach (EventAward award in rule.Awards.Where(award => award.Need <= count && StateOf(player, rule, award) == State.NotEarned))
            SetState(player, rule, award.Id, State.Waits);
        TellDots(player);
    }

    /// <summary>When an event ends that has ranks, the best get their letters, whoever plays just then.</summary>
    private static void SettleRanks(GameWorld world)
    {
        Dictionary<int, int> on = world.Notes<Contests>().On;
        foreach (EventRule rule in world.Rules.Get<EventRules>().GetAll().Where(static rule => rule.Ranks.Length > 0))
        {
            int time = TimeOf(world, rule);
            if (on.GetValueOrDefault(rule.Id, -1) == time)
                continue;
            if (on.Remove(rule.Id))
            {
                foreach (var (place, role) in world.Features.Ranks.Of(world, rule.Ranks)
                    .Take(rule.Awards.Max(static award => award.Need)).Index())
                    Letters.Send(role, "letter_event",
                        awards: rule.Awards.OrderBy(static award => award.Need).First(award => place < award.Need).Items);
            }
            if (time >= 0)
                on[rule.Id] = time;
        }
    }

    /// <summary>Brings somebody to what is on by now.</summary>
    private static void Meet(Player player)
    {
        Dictionary<int, Part> parts = player.Notes<Parts>().Events;
        foreach (EventRule rule in player.World.Rules.Get<EventRules>().GetAll())
        {
            int time = TimeOf(player.World, rule);
            if (parts.GetValueOrDefault(rule.Id)?.Time is var known && known == time || (known is null && time < 0))
            {
                // He may have come further while he stood in no scene.
                if (s_measures.ContainsKey((DynamicActType)rule.Id))
                    Measure(player, (DynamicActType)rule.Id);
                continue;
            }
            if (known is not null)
                End(player, rule);
            if (time >= 0)
                Begin(player, rule, time);
            player.Send(CallbackDefine.SERVER_CUSTOMMSG_DYNAMIC_ACTIVITY,
                time >= 0 ? ServerToCustom.SC_DYNAMIC_ACT_OPEN_ACTIVITY : ServerToCustom.SC_DYNAMIC_ACT_CLOSE_ACTIVITY, rule.Tab, rule.Id);
        }
        if (player.SeesOthers)
        {
            List(player, BelongType.BELONG_TYPE_ALL);
            TellDots(player);
        }
    }

    private static void Begin(Player player, EventRule rule, int time)
    {
        player.Notes<Parts>().Events[rule.Id] = new Part { Time = time };
        foreach (EventAward award in rule.Awards)
            SetState(player, rule, award.Id, State.NotEarned);
        if (s_measures.ContainsKey((DynamicActType)rule.Id))
            Measure(player, (DynamicActType)rule.Id);
    }

    private static void End(Player player, EventRule rule)
    {
        Part part = player.Notes<Parts>().Events[rule.Id];
        Letters.SendLeft(player, "letter_event",
            rule.Awards
                .Where(award => StateOf(player, rule, award) == State.Waits && TakeOne(player.World, rule, award, part))
                .Select(static award => award.Items));
        player.Notes<Parts>().Events.Remove(rule.Id);
        for (int row = Of(player).Count - 1; row >= 0; row--)
        {
            if (Of(player).Get<int>(row, 0) == rule.Id)
                Of(player).RemoveAt(row);
        }
    }

    private static Record Of(Player player) => player.Record(DataViewRecordNameDefine.DynamicActivityRecordName);

    private static int RowOf(Player player, EventRule rule, int award)
        => Enumerable.Range(0, Of(player).Count)
            .FirstOrDefault(row => Of(player).Get<int>(row, 0) == rule.Id && Of(player).Get<int>(row, 1) == award, -1);

    private static State? StateOf(Player player, EventRule rule, EventAward award)
        => RowOf(player, rule, award.Id) is >= 0 and var row ? (State)Of(player).Get<int>(row, StateColumn) : null;

    private static void SetState(Player player, EventRule rule, int award, State state)
    {
        if (RowOf(player, rule, award) is >= 0 and var row)
            Of(player).Set(row, StateColumn, (int)state);
        else
            Of(player).Add(rule.Id, award, (int)state, player.World.Seconds);
    }

    /// <summary>The event, if it is on.</summary>
    private static EventRule? Find(GameWorld world, int id) =>
        world.Rules.Get<EventRules>().Find(id) is { } rule && TimeOf(world, rule) >= 0 ? rule : null;

    private static (EventRule Rule, Part Part)? Find(Player player, int id)
        => Find(player.World, id) is { } rule && player.Notes<Parts>().Events.GetValueOrDefault(id) is { } part ? (rule, part) : null;

    /// <summary>The same for somebody who wants something there. Whoever comes too late hears so.</summary>
    private static (EventRule Rule, Part Part)? Enter(Player player, int id)
    {
        var there = Find(player, id);
        if (there is null)
            Notices.Tell(player, "event_over");
        return there;
    }

    /// <summary>Tells one time of an event from the next; below 0 while it isn't on.</summary>
    internal static int TimeOf(GameWorld world, EventRule rule)
    {
        DateOnly today = DateOnly.FromDateTime(world.Now.DateTime);
        bool isDue = rule.IsOn(today);
        return !world.Notes<Switches>().Events.GetValueOrDefault(rule.Id, isDue) ? -1
            : rule.IsDaily ? today.DayNumber
            : !isDue || rule.When == "always" ? 0
            : rule.Around(today).First.DayNumber;
    }

    private static string Switch(Player player, string[] words)
    {
        int id = int.Parse(words[0], CultureInfo.InvariantCulture);
        GameWorld world = player.World;
        EventRule[] rules =
            [.. world.Rules.Get<EventRules>().GetAll(), .. world.Rules.Get<OperatingRules>().GetAll().Select(static rule => rule.Days)];
        if (Array.Find(rules, rule => rule.Id == id) is not { } rule)
            return $"There is no event {id}. There are {string.Join(", ", rules.Select(static rule => rule.Id))}.";
        world.Notes<Switches>().Events.Remove(id);
        if (words[1] != "auto")
            world.Notes<Switches>().Events[id] = words[1] == "on";
        SettleRanks(world);
        OperatingEvents.GoOn(world);
        foreach (Player other in world.Players)
        {
            Meet(other);
            WeeklyScores.Switch(other);
        }
        return $"Event {id} is {(TimeOf(world, rule) >= 0 ? "on" : "off")}.";
    }

    private static void Tell(Player player, ServerToCustom about, params object[] values) =>
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_DYNAMIC_ACTIVITY, [about, .. values]);

    private static void List(Player player, BelongType tab)
    {
        EventRule[] rules = [.. player.World.Rules.Get<EventRules>().GetAll()
            .Where(rule => (tab == BelongType.BELONG_TYPE_ALL || rule.Tab == tab) && TimeOf(player.World, rule) >= 0)];
        Tell(player, ServerToCustom.SC_DYNAMIC_ACT_LIST,
            [rules.Length, .. rules.SelectMany(static rule => (object[])[rule.Id, new WideStr(rule.Title), 0, 0, rule.Tab])]);
    }

    private static void Describe(Player player, int id)
    {
        if (Find(player, id) is not var (rule, part))
            return;
        (DateOnly first, DateOnly last) = rule.Around(DateOnly.FromDateTime(player.World.Now.DateTime));
        string progress = rule.Progress.Length > 0 ? $"{rule.Progress},{part.Count}" : "";
        Tell(player, ServerToCustom.SC_DYNAMIC_ACT_INFO, id, 0, rule.Tab, rule.Ranks.Length > 0 ? 1 : 0, 1,
            new WideStr(rule.Title), new WideStr(rule.Text),
            first.Year, first.Month, first.Day, 0, 0, last.Year, last.Month, last.Day, 23, 59, new WideStr(progress));
    }

    private static void ListAwards(Player player, int id)
    {
        if (Find(player, id) is not var (rule, part))
            return;
        if (s_selling.Contains(id))
            Tell(player, ServerToCustom.SC_DYNAMIC_ACT_REV_SHOP_INFO, [id, rule.Goods.Count, .. rule.Goods.SelectMany(good =>
                (object[])[good.Id, good.Items, good.Price, (int)Currency.BindGold, good.Limit, good.Discount, new WideStr(good.Title),
                    part.Bought.GetValueOrDefault(good.Id)])]);
        else
            Tell(player, ServerToCustom.SC_DYNAMIC_ACT_SUB_INFO, [id, rule.Awards.Count, .. rule.Awards.SelectMany(award =>
                (object[])[award.Id, new WideStr(award.Title), award.Need, 0, award.Items, award.Total,
                    Left(player.World, rule, award, part)])]);
    }

    /// <summary>How many of an award there still are, if there isn't one for everybody.</summary>
    private static int Left(GameWorld world, EventRule rule, EventAward award, Part part) =>
        award.Total - world.Notes<Switches>().Given.GetValueOrDefault(KeyOf(rule, award, part));

    /// <summary>Each time that an event comes, there are as many again.</summary>
    private static string KeyOf(EventRule rule, EventAward award, Part part) =>
        part.Time == 0 ? $"{rule.Id}_{award.Id}" : $"{rule.Id}_{award.Id}_{part.Time}";

    private static bool TakeOne(GameWorld world, EventRule rule, EventAward award, Part part)
    {
        if (award.Total == 0)
            return true;
        int left = Left(world, rule, award, part);
        if (left > 0)
            world.Notes<Switches>().Given[KeyOf(rule, award, part)] = award.Total - left + 1;
        return left > 0;
    }

    private static void Take(Player player, int id, int number)
    {
        if (Enter(player, id) is not var (rule, part) || rule.Awards.Find(award => award.Id == number) is not { } award
            || StateOf(player, rule, award) != State.Waits
            || !Bag.CanGive(player, award.Items) || !TakeOne(player.World, rule, award, part))
            return;
        SetState(player, rule, number, State.Taken);
        Bag.Give(player, award.Items);
        Tell(player, ServerToCustom.SC_DYNAMIC_ACT_GET_AWARD, id, number, 1);
        TellDots(player);
    }

    private static void Buy(Player player, int id, int number, int count)
    {
        if (Enter(player, id) is not var (rule, part) || rule.Goods.Find(good => good.Id == number) is not { } good
            || count < 1 || count > good.Limit - part.Bought.GetValueOrDefault(number))
            return;
        string goods = Awards.Times(good.Items, count);
        if (!Bag.CanGive(player, goods) || !Purse.PayGold(player, (long)good.Cost * count))
            return;
        part.Bought[number] = part.Bought.GetValueOrDefault(number) + count;
        Bag.Give(player, goods);
        Tell(player, ServerToCustom.SC_DYNAMIC_ACT_BUY_SUCCESS, number, part.Bought[number]);
    }

    private static void TellDots(Player player)
    {
        foreach (var (tab, dot) in s_dots)
        {
            bool waits = player.World.Rules.Get<EventRules>().GetAll()
                .Any(rule => rule.Tab == tab && rule.Awards.Exists(award => StateOf(player, rule, award) == State.Waits));
            player.Send(CallbackDefine.SERVER_CUSTOMMSG_NEW_NOTIFY, dot, waits);
        }
    }
}
