/*
 * Fills the melee's windows with sample messages. The values after each kind must have the order
 * and types in which Melee reads them, so health needs the suffix L. Prepare names the role's
 * guild like an entry of the ranking, so that the panel finds it.
 */
using Orrin.Client.MainView;
using Orrin.Client.Role;
using Orrin.Framework.Values;
using static Orrin.Data.Protocol.MessageDefine;

namespace Orrin.Client.Features.Battles;

/// <summary>Two of the three guards are left.</summary>
public class MeleeBattleStage() : BattleStage(704, MainMode.MeleeBattle, CallbackDefine.SERVER_CUSTOMMSG_GUILD_CHAOS_FIGHT)
{
    protected override void Open()
    {
        base.Open();
        // Guild rank 2, 145 points, own rank 5.
        Say(MeleeBattleServer.SC_GUILD_CF_SYNC_INFO, 2, 145, 5);
        // The leading 3 counts the entries. The northern guard has 0 of 24,000 and shows 0%.
        Say(MeleeBattleServer.SC_GUILD_CF_GUARD_NPC_INFO, 3, "melee_guard_south", 9000L, 24000L, "melee_guard_north", 0L, 24000L,
            "melee_guard_east", 21000L, 24000L);
        Say(MeleeBattleServer.SC_GUILD_CF_BOSS_DAMAGE_RANK_INFO, 60_000L, 90_000L, 2, 1, WideStr.Make("River Guard"), 2, 17_000, 2,
            WideStr.Make("Nine Lanterns"), 1, 13_000);
    }

    protected override void Prepare(CRoleObject role) => role.mstrGuildName = "Nine Lanterns";
}

/// <summary>
/// Adds the elimination to the same battle: rank 3, two awards, and 20,000 milliseconds, which the
/// window counts down as 20 seconds.
/// </summary>
public sealed class MeleeOverPanelStage : MeleeBattleStage
{
    protected override void Open()
    {
        base.Open();
        Say(MeleeBattleServer.SC_GUILD_CF_ELIMINATE_SETTLE, 3, "CapitalBattleSoul:50,CapitalCopper:1200", 20_000);
    }
}
