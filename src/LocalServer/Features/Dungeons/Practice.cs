/*
 * Gives each entering player a new copy of the practice scene, held by a PracticeRun, while the
 * query and exit messages act only if the player is in such a run. A boss's index in _floors ties
 * the run together: _bosses maps each living boss to it, and _returns holds its return time under
 * it. A death moves the boss from the first state to the second and starts a timer that spawns it
 * again. Clients are only told that something changed, and get the actual states through
 * SendBosses.
 */
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features.Dungeons;

/// <summary>The practice grounds: three courts with a boss in each, who respawns.</summary>
internal sealed class Practice : IFeature
{
    private const int SceneId = 516;

    public void Register(FeatureTable features)
    {
        On(CS_PracticeSecret.CS_PRACTICE_SCENE_ENTER, static player =>
        {
            // The lowest level in the rules opens the grounds; Min throws if the table has no
            // rows.
            int minLevel = player.World.Tables.Get<PracticeSceneRuleData>().GetAll().Min(static rule => rule.MinLevel);
            // OpenCopy comes last, so a refused player leaves no unused scene behind.
            if (Refusals.HasLevel(player, minLevel) && Transfers.MayLeave(player) && player.World.OpenCopy(SceneId) is { } scene)
                new PracticeRun(player.World, scene).Enter(player);
        });
        On(CS_PracticeSecret.CS_PRACTICE_SCENE_QUERY_BOSS_STATE, static player => (player.Scene?.Run as PracticeRun)?.SendBosses(player));
        On(CS_PracticeSecret.CS_PRACTICE_SCENE_EXIT, static player =>
        {
            if (player.Scene?.Run is PracticeRun)
                player.ReturnFromRun();
        });

        void On(CS_PracticeSecret message, Action<Player> handler) =>
            features.On(CustomHeader.CLIENT_CUSTOMMSG_PRACTICE_SCENE, message, (player, _) => handler(player));
    }

    private sealed class PracticeRun(GameWorld world, Scene scene) : Run(world, scene)
    {
        private const int RespawnSeconds = 60;

        /// <summary>Sent instead of 1, which means to clients that the boss appears in the evening.</summary>
        private const int MinShownSeconds = 2;

        private readonly BossClient[] _floors = [.. world.Tables.Get<BossClientData>().GetClientDataBySceneId(SceneId)];
        /// <summary>
        /// A boss is in here only while it lives, so its death is counted once.
        /// </summary>
        private readonly Dictionary<Fighter, int> _bosses = [];
        /// <summary>
        /// Unix seconds, or 0 while the boss is there. The fixed size allows three rows at most for
        /// the scene.
        /// </summary>
        private readonly long[] _returns = new long[3];

        /// <summary>The bosses grow with players who have outgrown the last court, or there would be nothing to practise.</summary>
        protected override int VeteranLevel => _floors.Max(static floor => floor.Level);

        public void SendBosses(Player player)
        {
            // Flattens the floors into pairs of id and seconds left: 45 seconds stay 45, 1 becomes
            // 2, and a time that has passed gives 0.
            object[] states = [.. _floors.Index().SelectMany(
                floor => (object[])[floor.Item.ID, _returns[floor.Index] - World.UnixTime is > 0 and var remaining
                    ? Math.Max(MinShownSeconds, remaining) : 0])];
            // The first boss stands before the count of the others, so three floors give id, time,
            // 2, id, time, id, time. The time is boxed as a long and must be unboxed as one before
            // it can become an int.
            player.Send(CallbackDefine.SERVER_CUSTOMMSG_PRACTICE_SCENE,
                [SC_PracticeSecret.SC_PRACTICE_SCENE_BOSS_INFO, states[0], (int)(long)states[1], _floors.Length - 1, .. states.Skip(2)]);
        }

        protected override void OnStageStart(int stage)
        {
            for (int floor = 0; floor < _floors.Length; floor++)
                SpawnBoss(floor);
        }

        protected override void OnDeath(Fighter victim, Fighter? killer)
        {
            // Victims that aren't bosses, such as the player, end here.
            if (!_bosses.Remove(victim, out int floor))
                return;
            // Set before SendChange, so that a client that queries on the notice gets the
            // countdown.
            _returns[floor] = World.UnixTime + RespawnSeconds;
            if (killer?.CreditedPlayer is { } player)
                DailyProgress.CountActivity(player, ActivityKind.DAILY_ACTIVITY_TYPE_PRACTICE_SCENE);
            World.After(TimeSpan.FromSeconds(RespawnSeconds), () =>
            {
                // The timer still fires after the run has ended, and mustn't put a boss into its
                // scene then.
                if (!IsOver)
                    SpawnBoss(floor);
            });
            SendChange();
        }

        protected override void OnEnd(bool isWon)
        {
        }

        private void SpawnBoss(int floor)
        {
            BossClient row = _floors[floor];
            var boss = (Monster)World.Spawn(row.ID, Scene, new Position(row.bossPos.X, 0, row.bossPos.Z, 0).Towards(Scene.Start));
            ScaleToPlayers(boss, row.Level);
            _bosses.Add(boss, floor);
            _returns[floor] = 0;
            SendChange();
        }

        private void SendChange()
        {
            foreach (Player player in Scene.Players)
                player.Send(CallbackDefine.SERVER_CUSTOMMSG_PRACTICE_SCENE, SC_PracticeSecret.SC_PRACTICE_SCENE_FLOOR_BOSS_CHANGE_STATE);
        }
    }
}
