using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.Features;
using Orrin.LocalServer.Features.Fights;
using Orrin.LocalServer.World;
using Xunit.Abstractions;

namespace Orrin.LocalServer.Tests;

/// <summary>
/// What roles are worth in a fight on their way up. Whoever changes the tables of equipment or monsters finds the numbers in the output.
/// </summary>
public sealed class WayUpTests(ITestOutputHelper output) : ServerFixture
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
        int[] plain = Read(static player => DescribedEffect(player, ItemQuality.White)),
            best = Read(static player => DescribedEffect(player, ItemQuality.Red));
        output.WriteLine(
            $"Level {level}: hits, evades, critical, tenacity. White {string.Join(", ", plain)}, red {string.Join(", ", best)}");
        Assert.All(plain.Zip(best), static share => Assert.True(share.Second > share.First));
        Assert.All(best, static share => Assert.InRange(share, 1, 99));
        Assert.All(Read(Happens).Zip(best), static share => Assert.InRange(share.First, share.Second - 4, share.Second + 4));

        static int[] DescribedEffect(Player player, ItemQuality quality)
        {
            WornEquipment.GiveEquipment(player, quality);
            return [.. s_shares.Append(ObjPropDefine.PropToug).Select(share => player.Get(share, 0))];
        }
    }

    /// <summary>With what is found on the way, nobody needs minutes for a like opponent, and nobody falls at the first blow.</summary>
    [Theory]
    [InlineData("bandit", 4, 25)]
    [InlineData("bandit_chief", 10, 80)]
    public void TheWayUpIsFair(string foe, int fewest, int most)
    {
        foreach (int level in (int[])[10, 20, 30, 40, 50, 60, 70])
        {
            (double toWin, double toLose) = Read(player =>
            {
                player.Set(ObjPropDefine.PropLevel, level);
                WornEquipment.GiveUsualEquipment(player);
                var monster = (Monster)player.World.Spawn(foe, player.Scene!, player.Position);
                monster.SetLevel(level);
                int strongest = monster.Row.Skills.Max(skill => player.World.Rules.Get<SkillRules>().Of(skill).Percent);
                return (monster.MaxHP / Strike(player, monster).Average(),
                    player.MaxHP / Strike(monster, player).Average() * 100 / strongest);
            });
            output.WriteLine($"Level {level}: {foe} falls after {toWin:0.0} strokes, and strikes down after {toLose:0.0} of his strongest");
            Assert.InRange(toWin, fewest, most);
            Assert.True(toLose > 2);
        }
    }

    /// <summary>What takes some effort at level 50 still does at the last level, and is no wall there.</summary>
    [Theory]
    [InlineData("dungeon 5213")]
    [InlineData("boss")]
    public void NobodyOutgrowsTheFoesOfTheDay(string way)
    {
        double[] strokes = [.. new[] { 50, 100 }.Select(level =>
        {
            Execute($"level {level}");
            Execute("open 33");
            Execute(way);
            double needed = Read(static player =>
            {
                WornEquipment.GiveUsualEquipment(player);
                return player.Scene!.Entities.OfType<Monster>().Sum(foe => foe.MaxHP / Strike(player, foe).Average());
            });
            Execute("go 11");
            Execute("close 33");
            return needed;
        })];
        output.WriteLine($"{way}: {strokes[0]:0} strokes at level 50, {strokes[1]:0} at level 100");
        Assert.InRange(strokes[1] / strokes[0], 0.7, 2.5);
    }

    [Fact]
    public void AtTheLastLevelAFullBarStaysFull()
    {
        Execute("level 100");
        Execute("exp 2000000");
        Assert.Equal((100, Read(static player => player.Get(ObjPropDefine.PropPlayerUpgradeExp, 0L))),
            Read(static player => (player.Level, player.Get(ObjPropDefine.PropPlayerExp, 0L))));
    }

    /// <summary>The same shares, counted in a fight with a like monster.</summary>
    private static double[] Happens(Player player)
    {
        var monster = (Monster)player.World.Spawn("bandit", player.Scene!, player.Position);
        monster.SetLevel(player.Level);
        long[] given = Strike(player, monster), taken = Strike(monster, player);

        // No common blow does as much as the weakest critical one.
        long strong = given.Max() * 7 / 10;
        return [Percent(given, static damage => damage > 0), Percent(taken, static damage => damage == 0),
            Percent([.. given.Where(static damage => damage > 0)], damage => damage > strong)];

        static double Percent(long[] blows, Func<long, bool> counts) => 100.0 * blows.Count(counts) / blows.Length;
    }

    private static long[] Strike(Fighter attacker, Fighter target)
    {
        const long health = 1_000_000;
        long before = target.HP;
        long[] taken = [.. Enumerable.Range(0, Times).Select(_ =>
        {
            target.Set(ObjPropDefine.PropHP, health);
            CombatActions.Hit(attacker, target, new SkillRule(), 0, 0);
            return health - target.HP;
        })];
        target.Set(ObjPropDefine.PropHP, before);
        return taken;
    }
}
