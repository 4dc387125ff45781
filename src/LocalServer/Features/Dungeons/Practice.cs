using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features.Dungeons;

/// <summary>Three courts with a boss in each, who get up again: to practise.</summary>
internal sealed class Practice : IFeature
{
    private const int Grounds = 516;

    public void Register(FeatureTable features)
    {
        On(CS_PracticeSecret.CS_PRACTICE_SCENE_ENTER, static player =>
        {
            int least = player.World.Tables.Get<PracticeSceneRuleData>().GetAll().Min(static rule => rule.MinLevel);
            if (Refusals.HasLevel(player, least) && Transfers.MayLeave(player) && player.World.Open(Grounds) is { } scene)
                new PracticeRun(player.World, scene).Enter(player);
        });
        On(CS_PracticeSecret.CS_PRACTICE_SCENE_QUERY_BOSS_STATE, static player => (player.Scene?.Run as PracticeRun)?.Tell(player));
        On(CS_PracticeSecret.CS_PRACTICE_SCENE_EXIT, static player =>
        {
            if (player.Scene?.Run is PracticeRun)
                player.GoBack();
        });

        void On(CS_PracticeSecret about, Action<Player> answer) =>
            features.On(CustomHeader.CLIENT_CUSTOMMSG_PRACTICE_SCENE, about, (player, _) => answer(player));
    }

    private sealed class PracticeRun(GameWorld world, Scene scene) : Run(world, scene)
    {
        private const int Rest = 60;

        /// <summary>To clients, one second less means that he comes in the evening.</summary>
        private const int Shortest = 2;

        private readonly BossClient[] _floors = [.. world.Tables.Get<BossClientData>().GetClientDataBySceneId(Grounds)];
        private readonly Dictionary<Fighter, int> _bosses = [];
        private readonly long[] _returns = new long[3];

        public void Tell(Player player)
        {
            object[] states = [.. _floors.Index().SelectMany(
                one => (object[])[one.Item.ID, _returns[one.Index] - World.Seconds is > 0 and var left ? Math.Max(Shortest, left) : 0])];
            player.Send(CallbackDefine.SERVER_CUSTOMMSG_PRACTICE_SCENE,
                [SC_PracticeSecret.SC_PRACTICE_SCENE_BOSS_INFO, states[0], (int)(long)states[1], _floors.Length - 1, .. states.Skip(2)]);
        }

        protected override void OnStage(int stage)
        {
            for (int floor = 0; floor < _floors.Length; floor++)
                Raise(floor);
        }

        protected override void OnFall(Fighter who, Fighter? by)
        {
            if (!_bosses.Remove(who, out int floor))
                return;
            _returns[floor] = World.Seconds + Rest;
            if (by?.Credited is { } player)
                Days.Done(player, ActivityKind.DAILY_ACTIVITY_TYPE_PRACTICE_SCENE);
            World.After(TimeSpan.FromSeconds(Rest), () =>
            {
                if (!IsOver)
                    Raise(floor);
            });
            TellAll();
        }

        protected override void OnEnd(bool isWon)
        {
        }

        private void Raise(int floor)
        {
            BossClient row = _floors[floor];
            var boss = (Monster)World.Summon(row.ID, Scene, new Place(row.bossPos.X, 0, row.bossPos.Z, 0).Towards(Scene.Start));
            Grow(boss, row.Level);
            _bosses.Add(boss, floor);
            _returns[floor] = 0;
            TellAll();
        }

        private void TellAll()
        {
            foreach (Player player in Scene.Players)
                player.Send(CallbackDefine.SERVER_CUSTOMMSG_PRACTICE_SCENE, SC_PracticeSecret.SC_PRACTICE_SCENE_FLOOR_BOSS_CHANGE_STATE);
        }
    }
}
