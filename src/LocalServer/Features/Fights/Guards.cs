using Orrin.Data.Protocol;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features.Fights;

/// <summary>
/// Every role has a guard, which keeps a part of each blow off. Blows use it up; after a while, or in peace, it holds again.
/// </summary>
internal sealed class Guards : IFeature
{
    /// <summary>Points that it loses for each percent of the health that a blow would take. So it breaks before its owner does.</summary>
    private const int Wear = 2;

    private static readonly TimeSpan s_broken = TimeSpan.FromSeconds(12);

    public void Register(FeatureTable features)
    {
        features.OnArriving(Restore);
        features.OnChange(ObjPropDefine.PropFightState, static player =>
        {
            if (player.Get(ObjPropDefine.PropFightState, 0) == 0)
                Restore(player);
        });
    }

    /// <summary>Takes off a blow what the guard keeps off.</summary>
    /// <returns>Whether the guard breaks.</returns>
    public static bool Soften(Player player, ref int damage)
    {
        int guard = player.Get(ObjPropDefine.PropGaintVal, 0);
        if (guard <= 0)
            return false;
        guard = (int)Math.Max(0, guard - 1 - ((long)damage * 100 * Wear / Math.Max(1, player.MaxHP)));
        damage = Math.Max(1, (int)(damage * (10_000L - player.Get(ObjPropDefine.PropGaintDecHurtRate, 0)) / 10_000));
        player.Set(ObjPropDefine.PropGaintVal, guard);
        if (guard == 0)
            player.World.After(s_broken, () => Restore(player));
        return guard == 0;
    }

    private static void Restore(Player player) => player.Set(ObjPropDefine.PropGaintVal, player.Get(ObjPropDefine.PropMaxGaintVal, 0));
}
