using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features.Guilds;

/// <summary>
/// A beast that nobody beats alone. Each member fights it for three minutes, and all of them wear it down together, step by step.
/// </summary>
internal sealed class GuildBosses : IFeature
{
    private const int Steps = 5;
    private const long HealthOfStep = 120_000;

    private static readonly TimeSpan s_lasts = TimeSpan.FromMinutes(3);

    private sealed class Try
    {
        /// <summary>One of today's is under way.</summary>
        public bool IsFighting { get; set; }
    }

    public void Register(FeatureTable features)
    {
        void On(CS_GUILD_BOSS about, Action<Player> answer) =>
            features.On(CustomHeader.CLIENT_CUSTOMMSG_GUILD_BOSS, about, (player, _) => answer(player));

        features.OnArriving(static player =>
        {
            // The server has forgotten his fight, as one's own does with each end of the game: he may try again.
            Try last = player.Notes<Try>();
            if (!last.IsFighting || player.Home?.Run is Pit)
                return;
            last.IsFighting = false;
            player.Set(ObjPropDefine.GuildBossTimes, Math.Max(0, player.Get(ObjPropDefine.GuildBossTimes, 0) - 1));
        });
        On(CS_GUILD_BOSS.CS_GUILD_BOSS_ENTER, Enter);
        On(CS_GUILD_BOSS.CS_GUILD_BOSS_QUIT, static player =>
        {
            if (player.Scene?.Run is Pit)
                player.GoBack();
        });
        On(CS_GUILD_BOSS.CS_GUILD_BOSS_STATE, static player =>
        {
            if (GuildBook.Of(player) is { } guild)
                Tell(player, SC_GUILD_BOSS.SC_GUILD_BOSS_STATE, StepOf(guild),
                    (int)(guild.BossDamage * 100 / HealthOf(guild)), (StepOf(guild) % Steps) + 1);
        });
    }

    /// <summary>Members have struck it. Who brings down a step wins something for all.</summary>
    internal static void Wear(GameWorld world, Guild guild, long damage)
    {
        for (guild.BossDamage += damage; guild.BossDamage >= HealthOf(guild);)
        {
            guild.BossDamage -= HealthOf(guild);
            string award = RowsOf(world, StepOf(guild)).FirstOrDefault()?.DefeatAward ?? "";
            foreach (Player member in guild.Roles(world).Where(static role => role.Traveller is null))
                Awards.Give(member, award, "guild_letter_boss");
            guild.BossStep = (guild.BossStep + 1) % Steps;
        }
    }

    /// <summary>Counted from 1.</summary>
    private static int StepOf(Guild guild) => guild.BossStep + 1;

    private static long HealthOf(Guild guild) => HealthOfStep * StepOf(guild);

    /// <summary>What there is to win in a step, the least first.</summary>
    private static IEnumerable<GuildBossAwardTpl> RowsOf(GameWorld world, int step) =>
        world.Tables.Get<GuildBossAwardData>().GetAll().Where(row => row.Step == step).OrderBy(static row => row.Damage);

    private static void Tell(Player player, SC_GUILD_BOSS about, params object[] values) =>
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_GUILD_BOSS, [about, .. values]);

    private static void Enter(Player player)
    {
        GameWorld world = player.World;
        int times = player.Get(ObjPropDefine.GuildBossTimes, 0);
        if (GuildBook.Of(player) is not { } guild
            || guild.Level < world.Tables.Get<GuildLocalActivityData>().Find((int)GuildActivityMode.GuildBoss)?.OpenLv
            || times >= world.Constant("GuildBossMaxTimes"))
            return;
        if (!Transfers.MayLeave(player))
            return;
        player.Set(ObjPropDefine.GuildBossTimes, times + 1);
        player.Notes<Try>().IsFighting = true;
        new Pit(player, world.Open(world.Constant("GuildBossSceneId"))!, guild).Enter(player);
    }

    private sealed class Pit(Player player, Scene scene, Guild guild) : Run(player.World, scene, s_lasts)
    {
        private const int Unbeatable = 200;

        private readonly int _step = StepOf(guild);
        private Monster? _boss;
        private object[]? _result;
        private bool _hasLeft;

        private long Damage => _boss?.WoundsBy(player) ?? 0;

        protected override void OnStage(int stage)
        {
            if (stage > 0)
                return;
            _boss = (Monster)Summon("guild_boss", World.PlaceOf("pit_boss").Towards(Scene.Start));
            _boss.Grow(6 + (_step * 5), Unbeatable);
        }

        protected internal override void OnReady(Player player) => TellHowItGoes();

        /// <summary>Each fights it alone.</summary>
        protected internal override void Follow(Player player, Player leader)
        {
        }

        protected internal override void OnLeave(Player player)
        {
            _hasLeft = true;
            End(isWon: false);
        }

        protected override void OnBeat() => TellHowItGoes();

        protected override void OnEnd(bool isWon)
        {
            player.Notes<Try>().IsFighting = false;
            GuildBossAwardTpl[] won = [.. RowsOf(World, _step).Where(row => row.Damage <= Damage)];
            string award = won.LastOrDefault()?.StepAward ?? "";
            _result = [Damage, won.Length, award];
            if (_boss is { IsDead: false })
                Scene.Remove(_boss);
            if (award.Length > 0)
                Awards.Give(player, award, "guild_letter_boss");
            if (guild.Member(player) is not null)
                Wear(World, guild, Damage);
            TellHowItGoes();
        }

        /// <summary>Whoever comes back late still hears how it ended.</summary>
        private void TellHowItGoes()
        {
            if (_hasLeft)
                return;
            if (_result is not null)
                Tell(player, SC_GUILD_BOSS.SC_GUILD_BOSS_BATTLE_RESULT, _result);
            else
                Tell(player, SC_GUILD_BOSS.SC_GUILD_BOSS_BATTLE_DAMAGE, Damage, SecondsLeft);
        }
    }
}
