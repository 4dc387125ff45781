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
/// Events by the table <see cref="OperatingRules"/>. Each has records of its own, whose names clients learn with the list.
/// </summary>
public sealed class OperatingEvents : IFeature
{
    private const int Done = (int)EmActivityExResult.EM_ACTIVITY_EX_RESULT_SUCEED;
    private const int Waits = 0, Taken = 1;

    /// <summary>Which events go on, each with its first day.</summary>
    private sealed class Season
    {
        public Dictionary<int, int> On { get; } = [];
    }

    /// <summary>In which events a player takes part, and what he had done before each.</summary>
    private sealed class Parts
    {
        public Dictionary<int, Part> Events { get; } = [];
    }

    private sealed class Part
    {
        public int Time { get; set; }
        public Dictionary<string, int> Before { get; set; } = [];
    }

    public void Register(FeatureTable features)
    {
        features.OnArriving(Look);
        features.OnStart(static world =>
        {
            world.EveryDay(TimeOnly.MinValue, () => GoOn(world));
            world.Every(TimeSpan.FromSeconds(1), () =>
            {
                foreach (Player player in world.Players.Where(static player => player.IsPlayed))
                    Look(player);
                return true;
            });
        });

        void On(C2S_OperateActivity about, Action<Player, OperatingRule, Request> answer) =>
            features.On(CustomHeader.CLIENT_CUSTOMMSG_DYNAMIC_ACTIVITY_EX, about, (player, request) =>
            {
                if (Find(player.World, request.Int()) is { } rule)
                    answer(player, rule, request);
            });
        features.On(CustomHeader.CLIENT_CUSTOMMSG_DYNAMIC_ACTIVITY_EX, C2S_OperateActivity.MSG_CS_DYNAMIC_ACT_EX_LIST,
            static (player, _) => List(player));
        On(C2S_OperateActivity.MSG_CS_DYNAMIC_ACT_EX_INFO, static (player, rule, _) => Describe(player, rule));
        On(C2S_OperateActivity.MSG_CS_DYNAMIC_ACT_EX_DETAIL,
            static (player, rule, _) => Tell(player, S2C_OperateActivity.MSG_SC_DYNAMIC_ACT_EX_DETAIL,
                [Done, rule.Id, rule.Goals.Count, .. rule.Goals.SelectMany(static goal =>
                    (object[])[goal.Id, "", goal.Items, goal.Targets.Count,
                        .. goal.Targets.SelectMany(static target => (object[])[target.Text, target.Need])])]));
        On(C2S_OperateActivity.MSG_CS_DYNAMIC_ACT_EX_GET_AWARD, static (player, rule, request) => Take(player, rule, request.Int()));
        On(C2S_OperateActivity.MSG_CS_DYNAMIC_ACT_EX_GET_MYSELF_RANK, (player, rule, _) =>
            Tell(player, S2C_OperateActivity.MSG_SC_DYNAMIC_ACT_EX_GET_MYSELF_RANK, rule.Id, features.Ranks.PlaceOf(player, rule.Ranks)));
    }

    private static IEnumerable<OperatingRule> All(GameWorld world) => world.Rules.Get<OperatingRules>().GetAll();

    /// <summary>The event, if it goes on.</summary>
    private static OperatingRule? Find(GameWorld world, int id) =>
        world.Notes<Season>().On.ContainsKey(id) ? world.Rules.Get<OperatingRules>().Find(id) : null;

    private static void Tell(Player player, S2C_OperateActivity about, params object[] values) =>
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_DYNAMIC_ACTIVITY_EX, [about, .. values]);

    private static Record Running(Player player, int id) => player.Record($"event_{id}_ongoing");

    private static Record Finished(Player player, int id) => player.Record($"event_{id}_completed");

    private static int RowOf(Record goals, int goal) => goals.Find(1, goal);

    /// <summary>Begins and ends events with their days.</summary>
    public static void GoOn(GameWorld world)
    {
        Dictionary<int, int> on = world.Notes<Season>().On;
        foreach (OperatingRule rule in All(world))
        {
            int time = Events.TimeOf(world, rule.Days);
            if (on.GetValueOrDefault(rule.Id, -1) == time)
                continue;
            if (on.Remove(rule.Id))
            {
                foreach (var (role, award) in world.Features.Ranks.Of(world, rule.Ranks).Zip(rule.Places))
                    Letters.Send(role, "letter_event", awards: award);
            }
            if (time >= 0)
                on[rule.Id] = time;
            foreach (Player player in world.Players)
                Tell(player,
                    time >= 0 ? S2C_OperateActivity.MSG_SC_DYNAMIC_ACT_EX_OPENED : S2C_OperateActivity.MSG_SC_DYNAMIC_ACT_EX_CLOSED,
                    rule.Id);
        }
    }

    /// <summary>Sees how far he has come.</summary>
    private static void Look(Player player)
    {
        Dictionary<int, Part> parts = player.Notes<Parts>().Events;
        Dictionary<int, int> on = player.World.Notes<Season>().On;
        foreach (OperatingRule rule in All(player.World))
        {
            int time = on.GetValueOrDefault(rule.Id, -1);
            if (parts.GetValueOrDefault(rule.Id) is { } old && old.Time != time)
                End(player, rule);
            if (time < 0)
                continue;
            if (!parts.TryGetValue(rule.Id, out Part? part))
                parts.Add(rule.Id, part = Begin(player, rule, time));
            foreach (OperatingGoal goal in rule.Goals.Where(goal => RowOf(Finished(player, rule.Id), goal.Id) < 0))
                Count(player, rule, goal, part);
        }
    }

    private static Part Begin(Player player, OperatingRule rule, int time)
    {
        foreach (OperatingGoal goal in rule.Goals)
            Running(player, rule.Id).Add(rule.Id, goal.Id, 0, Each(new int[goal.Targets.Count]));
        return new Part
        {
            Time = time,
            Before = rule.Goals.SelectMany(static goal => goal.Targets)
                .Where(static target => target.IsNew)
                .Select(static target => target.What).Distinct()
                .ToDictionary(static what => what, what => Achievements.CountOf(player, what)),
        };
    }

    /// <summary>How far each target is, for aims with several.</summary>
    private static string Each(int[] done) =>
        done.Length < 2 ? "" : JsonSerializer.Serialize(done.Index().ToDictionary(static one => $"{one.Index}", static one => one.Item));

    private static void End(Player player, OperatingRule rule)
    {
        player.Notes<Parts>().Events.Remove(rule.Id);
        Letters.SendLeft(player, "letter_event",
            rule.Goals.Where(goal => StateOf(player, rule, goal.Id) == Waits).Select(static goal => goal.Items));
        Running(player, rule.Id).Clear();
        Finished(player, rule.Id).Clear();
    }

    private static void Count(Player player, OperatingRule rule, OperatingGoal goal, Part part)
    {
        int[] done = [.. goal.Targets.Select(
            target => Math.Clamp(Achievements.CountOf(player, target.What) - part.Before.GetValueOrDefault(target.What), 0, target.Need))];
        Record running = Running(player, rule.Id);
        int row = RowOf(running, goal.Id);
        if (row >= 0 && running.Get<int>(row, 2) != done.Sum())
        {
            running.Set(row, 2, done.Sum());
            running.Set(row, 3, Each(done));
        }
        if (done.Zip(goal.Targets).All(static one => one.First >= one.Second.Need))
            Finished(player, rule.Id).Add(rule.Id, goal.Id, Waits);
    }

    private static int? StateOf(Player player, OperatingRule rule, int goal)
        => Finished(player, rule.Id) is var finished && RowOf(finished, goal) is >= 0 and var row ? finished.Get<int>(row, 2) : null;

    private static void List(Player player)
    {
        OperatingRule[] rules = [.. All(player.World).Where(rule => Find(player.World, rule.Id) is not null)];
        Tell(player, S2C_OperateActivity.MSG_SC_DYNAMIC_ACT_EX_LIST,
            [rules.Length, .. rules
                .SelectMany(static (rule, index) => (object[])[rule.Id, new WideStr(rule.Title), rule.Kind, index, $"event_{rule.Id}"])]);
    }

    private static void Describe(Player player, OperatingRule rule)
    {
        (DateOnly first, DateOnly last) = rule.Days.Around(DateOnly.FromDateTime(player.World.Now.DateTime));
        Tell(player, S2C_OperateActivity.MSG_SC_DYNAMIC_ACT_EX_INFO, Done, rule.Id, new WideStr(rule.Title), new WideStr(rule.Text), "",
            rule.Kind, 1, 0, SecondsOf(first), SecondsOf(last));

        long SecondsOf(DateOnly day) =>
            new DateTimeOffset(day.ToDateTime(new TimeOnly(12, 0)), player.World.Now.Offset).ToUnixTimeSeconds();
    }

    private static void Take(Player player, OperatingRule rule, int id)
    {
        if (rule.Goals.Find(goal => goal.Id == id) is not { } goal || StateOf(player, rule, id) != Waits
            || !Awards.TryGive(player, goal.Items))
            return;
        Finished(player, rule.Id).Set(RowOf(Finished(player, rule.Id), id), 2, Taken);
        Tell(player, S2C_OperateActivity.MSG_SC_DYNAMIC_ACT_EX_GET_AWARD, Done, rule.Id, id);
    }
}
