using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features.Dungeons;

/// <summary>
/// Shows when the field bosses are there. Also counts the kills of bosses, which raise their stage. Of all bosses, only the leaders in the
/// border battle get stronger with their stage.
/// </summary>
internal sealed class FieldBosses : IFeature
{
    /// <summary>The <see cref="BossClient.Type"/> of field bosses.</summary>
    private const int FieldType = 5;

    /// <summary>The sub-messages of <see cref="CallbackDefine.SERVER_CUSTOMMSG_BOSS_INFO"/>.</summary>
    private const int AllBosses = 1, BossStage = 2, SingleBoss = 3;

    /// <summary>Bosses who return sooner aren't announced.</summary>
    private const int MinAnnouncedSeconds = 300;
    private const int KillsPerStage = 3;
    private const int MaxStage = 3;

    /// <summary>Killing this boss during the hours of its activity counts for the activity.</summary>
    private const string EveningBoss = "bandit_chief";

    private sealed class Deaths
    {
        public Dictionary<string, long> Returns { get; } = [];

        public Dictionary<string, int> Kills { get; } = [];
    }

    public void Register(FeatureTable features)
    {
        features.OnMonsterKilled(ScheduleReturn);
        features.OnMonsterKilled(static (player, monster) =>
        {
            if (BossOf(monster)?.ID == EveningBoss && ActivityHours.IsOpen(player.World, ActivityKind.DAILY_ACTIVITY_TYPE_OUTBOSS))
                DailyProgress.CountActivity(player, ActivityKind.DAILY_ACTIVITY_TYPE_OUTBOSS);
        }, includesHelpers: true);

        // All bosses are there when the server starts.
        features.OnStart(static world => world.Notes<Deaths>().Returns.Clear());
        features.On(CustomHeader.CLIENT_CUSTOMMSG_QUERY_BOSS_INFO, static (player, _) =>
        {
            BossClient[] bosses = [.. ShownRows(player.World)];
            player.Send(CallbackDefine.SERVER_CUSTOMMSG_BOSS_INFO,
                [AllBosses, bosses.Length, .. bosses.SelectMany(boss =>
                    (object[])[boss.ID, SecondsUntilReturn(player.World, boss.Name), 0])]);
        });
        features.On(CustomHeader.CLIENT_CUSTOMMSG_QUERY_GROW_BOSS, static (player, request) =>
        {
            string boss = request.Text();
            player.Send(CallbackDefine.SERVER_CUSTOMMSG_BOSS_INFO, BossStage, boss, StageOf(player.World, boss));
        });
    }

    /// <summary>The stage of a boss, from 1.</summary>
    public static int StageOf(GameWorld world, string boss) =>
        Math.Min(MaxStage, 1 + (world.Notes<Deaths>().Kills.GetValueOrDefault(boss) / KillsPerStage));

    /// <summary>Counts a kill, which may raise the boss's stage.</summary>
    public static void CountKill(GameWorld world, string boss)
    {
        Dictionary<string, int> kills = world.Notes<Deaths>().Kills;
        kills[boss] = kills.GetValueOrDefault(boss) + 1;
    }

    private static long SecondsUntilReturn(GameWorld world, string boss) =>
        Math.Max(0, world.Notes<Deaths>().Returns.GetValueOrDefault(boss) - world.UnixTime);

    /// <summary>
    /// The rows of field bosses, and further rows for quests about a boss. In all of them, Name holds the id of the boss.
    /// </summary>
    private static IEnumerable<BossClient> ShownRows(GameWorld world) =>
        world.Tables.Get<BossClientData>().GetAll().Where(static boss => boss.Type == FieldType || boss.TaskID > 0);

    /// <summary>The field boss that a monster is; null for other monsters, and for the same boss in a dungeon.</summary>
    private static BossClient? BossOf(Monster monster) =>
        monster.Scene is { Run: null } scene && monster.World.Tables.Get<BossClientData>().Find(monster.Row.Id) is { Type: FieldType } boss
            && boss.SceneID == scene.Number ? boss : null;

    private static void ScheduleReturn(Player player, Monster monster)
    {
        GameWorld world = player.World;
        if (BossOf(monster) is not { } boss)
            return;
        Deaths deaths = world.Notes<Deaths>();
        deaths.Returns[boss.ID] = world.UnixTime + (long)monster.Row.Return;
        CountKill(world, boss.ID);
        Send(world, (int)monster.Row.Return);
        world.After(TimeSpan.FromSeconds(monster.Row.Return), () =>
        {
            Send(world, 0);
            foreach (Player receiver in monster.Row.Return >= MinAnnouncedSeconds ? world.Players : [])
                receiver.Send(CallbackDefine.SERVER_CUSTOMMSG_BOSS_BORN, boss.ID, boss.SceneID);
        });

        void Send(GameWorld world, int seconds)
        {
            foreach (BossClient row in ShownRows(world).Where(row => row.Name == boss.ID))
            {
                foreach (Player receiver in world.Players)
                    receiver.Send(CallbackDefine.SERVER_CUSTOMMSG_BOSS_INFO, SingleBoss, row.ID, seconds);
            }
        }
    }
}
