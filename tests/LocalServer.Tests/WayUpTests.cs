using System.Linq;
using Orrin.Data.Protocol;
using Orrin.LocalServer.Features;
using Orrin.LocalServer.Features.Fights;
using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Tests;

/// <summary>What roles are worth in a fight on their way up.</summary>
public sealed class WayUpTests : PlayedRole
{
    private const int Times = 3000;

    /// <summary>In how many of a hundred blows accuracy, evasion and critical hits come true, as players read it.</summary>
    private static readonly string[] s_shares = [ObjPropDefine.PropHit, ObjPropDefine.PropMiss, ObjPropDefine.PropCrit];

    [Theory]
    [InlineData(20)]
    [InlineData(60)]
    public void BetterClothesStillCountAndDoWhatTheirOwnerReads(int level)
    {
        Change(player => player.Set(ObjPropDefine.PropLevel, level));
        int[] plain = Ask(player => Read(player, 0)), best = Ask(player => Read(player, 5));
        Assert.All(plain.Zip(best), static share => Assert.True(share.Second > share.First));
        Assert.All(best, static share => Assert.InRange(share, 1, 99));
        Assert.All(Ask(Happens).Zip(best), static share => Assert.InRange(share.First, share.Second - 4, share.Second + 4));

        static int[] Read(Player player, int quality)
        {
            WornEquipment.PutOnBest(player, quality);
            return [.. s_shares.Append(ObjPropDefine.PropToug).Select(share => player.Get(share, 0))];
        }
    }

    /// <summary>The same shares, counted in a fight with a like monster.</summary>
    private static double[] Happens(Player player)
    {
        var monster = (Monster)player.World.Summon("bandit", player.Scene!, player.Place);
        monster.Grow(player.Level);
        long[] given = Strike(player, monster), taken = Strike(monster, player);

        // No common blow does as much as the weakest critical one.
        long strong = given.Max() * 7 / 10;
        return [Percent(given, static damage => damage > 0), Percent(taken, static damage => damage == 0), Percent([.. given.Where(static damage => damage > 0)], damage => damage > strong)];

        static double Percent(long[] blows, Func<long, bool> counts) => 100.0 * blows.Count(counts) / blows.Length;
    }

    private static long[] Strike(Fighter attacker, Fighter target)
    {
        const long health = 1_000_000;
        return [.. Enumerable.Range(0, Times).Select(_ =>
        {
            target.Set(ObjPropDefine.PropHP, health);
            Blows.Strike(attacker, target, new SkillRule(), 0, 0);
            return health - target.HP;
        })];
    }
}
