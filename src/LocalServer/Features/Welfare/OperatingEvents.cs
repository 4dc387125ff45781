/*
 * Runs scheduled events with goals and rankings, from their opening to the letters for awards that
 * weren't collected. SwitchEvents compares each schedule with the world's Season and opens or
 * closes the event there. UpdateProgress then brings a player in line with Season, when he enters
 * and once a second while he is online. His progress lies in his notes, his running and finished
 * goals in two records for each event. Requests only read this state, except that a claim marks a
 * finished goal as claimed.
 */
using System.Linq;
using System.Text.Json;
using Orrin.Data.Protocol;
using Orrin.Framework.Values;
using Orrin.LocalServer.Features.Fame;
using Orrin.LocalServer.Features.Social;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features.Welfare;

/// <summary>
/// Events of the table <see cref="OperatingRules"/>. Each event has records of its own. The list of events tells clients how the names of
/// these records begin.
/// </summary>
public sealed class OperatingEvents : IFeature
{
    private const int Succeeded = (int)EmActivityExResult.EM_ACTIVITY_EX_RESULT_SUCEED;
    private const int Claimable = 0, Claimed = 1;

    /// <summary>The running events, each with its occurrence.</summary>
    private sealed class Season
    {
        public Dictionary<int, int> On { get; } = [];
    }

    /// <summary>The player's progress in each running event, with the counts from before it.</summary>
    private sealed class Parts
    {
        public Dictionary<int, Progress> Events { get; } = [];
    }

    private sealed class Progress
    {
        /// <summary>
        /// The occurrence in which this progress began. If Season has another one, the progress is
        /// out of date.
        /// </summary>
        public int Time { get; set; }
        /// <summary>
        /// Counts at the start, only for targets with IsNew. Other targets have no entry and so
        /// count from 0.
        /// </summary>
        public Dictionary<string, int> Before { get; set; } = [];
    }

    public void Register(FeatureTable features)
    {
        features.OnEntering(UpdateProgress);
        features.OnStart(static world =>
        {
            world.EveryDay(TimeOnly.MinValue, () => SwitchEvents(world));
            world.Every(TimeSpan.FromSeconds(1), () =>
            {
                foreach (Player player in world.Players.Where(static player => player.IsOnline))
                    UpdateProgress(player);
                return true;
            });
        });

        void On(C2S_OperateActivity message, Action<Player, OperatingRule, Request> handler) =>
            features.On(CustomHeader.CLIENT_CUSTOMMSG_DYNAMIC_ACTIVITY_EX, message, (player, request) =>
            {
                // The event's id is read here, so handlers go on with the second number of the
                // request. A request for an event that is off gets no answer.
                if (Find(player.World, request.Int()) is { } rule)
                    handler(player, rule, request);
            });
        features.On(CustomHeader.CLIENT_CUSTOMMSG_DYNAMIC_ACTIVITY_EX, C2S_OperateActivity.MSG_CS_DYNAMIC_ACT_EX_LIST,
            static (player, _) => SendList(player));
        On(C2S_OperateActivity.MSG_CS_DYNAMIC_ACT_EX_INFO, static (player, rule, _) => SendInfo(player, rule));
        On(C2S_OperateActivity.MSG_CS_DYNAMIC_ACT_EX_DETAIL,
            static (player, rule, _) => Send(player, S2C_OperateActivity.MSG_SC_DYNAMIC_ACT_EX_DETAIL,
                [Succeeded, rule.Id, rule.Goals.Count, .. rule.Goals.SelectMany(static goal =>
                    (object[])[goal.Id, "", goal.Items, goal.Targets.Count,
                        .. goal.Targets.SelectMany(static target => (object[])[target.Text, target.Need])])]));
        On(C2S_OperateActivity.MSG_CS_DYNAMIC_ACT_EX_GET_AWARD, static (player, rule, request) => ClaimAward(player, rule, request.Int()));
        On(C2S_OperateActivity.MSG_CS_DYNAMIC_ACT_EX_GET_MYSELF_RANK, (player, rule, _) =>
            Send(player, S2C_OperateActivity.MSG_SC_DYNAMIC_ACT_EX_GET_MYSELF_RANK, rule.Id, features.Rankings.RankOf(player, rule.Ranks)));
    }

    private static IEnumerable<OperatingRule> AllRules(GameWorld world) => world.Rules.Get<OperatingRules>().GetAll();

    /// <summary>The event, or null while it is off.</summary>
    private static OperatingRule? Find(GameWorld world, int id) =>
        world.Notes<Season>().On.ContainsKey(id) ? world.Rules.Get<OperatingRules>().Find(id) : null;

    private static void Send(Player player, S2C_OperateActivity message, params object[] values) =>
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_DYNAMIC_ACTIVITY_EX, [message, .. values]);

    private static Record RunningGoals(Player player, int id) => player.Record($"event_{id}_ongoing");

    private static Record FinishedGoals(Player player, int id) => player.Record($"event_{id}_completed");

    private static int RowOf(Record goals, int goal) => goals.Find(1, goal);

    /// <summary>Starts and ends events by their days. At the end, the best of an event's ranking get their awards by letter.</summary>
    public static void SwitchEvents(GameWorld world)
    {
        Dictionary<int, int> occurrences = world.Notes<Season>().On;
        foreach (OperatingRule rule in AllRules(world))
        {
            int occurrence = Events.OccurrenceOf(world, rule.Schedule);
            // A missing event is read as -1, so a result of -1 changes nothing for it. A step from
            // occurrence 3 straight to 4 runs both parts below: the old ranking gets its awards,
            // then the new occurrence is stored, and clients are only told that the event opened.
            if (occurrences.GetValueOrDefault(rule.Id, -1) == occurrence)
                continue;
            if (occurrences.Remove(rule.Id))
            {
                // Zip stops at the shorter side: with three places and ten ranked roles, the first
                // three get letters.
                foreach (var (role, award) in world.Features.Rankings.RolesIn(world, rule.Ranks).Zip(rule.Places))
                    Letters.Send(role, "letter_event", awards: award);
            }
            if (occurrence >= 0)
                occurrences[rule.Id] = occurrence;
            foreach (Player player in world.Players)
                Send(player,
                    occurrence >= 0 ? S2C_OperateActivity.MSG_SC_DYNAMIC_ACT_EX_OPENED : S2C_OperateActivity.MSG_SC_DYNAMIC_ACT_EX_CLOSED,
                    rule.Id);
        }
    }

    /// <summary>Starts and ends the player's events, and updates their goals.</summary>
    private static void UpdateProgress(Player player)
    {
        Dictionary<int, Progress> allProgress = player.Notes<Parts>().Events;
        Dictionary<int, int> occurrences = player.World.Notes<Season>().On;
        foreach (OperatingRule rule in AllRules(player.World))
        {
            int occurrence = occurrences.GetValueOrDefault(rule.Id, -1);
            // An event that is off gives -1, which no stored progress has, so it ends here too.
            // EndEvent removes the progress, and if another occurrence is already running, it
            // starts further down in the same pass.
            if (allProgress.GetValueOrDefault(rule.Id) is { } old && old.Time != occurrence)
                EndEvent(player, rule);
            if (occurrence < 0)
                continue;
            if (!allProgress.TryGetValue(rule.Id, out Progress? progress))
                allProgress.Add(rule.Id, progress = StartEvent(player, rule, occurrence));
            // Finished goals are left out, so they stay finished if a count falls later, and
            // aren't added twice.
            foreach (OperatingGoal goal in rule.Goals.Where(goal => RowOf(FinishedGoals(player, rule.Id), goal.Id) < 0))
                UpdateGoal(player, rule, goal, progress);
        }
    }

    private static Progress StartEvent(Player player, OperatingRule rule, int occurrence)
    {
        // The columns are event id, goal id, sum of the counts and the counts as JSON. RowOf
        // searches column 1 and UpdateGoal writes columns 2 and 3, so their order must stay.
        foreach (OperatingGoal goal in rule.Goals)
            RunningGoals(player, rule.Id).Add(rule.Id, goal.Id, 0, FormatCounts(new int[goal.Targets.Count]));
        return new Progress
        {
            Time = occurrence,
            Before = rule.Goals.SelectMany(static goal => goal.Targets)
                .Where(static target => target.IsNew)
                .Select(static target => target.What).Distinct()
                .ToDictionary(static what => what, what => Achievements.CountOf(player, what)),
        };
    }

    /// <summary>The count of each target as JSON; empty for goals with a single target.</summary>
    private static string FormatCounts(int[] counts) =>
        counts.Length < 2
            ? ""
            : JsonSerializer.Serialize(counts.Index().ToDictionary(static entry => $"{entry.Index}", static entry => entry.Item));

    private static void EndEvent(Player player, OperatingRule rule)
    {
        player.Notes<Parts>().Events.Remove(rule.Id);
        // The letter must come before the records are cleared, since StateOf reads from them which
        // awards are still claimable.
        Letters.SendUncollected(player, "letter_event",
            rule.Goals.Where(goal => StateOf(player, rule, goal.Id) == Claimable).Select(static goal => goal.Items));
        RunningGoals(player, rule.Id).Clear();
        FinishedGoals(player, rule.Id).Clear();
    }

    private static void UpdateGoal(Player player, OperatingRule rule, OperatingGoal goal, Progress progress)
    {
        // Progress since the start, kept between 0 and the need. With 40 before, 47 now and a need
        // of 10 this gives 7. At 55 it gives 10 and not 15, so a surplus in one target doesn't
        // raise the sum of the goal.
        int[] counts = [.. goal.Targets.Select(
            target => Math.Clamp(
                Achievements.CountOf(player, target.What) - progress.Before.GetValueOrDefault(target.What), 0, target.Need))];
        Record running = RunningGoals(player, rule.Id);
        int row = RowOf(running, goal.Id);
        if (row >= 0 && running.Get<int>(row, 2) != counts.Sum())
        {
            running.Set(row, 2, counts.Sum());
            running.Set(row, 3, FormatCounts(counts));
        }
        // Each target must be met by itself. A goal without targets is finished at once, since All
        // is true for an empty list.
        if (counts.Zip(goal.Targets).All(static pair => pair.First >= pair.Second.Need))
            FinishedGoals(player, rule.Id).Add(rule.Id, goal.Id, Claimable);
    }

    /// <summary>
    /// Gives Claimable or Claimed for a finished goal and null for any other. Null equals neither,
    /// so callers can compare without a check of their own.
    /// </summary>
    private static int? StateOf(Player player, OperatingRule rule, int goal)
        => FinishedGoals(player, rule.Id) is var finished && RowOf(finished, goal) is >= 0 and var row ? finished.Get<int>(row, 2) : null;

    private static void SendList(Player player)
    {
        // Only running events are listed, and the index counts just these. For event 7 the last
        // value is event_7, which the names of both its records begin with.
        OperatingRule[] rules = [.. AllRules(player.World).Where(rule => Find(player.World, rule.Id) is not null)];
        Send(player, S2C_OperateActivity.MSG_SC_DYNAMIC_ACT_EX_LIST,
            [rules.Length, .. rules
                .SelectMany(static (rule, index) => (object[])[rule.Id, new WideStr(rule.Title), rule.Kind, index, $"event_{rule.Id}"])]);
    }

    private static void SendInfo(Player player, OperatingRule rule)
    {
        (DateOnly first, DateOnly last) = rule.Schedule.PeriodAround(DateOnly.FromDateTime(player.World.Now.DateTime));
        Send(player, S2C_OperateActivity.MSG_SC_DYNAMIC_ACT_EX_INFO, Succeeded, rule.Id,
            new WideStr(rule.Title), new WideStr(rule.Text), "", rule.Kind, 1, 0, SecondsOf(first), SecondsOf(last));

        // Noon of the day at the world's current offset from UTC, so the end sent to clients is
        // noon of the last day.
        long SecondsOf(DateOnly day) =>
            new DateTimeOffset(day.ToDateTime(new TimeOnly(12, 0)), player.World.Now.Offset).ToUnixTimeSeconds();
    }

    private static void ClaimAward(Player player, OperatingRule rule, int id)
    {
        // TryGive stands last because it hands out the items, which may happen only for a
        // claimable goal. If it fails, the goal stays claimable and the client gets no answer.
        if (rule.Goals.Find(goal => goal.Id == id) is not { } goal || StateOf(player, rule, id) != Claimable
            || !Awards.TryGive(player, goal.Items))
            return;
        FinishedGoals(player, rule.Id).Set(RowOf(FinishedGoals(player, rule.Id), id), 2, Claimed);
        Send(player, S2C_OperateActivity.MSG_SC_DYNAMIC_ACT_EX_GET_AWARD, Succeeded, rule.Id, id);
    }
}
