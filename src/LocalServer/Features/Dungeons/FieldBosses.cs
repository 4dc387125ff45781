using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features.Dungeons;

/// <summary>Tells when the bosses out in the world are there, and how far one has grown: whoever is beaten comes back stronger.</summary>
internal sealed class FieldBosses : IFeature
{
    private const int InField = 5;
    private const int All = 1, Grown = 2, One = 3;

    /// <summary>Who is back so soon isn't announced.</summary>
    private const int Rare = 300;
    private const int KillsForLevel = 3;
    private const int MostLevel = 3;

    /// <summary>Who has him down while he keeps open house has done the evening's activity.</summary>
    private const string EveningHost = "bandit_chief";

    private sealed class Deaths
    {
        public Dictionary<string, long> Returns { get; } = [];

        public Dictionary<string, int> Kills { get; } = [];
    }

    public void Register(FeatureTable features)
    {
        features.OnKill(Note);
        features.OnKill(static (player, monster) =>
        {
            if (BossOf(monster)?.ID == EveningHost && Hours.IsOpen(player.World, ActivityKind.DAILY_ACTIVITY_TYPE_OUTBOSS))
                Days.Done(player, ActivityKind.DAILY_ACTIVITY_TYPE_OUTBOSS);
        }, isForAll: true);

        // With the server all come back at once.
        features.OnStart(static world => world.Notes<Deaths>().Returns.Clear());
        features.On(CustomHeader.CLIENT_CUSTOMMSG_QUERY_BOSS_INFO, static (player, _) =>
        {
            BossClient[] bosses = [.. Shown(player.World)];
            player.Send(CallbackDefine.SERVER_CUSTOMMSG_BOSS_INFO,
                [All, bosses.Length, .. bosses.SelectMany(boss => (object[])[boss.ID, SecondsUntil(player.World, boss.Name), 0])]);
        });
        features.On(CustomHeader.CLIENT_CUSTOMMSG_QUERY_GROW_BOSS, static (player, request) =>
        {
            string boss = request.Text();
            player.Send(CallbackDefine.SERVER_CUSTOMMSG_BOSS_INFO, Grown, boss, StageOf(player.World, boss));
        });
    }

    /// <summary>How far he has grown, from 1 on.</summary>
    public static int StageOf(GameWorld world, string boss) =>
        Math.Min(MostLevel, 1 + (world.Notes<Deaths>().Kills.GetValueOrDefault(boss) / KillsForLevel));

    /// <summary>He has been beaten once more.</summary>
    public static void Count(GameWorld world, string boss)
    {
        Dictionary<string, int> kills = world.Notes<Deaths>().Kills;
        kills[boss] = kills.GetValueOrDefault(boss) + 1;
    }

    private static long SecondsUntil(GameWorld world, string boss) =>
        Math.Max(0, world.Notes<Deaths>().Returns.GetValueOrDefault(boss) - world.Seconds);

    /// <summary>Those of the field, and once more whom somebody shows with a quest: by then the name tells who he is.</summary>
    private static IEnumerable<BossClient> Shown(GameWorld world) =>
        world.Tables.Get<BossClientData>().GetAll().Where(static boss => boss.Type == InField || boss.TaskID > 0);

    /// <summary>Which of them a monster is; null for all others, and for the same one in a dungeon.</summary>
    private static BossClient? BossOf(Monster monster) =>
        monster.Scene is { Run: null } scene && monster.World.Tables.Get<BossClientData>().Find(monster.Row.Id) is { Type: InField } boss
            && boss.SceneID == scene.Number ? boss : null;

    private static void Note(Player player, Monster monster)
    {
        GameWorld world = player.World;
        if (BossOf(monster) is not { } boss)
            return;
        Deaths deaths = world.Notes<Deaths>();
        deaths.Returns[boss.ID] = world.Seconds + (long)monster.Row.Return;
        Count(world, boss.ID);
        Tell(world, (int)monster.Row.Return);
        world.After(TimeSpan.FromSeconds(monster.Row.Return), () =>
        {
            Tell(world, 0);
            foreach (Player one in monster.Row.Return >= Rare ? world.Players : [])
                one.Send(CallbackDefine.SERVER_CUSTOMMSG_BOSS_BORN, boss.ID, boss.SceneID);
        });

        void Tell(GameWorld world, int seconds)
        {
            foreach (BossClient row in Shown(world).Where(row => row.Name == boss.ID))
            {
                foreach (Player one in world.Players)
                    one.Send(CallbackDefine.SERVER_CUSTOMMSG_BOSS_INFO, One, row.ID, seconds);
            }
        }
    }
}
