/*
 * Runs a guild's boss fight, which each member enters alone and for a limited time. Enter checks
 * the guild and the number of tries, counts the try and opens a scene with a BossFight. When the
 * fight ends, OnEnd gives the player an award for the damage done and passes that damage to
 * AddDamage. The guild's BossDamage and BossStep hold the shared progress, and Try only remembers
 * that a fight has not ended yet. If a player enters the game with that flag set and no fight to
 * return to, the handler in Register gives the try back.
 */
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.World;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.LocalServer.Features.Guilds;

/// <summary>A boss that each member of a guild fights alone. The damage of all members adds up, step by step.</summary>
internal sealed class GuildBosses : IFeature
{
    /// <summary>
    /// BossStep runs from 0 to 4 and StepOf from 1 to 5. After the fifth step the guild begins
    /// again at the first.
    /// </summary>
    private const int Steps = 5;
    /// <summary>
    /// Health grows linearly with the step, so step 3 needs 3 * 120,000 = 360,000 damage.
    /// </summary>
    private const long FirstStepHealth = 120_000;

    private static readonly TimeSpan s_duration = TimeSpan.FromMinutes(3);

    private sealed class Try
    {
        /// <summary>A try has started and not ended.</summary>
        public bool IsFighting { get; set; }
    }

    public void Register(FeatureTable features)
    {
        void On(CS_GUILD_BOSS message, Action<Player> handler) =>
            features.On(CustomHeader.CLIENT_CUSTOMMSG_GUILD_BOSS, message, (player, _) => handler(player));

        features.OnEntering(static player =>
        {
            // A fight doesn't survive a restart of the server, so it doesn't count as a try then.
            Try last = player.Notes<Try>();
            // If the last scene still belongs to a BossFight, the fight can go on and the try
            // stays counted.
            if (!last.IsFighting || player.LastScene?.Run is BossFight)
                return;
            // Cleared before the refund, so that the same try isn't given back at the next entry.
            last.IsFighting = false;
            player.Set(ObjPropDefine.GuildBossTimes, Math.Max(0, player.Get(ObjPropDefine.GuildBossTimes, 0) - 1));
        });
        On(CS_GUILD_BOSS.CS_GUILD_BOSS_ENTER, Enter);
        On(CS_GUILD_BOSS.CS_GUILD_BOSS_QUIT, static player =>
        {
            if (player.Scene?.Run is BossFight)
                player.ReturnFromRun();
        });
        On(CS_GUILD_BOSS.CS_GUILD_BOSS_STATE, static player =>
        {
            // AddDamage leaves less damage than the step's health, so the percentage stays below
            // 100: 90,000 of 120,000 gives 75. The last value is the step that follows, and after
            // step 5 that is 1.
            if (GuildBook.Of(player) is { } guild)
                Send(player, SC_GUILD_BOSS.SC_GUILD_BOSS_STATE, StepOf(guild),
                    (int)(guild.BossDamage * 100 / HealthOf(guild)), (StepOf(guild) % Steps) + 1);
        });
    }

    /// <summary>Adds damage to the boss. Each finished step brings an award for the guild's players.</summary>
    internal static void AddDamage(GameWorld world, Guild guild, long damage)
    {
        // HealthOf is read anew in each round because the step changes. From a fresh step 1,
        // 400,000 damage finishes step 1 (280,000 left) and step 2 (40,000 left), and then stays
        // as progress on step 3.
        for (guild.BossDamage += damage; guild.BossDamage >= HealthOf(guild);)
        {
            // Must come before BossStep changes, since HealthOf depends on it.
            guild.BossDamage -= HealthOf(guild);
            string award = AwardsOf(world, StepOf(guild)).FirstOrDefault()?.DefeatAward ?? "";
            foreach (Player member in guild.Roles(world).Where(static role => role.Traveller is null))
                Awards.Give(member, award, "guild_letter_boss");
            guild.BossStep = (guild.BossStep + 1) % Steps;
        }
    }

    /// <summary>From 1.</summary>
    private static int StepOf(Guild guild) => guild.BossStep + 1;

    private static long HealthOf(Guild guild) => FirstStepHealth * StepOf(guild);

    /// <summary>The awards of a step, the smallest first.</summary>
    private static IEnumerable<GuildBossAwardTpl> AwardsOf(GameWorld world, int step) =>
        world.Tables.Get<GuildBossAwardData>().GetAll().Where(row => row.Step == step).OrderBy(static row => row.Damage);

    private static void Send(Player player, SC_GUILD_BOSS message, params object[] values) =>
        player.Send(CallbackDefine.SERVER_CUSTOMMSG_GUILD_BOSS, [message, .. values]);

    private static void Enter(Player player)
    {
        GameWorld world = player.World;
        int times = player.Get(ObjPropDefine.GuildBossTimes, 0);
        // If the table has no row for the activity, the comparison with null is false, and no
        // level is required.
        if (GuildBook.Of(player) is not { } guild
            || guild.Level < world.Tables.Get<GuildLocalActivityData>().Find((int)GuildActivityMode.GuildBoss)?.OpenLv
            || times >= world.Constant("GuildBossMaxTimes"))
            return;
        if (!Transfers.MayLeave(player))
            return;
        // Counted at the start, so a player who leaves early has still used the try.
        player.Set(ObjPropDefine.GuildBossTimes, times + 1);
        player.Notes<Try>().IsFighting = true;
        new BossFight(player, world.OpenCopy(world.Constant("GuildBossSceneId"))!, guild).Enter(player);
    }

    private sealed class BossFight(Player player, Scene scene, Guild guild) : Run(player.World, scene, s_duration)
    {
        private const int BossHealthFactor = 200;

        /// <summary>
        /// Fixed at entry. Other members may finish the step during this fight, but the boss's
        /// level and the player's award still follow the step that was entered.
        /// </summary>
        private readonly int _step = StepOf(guild);
        private Monster? _boss;
        /// <summary>
        /// Null while the fight runs. Once set, TellProgress sends it instead of the current
        /// damage.
        /// </summary>
        private object[]? _result;
        private bool _hasLeft;

        private long Damage => _boss?.DamageFrom(player) ?? 0;

        protected override void OnStageStart(int stage)
        {
            if (stage > 0)
                return;
            _boss = (Monster)SpawnEnemy("guild_boss", World.PositionOf("pit_boss").Towards(Scene.Start));
            // Step 1 gives level 11, step 5 gives level 31.
            _boss.SetLevel(6 + (_step * 5), BossHealthFactor);
        }

        protected internal override void OnSceneLoaded(Player player) => TellProgress();

        /// <summary>Each member fights alone.</summary>
        protected internal override void JoinMember(Player player, Player leader)
        {
        }

        protected internal override void OnLeave(Player player)
        {
            // Set before End, so that TellProgress sends nothing more to a player who has gone.
            _hasLeft = true;
            End(isWon: false);
        }

        protected override void OnSecond() => TellProgress();

        protected override void OnEnd(bool isWon)
        {
            player.Notes<Try>().IsFighting = false;
            // Rows come in ascending order of damage, so the last one reached is the best. With
            // thresholds of 10, 50 and 100, a damage of 60 reaches two rows and earns the award of
            // the second. Whether the fight was won plays no part.
            GuildBossAwardTpl[] reached = [.. AwardsOf(World, _step).Where(row => row.Damage <= Damage)];
            string award = reached.LastOrDefault()?.StepAward ?? "";
            _result = [Damage, reached.Length, award];
            if (_boss is { IsDead: false })
                Scene.Remove(_boss);
            if (award.Length > 0)
                Awards.Give(player, award, "guild_letter_boss");
            // The player may have left the guild during the fight. The personal award is still
            // given, but the damage no longer counts for the guild.
            if (guild.Member(player) is not null)
                AddDamage(World, guild, Damage);
            TellProgress();
        }

        /// <summary>Shows the damage, or the result, also to players who have reconnected.</summary>
        private void TellProgress()
        {
            if (_hasLeft)
                return;
            if (_result is not null)
                Send(player, SC_GUILD_BOSS.SC_GUILD_BOSS_BATTLE_RESULT, _result);
            else
                Send(player, SC_GUILD_BOSS.SC_GUILD_BOSS_BATTLE_DAMAGE, Damage, RemainingSeconds);
        }
    }
}
