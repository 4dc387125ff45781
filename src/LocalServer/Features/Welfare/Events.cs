/*
 * Runs the welfare events for the world and for each player. OccurrenceOf turns the table, the
 * console's switches and today's date into a number, and a change of that number ends one run of
 * an event and starts the next: RefreshEvents compares it with the player's Progress, SettleRanks
 * with the world's Contests. Count and UpdateMeasure feed SetCount, which makes awards claimable;
 * ClaimAward and Buy hand things out, and EndEvent mails what is left. Counts and purchases are in
 * Parts but award states in a Record, so both must be created and cleared together.
 */
using System.Globalization;
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Framework.Values;
using Orrin.LocalServer.Features.Social;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features.Welfare;

/// <summary>
/// The events of the table <see cref="EventRules"/>. Features report activities with <see cref="Count"/>, and players claim the awards
/// that they have reached. Awards that are unclaimed when an event ends are sent by letter.
/// </summary>
public sealed class Events : IFeature
{
    private const int StateColumn = 2;
    private const int SecondsPerMinute = 60;

    /// <summary>Events that track a value of the player instead of counting activities.</summary>
    private static readonly Dictionary<DynamicActType, Func<Player, int>> s_measures = new()
    {
        [DynamicActType.DYNAMIC_ACT_TYPE_PLAYER_LEVEL] = static player => player.Level,
        [DynamicActType.DYNAMIC_ACT_TYPE_PAY_TOTAL] = static player => (int)player.Get(ObjPropDefine.PropTotalPay, 0f),
    };

    /// <summary>
    /// For these event ids, SendAwardsOrGoods answers with the goods instead of the awards.
    /// </summary>
    private static readonly int[] s_shopEvents = [13, 14, 15, 19];

    /// <summary>The lists of events that have a red dot.</summary>
    private static readonly (BelongType Tab, int Dot)[] s_redDots =
        [(BelongType.BELONG_TYPE_WanderFulActivity, 15), (BelongType.BELONG_TYPE_LimitActivity, 12)];

    /// <summary>
    /// The numbers are stored in the player's record, so they can't be changed freely. An award
    /// goes from NotEarned to Claimable to Claimed, which isn't the numeric order; an award without
    /// a row has no state at all, see StateOf.
    /// </summary>
    private enum State
    {
        NotEarned = 1,
        Claimed = 2,
        Claimable = 3,
    }

    /// <summary>
    /// Kept in the world's notes and shared by all players. An event without an entry in Events
    /// follows its table.
    /// </summary>
    private sealed class Switches
    {
        /// <summary>Events that the console has switched on or off, in spite of the table.</summary>
        public Dictionary<int, bool> Events { get; } = [];

        /// <summary>How often each limited award was given.</summary>
        public Dictionary<string, int> Given { get; } = [];
    }

    /// <summary>The running events with ranks, each with its occurrence.</summary>
    private sealed class Contests
    {
        /// <summary>
        /// From the event's id to the occurrence that SettleRanks saw last. Events that are off
        /// have no entry.
        /// </summary>
        public Dictionary<int, int> On { get; } = [];
    }

    /// <summary>The player's progress in each running event.</summary>
    private sealed class Parts
    {
        public Dictionary<int, Progress> Events { get; } = [];
    }

    private sealed class Progress
    {
        /// <summary>The occurrence of the event, so that the next one starts from 0.</summary>
        public int Time { get; set; }
        /// <summary>
        /// The sum of the reported activities or, for the events in s_measures, the latest value.
        /// </summary>
        public int Count { get; set; }
        /// <summary>
        /// From a good's id to the number bought. Each occurrence gets a new Progress, so the
        /// limits start again with it.
        /// </summary>
        public Dictionary<int, int> Bought { get; } = [];
    }

    public void Register(FeatureTable features)
    {
        features.OnEntering(static player => RefreshEvents(player));
        features.OnNewDay(static player => RefreshEvents(player));
        features.OnSceneLoaded(SendRedDots);
        features.OnStart(static world =>
        {
            // Rankings are settled for the whole world at midnight, while each player's own events
            // change in RefreshEvents, on entering and on a new day.
            world.EveryDay(TimeOnly.MinValue, () => SettleRanks(world));
            // One call a minute adds 1, so the count and the Need of this event's awards are in
            // minutes online.
            world.Every(TimeSpan.FromSeconds(SecondsPerMinute), () =>
            {
                foreach (Player player in world.Players.Where(static player => player.IsOnline))
                    Count(player, DynamicActType.DYNAMIC_ACT_TYPE_ON_LINE_TIME);
                return true;
            });
        });
        features.OnChanged(ObjPropDefine.PropLevel, static player => UpdateMeasure(player, DynamicActType.DYNAMIC_ACT_TYPE_PLAYER_LEVEL));
        features.OnChanged(ObjPropDefine.PropTotalPay, static player => UpdateMeasure(player, DynamicActType.DYNAMIC_ACT_TYPE_PAY_TOTAL));
        features.OnCommand("event", "event 16 on       starts an event; off ends it, and auto follows its table again", SwitchEvent);

        // The handlers read their values with successive calls of request.Int(). C# evaluates
        // arguments from left to right, so their order below is the order in the message: for a
        // purchase, the event, the good and the count.
        void On(CustomToServer message, Action<Player, Request> handler) =>
            features.On(CustomHeader.CLIENT_CUSTOMMSG_DYNAMIC_ACTIVITY, message, handler);
        On(CustomToServer.CS_DYNAMIC_ACT_LIST, static (player, request) => SendList(player, (BelongType)request.Int()));
        On(CustomToServer.CS_DYNAMIC_ACT_INFO, static (player, request) => SendInfo(player, request.Int()));
        On(CustomToServer.CS_DYNAMIC_ACT_SUB_INFO, static (player, request) => SendAwardsOrGoods(player, request.Int()));
        On(CustomToServer.CS_DYNAMIC_ACT_GET_SHOP_INFO, static (player, request) => SendAwardsOrGoods(player, request.Int()));
        On(CustomToServer.CS_DYNAMIC_ACT_GET_AWARD, static (player, request) => ClaimAward(player, request.Int(), request.Int()));
        On(CustomToServer.CS_DYNAMIC_ACT_GET_MYSELF_RANK, static (player, request) =>
        {
            if (Find(player.World, request.Int()) is { Ranks.Length: > 0 } rule)
                Send(player, ServerToCustom.SC_DYNAMIC_ACT_GET_MYSELF_RANK, rule.Id,
                    player.World.Features.Rankings.RankOf(player, rule.Ranks));
        });
        On(CustomToServer.CS_DYNAMIC_ACT_BUY_SHOP_ITEM,
            static (player, request) => Buy(player, request.Int(), request.Int(), request.Int()));
    }

    /// <summary>
    /// Asks only about the world. A player may still lack progress for the event until
    /// RefreshEvents has run for him.
    /// </summary>
    public static bool IsOn(GameWorld world, DynamicActType kind) => Find(world, (int)kind) is not null;

    /// <summary>Adds to the player's count for an event. Does nothing while the event is off.</summary>
    public static void Count(Player player, DynamicActType kind, int times = 1)
    {
        // The pattern doesn't match null, so it is also the check that the event is on and the
        // player has progress in it.
        if (Find(player, (int)kind) is var (rule, progress))
            SetCount(player, rule, progress, progress.Count + times);
    }

    /// <summary>
    /// Replaces the count with the current value instead of adding to it. The kind must be a key of
    /// s_measures, or the lookup throws while the event is on.
    /// </summary>
    private static void UpdateMeasure(Player player, DynamicActType kind)
    {
        if (Find(player, (int)kind) is var (rule, progress))
            SetCount(player, rule, progress, s_measures[kind](player));
    }

    private static void SetCount(Player player, EventRule rule, Progress progress, int count)
    {
        progress.Count = count;
        // Only awards that are NotEarned move on, so a claimed one can't be earned twice, and a
        // count that falls takes nothing back. With a Need of 10, a count of 9 changes nothing and
        // 10 makes the award claimable.
        foreach (EventAward award in rule.Awards.Where(award => award.Need <= count && StateOf(player, rule, award) == State.NotEarned))
            SetState(player, rule, award.Id, State.Claimable);
        SendRedDots(player);
    }

    /// <summary>When an event with ranks ends, the best players get their awards by letter, online or not.</summary>
    private static void SettleRanks(GameWorld world)
    {
        Dictionary<int, int> occurrences = world.Notes<Contests>().On;
        foreach (EventRule rule in world.Rules.Get<EventRules>().GetAll().Where(static rule => rule.Ranks.Length > 0))
        {
            int occurrence = OccurrenceOf(world, rule);
            // -1 stands both for "not recorded" and for "off", so an event that stays off is
            // skipped here as well.
            if (occurrences.GetValueOrDefault(rule.Id, -1) == occurrence)
                continue;
            // Remove is true only if an earlier occurrence was recorded. An event seen for the
            // first time is just noted below, without letters.
            if (occurrences.Remove(rule.Id))
            {
                // The index starts at 0 and Need is a rank from 1, hence the strict comparison.
                // With Needs of 1, 3 and 10, index 0 gets the first award, 1 and 2 the second, 3
                // to 9 the third, and Take stops after ten roles.
                foreach (var (index, role) in world.Features.Rankings.RolesIn(world, rule.Ranks)
                    .Take(rule.Awards.Max(static award => award.Need)).Index())
                    Letters.Send(role, "letter_event",
                        awards: rule.Awards.OrderBy(static award => award.Need).First(award => index < award.Need).Items);
            }
            if (occurrence >= 0)
                occurrences[rule.Id] = occurrence;
        }
    }

    /// <summary>Starts and ends the player's events to match what is on now.</summary>
    private static void RefreshEvents(Player player)
    {
        Dictionary<int, Progress> allProgress = player.Notes<Parts>().Events;
        foreach (EventRule rule in player.World.Rules.Get<EventRules>().GetAll())
        {
            int occurrence = OccurrenceOf(player.World, rule);
            // Nothing has changed if the player's occurrence is the current one, or if he has no
            // progress and the event is off. knownOccurrence is null without progress; it is never
            // negative, because StartEvent is only called with 0 or more.
            if (allProgress.GetValueOrDefault(rule.Id)?.Time is var knownOccurrence && knownOccurrence == occurrence
                || (knownOccurrence is null && occurrence < 0))
            {
                // An update may have added awards, and the value may have changed while the player was in no scene.
                if (occurrence >= 0)
                    AddAwardStates(player, rule);
                if (s_measures.ContainsKey((DynamicActType)rule.Id))
                    UpdateMeasure(player, (DynamicActType)rule.Id);
                continue;
            }
            // An event can go straight from one occurrence to the next, and then both calls run.
            // The old one must end first: EndEvent needs the old Progress and deletes all of the
            // event's rows, which would include those of the new occurrence.
            if (knownOccurrence is not null)
                EndEvent(player, rule);
            if (occurrence >= 0)
                StartEvent(player, rule, occurrence);
            player.Send(CallbackDefine.SERVER_CUSTOMMSG_DYNAMIC_ACTIVITY,
                occurrence >= 0 ? ServerToCustom.SC_DYNAMIC_ACT_OPEN_ACTIVITY : ServerToCustom.SC_DYNAMIC_ACT_CLOSE_ACTIVITY,
                rule.Tab, rule.Id);
        }
        // Without a loaded scene, the red dots follow from OnSceneLoaded.
        if (player.HasLoadedScene)
        {
            SendList(player, BelongType.BELONG_TYPE_ALL);
            SendRedDots(player);
        }
    }

    /// <summary>
    /// The order matters. UpdateMeasure finds nothing until the Progress is stored, and it can only
    /// make awards claimable that already have a NotEarned row.
    /// </summary>
    private static void StartEvent(Player player, EventRule rule, int occurrence)
    {
        player.Notes<Parts>().Events[rule.Id] = new Progress { Time = occurrence };
        AddAwardStates(player, rule);
        if (s_measures.ContainsKey((DynamicActType)rule.Id))
            UpdateMeasure(player, (DynamicActType)rule.Id);
    }

    /// <summary>
    /// Adds only the missing rows, so it can be repeated during an event without losing what was
    /// earned or claimed.
    /// </summary>
    private static void AddAwardStates(Player player, EventRule rule)
    {
        foreach (EventAward award in rule.Awards.Where(award => StateOf(player, rule, award) is null))
            SetState(player, rule, award.Id, State.NotEarned);
    }

    /// <summary>
    /// The player must have progress in the event, or the indexer throws. It is read directly
    /// because the event may already be off, and Find would then return null.
    /// </summary>
    private static void EndEvent(Player player, EventRule rule)
    {
        Progress progress = player.Notes<Parts>().Events[rule.Id];
        // The letter comes before the clean-up, since the filter reads the award rows. The filter
        // also takes stock as it runs, so going through the sequence twice would take it twice; a
        // limited award that has run out is left out.
        Letters.SendUncollected(player, "letter_event",
            rule.Awards
                .Where(award => StateOf(player, rule, award) == State.Claimable && TryTakeFromStock(player.World, rule, award, progress))
                .Select(static award => award.Items));
        player.Notes<Parts>().Events.Remove(rule.Id);
        // Goes backwards because removing a row moves the later ones up.
        for (int row = AwardStates(player).Count - 1; row >= 0; row--)
        {
            if (AwardStates(player).Get<int>(row, 0) == rule.Id)
                AwardStates(player).RemoveAt(row);
        }
    }

    /// <summary>
    /// The columns are the event's id, the award's id, the state and the time when the row was
    /// added.
    /// </summary>
    private static Record AwardStates(Player player) => player.Record(DataViewRecordNameDefine.DynamicActivityRecordName);

    /// <summary>
    /// Returns -1 if there is no such row, since 0 is a valid one.
    /// </summary>
    private static int RowOf(Player player, EventRule rule, int award)
        => Enumerable.Range(0, AwardStates(player).Count)
            .FirstOrDefault(row => AwardStates(player).Get<int>(row, 0) == rule.Id && AwardStates(player).Get<int>(row, 1) == award, -1);

    private static State? StateOf(Player player, EventRule rule, EventAward award)
        => RowOf(player, rule, award.Id) is >= 0 and var row ? (State)AwardStates(player).Get<int>(row, StateColumn) : null;

    /// <summary>
    /// A change of state leaves the time in the row as it was.
    /// </summary>
    private static void SetState(Player player, EventRule rule, int award, State state)
    {
        if (RowOf(player, rule, award) is >= 0 and var row)
            AwardStates(player).Set(row, StateColumn, (int)state);
        else
            AwardStates(player).Add(rule.Id, award, (int)state, player.World.UnixTime);
    }

    /// <summary>The event, or null while it is off.</summary>
    private static EventRule? Find(GameWorld world, int id) =>
        world.Rules.Get<EventRules>().Find(id) is { } rule && OccurrenceOf(world, rule) >= 0 ? rule : null;

    /// <summary>
    /// Needs both an event that is on and the player's progress. It doesn't compare the
    /// occurrences; RefreshEvents keeps the progress current.
    /// </summary>
    private static (EventRule Rule, Progress Progress)? Find(Player player, int id)
        => Find(player.World, id) is { } rule && player.Notes<Parts>().Events.GetValueOrDefault(id) is { } progress
            ? (rule, progress)
            : null;

    /// <summary>Shows the player a notice if the event isn't on.</summary>
    private static (EventRule Rule, Progress Progress)? FindOrNotify(Player player, int id)
    {
        var found = Find(player, id);
        if (found is null)
            Notices.Show(player, "event_over");
        return found;
    }

    /// <summary>A number that identifies the event's current occurrence; below 0 while the event is off.</summary>
    internal static int OccurrenceOf(GameWorld world, EventRule rule)
    {
        DateOnly today = DateOnly.FromDateTime(world.Now.DateTime);
        bool isScheduled = rule.IsOn(today);
        // A switch overrules the table in both directions. A daily event changes its number each
        // day. One that is always on, or that only the console keeps on, has 0. Others use the
        // first day of their period: for "days 0,6", Saturday 739002 and Sunday 739003 both give
        // 739002, so the weekend is one occurrence.
        return !world.Notes<Switches>().Events.GetValueOrDefault(rule.Id, isScheduled) ? -1
            : rule.IsDaily ? today.DayNumber
            : !isScheduled || rule.When == "always" ? 0
            : rule.PeriodAround(today).First.DayNumber;
    }

    private static string SwitchEvent(Player player, string[] words)
    {
        int id = int.Parse(words[0], CultureInfo.InvariantCulture);
        GameWorld world = player.World;
        // The schedules of the operating events can be switched by the same command, so their ids
        // are searched too.
        EventRule[] rules =
            [.. world.Rules.Get<EventRules>().GetAll(), .. world.Rules.Get<OperatingRules>().GetAll().Select(static rule => rule.Schedule)];
        if (Array.Find(rules, rule => rule.Id == id) is not { } rule)
            return $"There is no event {id}. There are {string.Join(", ", rules.Select(static rule => rule.Id))}.";
        // Removing the entry is all that "auto" needs. Any other word than "on" switches the event
        // off.
        world.Notes<Switches>().Events.Remove(id);
        if (words[1] != "auto")
            world.Notes<Switches>().Events[id] = words[1] == "on";
        // Everything below works out the occurrence from the switch, so it must be stored by now.
        // Settling here sends the awards of a ranking at once when the console ends its event.
        SettleRanks(world);
        OperatingEvents.SwitchEvents(world);
        foreach (Player other in world.Players)
        {
            RefreshEvents(other);
            WeeklyScores.UpdateSwitch(other);
        }
        return $"Event {id} is {(OccurrenceOf(world, rule) >= 0 ? "on" : "off")}.";
    }

    private static void Send(Player player, ServerToCustom message, params object[] values) =>
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_DYNAMIC_ACTIVITY, [message, .. values]);

    private static void SendList(Player player, BelongType tab)
    {
        EventRule[] rules = [.. player.World.Rules.Get<EventRules>().GetAll()
            .Where(rule => (tab == BelongType.BELONG_TYPE_ALL || rule.Tab == tab) && OccurrenceOf(player.World, rule) >= 0)];
        // The number of events comes first, then five values for each.
        Send(player, ServerToCustom.SC_DYNAMIC_ACT_LIST,
            [rules.Length, .. rules.SelectMany(static rule => (object[])[rule.Id, new WideStr(rule.Title), 0, 0, rule.Tab])]);
    }

    private static void SendInfo(Player player, int id)
    {
        if (Find(player, id) is not var (rule, progress))
            return;
        (DateOnly first, DateOnly last) = rule.PeriodAround(DateOnly.FromDateTime(player.World.Now.DateTime));
        // The text's key and the count, joined by a comma, such as "key,12"; empty for an event
        // without a progress text.
        string progressText = rule.Progress.Length > 0 ? $"{rule.Progress},{progress.Count}" : "";
        Send(player, ServerToCustom.SC_DYNAMIC_ACT_INFO, id, 0, rule.Tab, rule.Ranks.Length > 0 ? 1 : 0, 1,
            new WideStr(rule.Title), new WideStr(rule.Text),
            first.Year, first.Month, first.Day, 0, 0, last.Year, last.Month, last.Day, 23, 59, new WideStr(progressText));
    }

    private static void SendAwardsOrGoods(Player player, int id)
    {
        if (Find(player, id) is not var (rule, progress))
            return;
        // Goods go out with the full price and the discount apart, while Buy charges the Cost. An
        // award without a limit shows 0 as both its total and its remaining stock, because nothing
        // is counted for it.
        if (s_shopEvents.Contains(id))
            Send(player, ServerToCustom.SC_DYNAMIC_ACT_REV_SHOP_INFO, [id, rule.Goods.Count, .. rule.Goods.SelectMany(good =>
                (object[])[good.Id, good.Items, good.Price, (int)Currency.BindGold, good.Limit, good.Discount, new WideStr(good.Title),
                    progress.Bought.GetValueOrDefault(good.Id)])]);
        else
            Send(player, ServerToCustom.SC_DYNAMIC_ACT_SUB_INFO, [id, rule.Awards.Count, .. rule.Awards.SelectMany(award =>
                (object[])[award.Id, new WideStr(award.Title), award.Need, 0, award.Items, award.Total,
                    RemainingStock(player.World, rule, award, progress)])]);
    }

    /// <summary>How many of a limited award are left.</summary>
    private static int RemainingStock(GameWorld world, EventRule rule, EventAward award, Progress progress) =>
        award.Total - world.Notes<Switches>().Given.GetValueOrDefault(KeyOf(rule, award, progress));

    /// <summary>Each scheduled occurrence of an event has its own stock of limited awards.</summary>
    private static string KeyOf(EventRule rule, EventAward award, Progress progress) =>
        progress.Time == 0 ? $"{rule.Id}_{award.Id}" : $"{rule.Id}_{award.Id}_{progress.Time}";

    /// <summary>
    /// Counts one piece as given, in the stock that all players share. With a Total of 5 and 3
    /// given, 2 remain and 5 - 2 + 1 = 4 is stored; at 0 remaining nothing is written and the
    /// result is false.
    /// </summary>
    private static bool TryTakeFromStock(GameWorld world, EventRule rule, EventAward award, Progress progress)
    {
        if (award.Total == 0)
            return true;
        int remaining = RemainingStock(world, rule, award, progress);
        if (remaining > 0)
            world.Notes<Switches>().Given[KeyOf(rule, award, progress)] = award.Total - remaining + 1;
        return remaining > 0;
    }

    private static void ClaimAward(Player player, int id, int awardId)
    {
        // Taking from the stock comes last because it is the only check that changes something: a
        // player whose bag has no room uses up no limited award.
        if (FindOrNotify(player, id) is not var (rule, progress) || rule.Awards.Find(award => award.Id == awardId) is not { } award
            || StateOf(player, rule, award) != State.Claimable
            || !Bag.CanGive(player, award.Items) || !TryTakeFromStock(player.World, rule, award, progress))
            return;
        SetState(player, rule, awardId, State.Claimed);
        Bag.Give(player, award.Items);
        Send(player, ServerToCustom.SC_DYNAMIC_ACT_GET_AWARD, id, awardId, 1);
        SendRedDots(player);
    }

    private static void Buy(Player player, int id, int goodId, int count)
    {
        // With a Limit of 5 and 3 bought, 2 more are allowed and 3 are refused. Subtracting from
        // the limit, rather than adding to the count, keeps a huge count from overflowing.
        if (FindOrNotify(player, id) is not var (rule, progress) || rule.Goods.Find(good => good.Id == goodId) is not { } good
            || count < 1 || count > good.Limit - progress.Bought.GetValueOrDefault(goodId))
            return;
        string goods = Awards.Multiply(good.Items, count);
        // Payment comes after the check for room, so nobody pays for goods that don't fit. The
        // cast makes the product a long, which an int could overflow.
        if (!Bag.CanGive(player, goods) || !Purse.PayGold(player, (long)good.Cost * count))
            return;
        progress.Bought[goodId] = progress.Bought.GetValueOrDefault(goodId) + count;
        Bag.Give(player, goods);
        Send(player, ServerToCustom.SC_DYNAMIC_ACT_BUY_SUCCESS, goodId, progress.Bought[goodId]);
    }

    private static void SendRedDots(Player player)
    {
        foreach (var (tab, dot) in s_redDots)
        {
            // Goes by the award rows alone and doesn't ask whether the event is on; EndEvent
            // removes the rows of those that are over. The result is sent even if it is false.
            bool hasClaimable = player.World.Rules.Get<EventRules>().GetAll()
                .Any(rule => rule.Tab == tab && rule.Awards.Exists(award => StateOf(player, rule, award) == State.Claimable));
            player.Send(CallbackDefine.SERVER_CUSTOMMSG_NEW_NOTIFY, dot, hasClaimable);
        }
    }
}
