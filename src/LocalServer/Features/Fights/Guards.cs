using Orrin.Data.Protocol;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features.Fights;

/// <summary>
/// The guard of a role takes away a part of the damage, until it breaks. It is restored after some seconds, and when the fight ends.
/// </summary>
internal sealed class Guards : IFeature
{
    /// <summary>
    /// The points that the guard loses for each percent of the player's full health in damage. It is high enough that the guard usually
    /// breaks before the player dies.
    /// </summary>
    private const int PointsPerPercent = 2;

    private static readonly TimeSpan s_restoreDelay = TimeSpan.FromSeconds(12);

    private sealed class Breaks
    {
        public int Count { get; set; }
    }

    public void Register(FeatureTable features)
    {
        features.OnEntering(Restore);
        features.OnChanged(ObjPropDefine.PropFightState, static player =>
        {
            if (player.Get(ObjPropDefine.PropFightState, 0) == 0)
                Restore(player);
        });
    }

    /// <summary>Reduces the damage of a hit if the guard still holds.</summary>
    /// <returns>True if the guard breaks with this hit.</returns>
    public static bool ReduceDamage(Player player, ref int damage)
    {
        int guard = player.Get(ObjPropDefine.PropGaintVal, 0);
        if (guard <= 0)
            return false;
        guard = (int)Math.Max(0, guard - 1 - ((long)damage * 100 * PointsPerPercent / Math.Max(1, player.MaxHP)));
        damage = Math.Max(1, (int)(damage * (10_000L - player.Get(ObjPropDefine.PropGaintDecHurtRate, 0)) / 10_000));
        player.Set(ObjPropDefine.PropGaintVal, guard);
        if (guard == 0)
            RestoreLater(player);
        return guard == 0;
    }

    /// <summary>Restores the guard some seconds after it last broke.</summary>
    private static void RestoreLater(Player player)
    {
        Breaks breaks = player.State<Breaks>();
        int number = ++breaks.Count;
        player.World.After(s_restoreDelay, () =>
        {
            if (breaks.Count == number)
                Restore(player);
        });
    }

    private static void Restore(Player player)
    {
        // A timer that is still running belongs to an earlier break.
        player.State<Breaks>().Count++;
        player.Set(ObjPropDefine.PropGaintVal, player.Get(ObjPropDefine.PropMaxGaintVal, 0));
    }
}
