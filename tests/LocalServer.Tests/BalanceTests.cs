/*
 * Measures fights by simulation and checks that the numbers stay within playable limits for
 * several levels, monsters and qualities of equipment. Most tests set a level, give the player
 * equipment with WornEquipment, and let HitRepeatedly deal thousands of hits in one direction.
 * Health divided by the average damage is then the number of hits a fight takes, with misses
 * included as zero damage. The last test covers experience at the highest level instead. The
 * limits are wide because the hits are random.
 */
using System.Linq;
using Orrin.Data.Protocol;
using Orrin.Data.Tables;
using Orrin.LocalServer.Features;
using Orrin.LocalServer.Features.Fights;
using Orrin.LocalServer.World;
using Xunit.Abstractions;

namespace Orrin.LocalServer.Tests;

/// <summary>The balance of fights at several levels. The output has the numbers, for changes of equipment and monsters.</summary>
public sealed class BalanceTests(ITestOutputHelper output) : ServerFixture
{
    /// <summary>
    /// Enough to keep chance small: a rate of 50 percent varies by about 0.9 points with 3000 hits,
    /// far less than the 4 points that are tolerated.
    /// </summary>
    private const int HitCount = 3000;

    /// <summary>Accuracy, evasion and critical hits, which players see as percentages.</summary>
    private static readonly string[] s_properties = [ObjPropDefine.PropHit, ObjPropDefine.PropMiss, ObjPropDefine.PropCrit];

    [Theory]
    [InlineData(20)]
    [InlineData(60)]
    public void BetterEquipmentHelpsAsMuchAsDescribed(int level)
    {
        Change(player => player.Set(ObjPropDefine.PropLevel, level));
        // Red has to come second, because the player keeps wearing it and MeasuredEffect below
        // fights with whatever is worn.
        int[] white = Read(static player => DescribedEffect(player, ItemQuality.White)),
            red = Read(static player => DescribedEffect(player, ItemQuality.Red));
        output.WriteLine(
            $"Level {level}: hits, evades, critical, tenacity. White {string.Join(", ", white)}, red {string.Join(", ", red)}");
        Assert.All(white.Zip(red), static pair => Assert.True(pair.Second > pair.First));
        Assert.All(red, static pair => Assert.InRange(pair, 1, 99));
        // Zip stops after the three measured values, so the fourth described one, PropToug, isn't
        // compared. The order of s_properties must match the order in which MeasuredEffect returns
        // its results.
        Assert.All(Read(MeasuredEffect).Zip(red), static pair => Assert.InRange(pair.First, pair.Second - 4, pair.Second + 4));

        static int[] DescribedEffect(Player player, ItemQuality quality)
        {
            WornEquipment.GiveEquipment(player, quality);
            return [.. s_properties.Append(ObjPropDefine.PropToug).Select(property => player.Get(property, 0))];
        }
    }

    /// <summary>With the usual equipment, a monster of the same level neither takes minutes nor kills with one hit.</summary>
    [Theory]
    [InlineData("bandit", 4, 25)]
    [InlineData("bandit_chief", 10, 80)]
    public void FightsWithEqualMonstersAreBalancedAtAllLevels(string monster, int minHits, int maxHits)
    {
        foreach (int level in (int[])[10, 20, 30, 40, 50, 60, 70])
        {
            (double hitsToWin, double hitsToLose) = Read(player =>
            {
                player.Set(ObjPropDefine.PropLevel, level);
                WornEquipment.GiveEquipmentForLevel(player);
                var target = (Monster)player.World.Spawn(monster, player.Scene!, player.Position);
                target.SetLevel(level);
                // HitRepeatedly uses a default SkillRule, which counts as 100 percent here. The
                // result is scaled to the strongest skill: 20 plain hits to kill become 8 if that
                // skill has 250 percent.
                int maxPercent = target.Row.Skills.Max(skill => player.World.Rules.Get<SkillRules>().Of(skill).Percent);
                return (target.MaxHP / HitRepeatedly(player, target).Average(),
                    player.MaxHP / HitRepeatedly(target, player).Average() * 100 / maxPercent);
            });
            output.WriteLine($"Level {level}: {monster} dies after {hitsToWin:0.0} hits, and kills after {hitsToLose:0.0} of its strongest hits");
            Assert.InRange(hitsToWin, minHits, maxHits);
            // The player survives two of the strongest hits even if both deal average damage or
            // somewhat more.
            Assert.True(hitsToLose > 2);
        }
    }

    [Theory]
    [InlineData("dungeon 5213")]
    [InlineData("boss")]
    public void DailyMonstersStayChallenging(string command)
    {
        // The spread runs both levels at once and in order, so index 0 is level 50 and index 1 is
        // level 100. Each round leaves the scene and closes the activity again, so that the next
        // one starts afresh.
        double[] hits = [.. new[] { 50, 100 }.Select(level =>
        {
            Execute($"level {level}");
            Execute("open 33");
            Execute(command);
            double hitsNeeded = Read(static player =>
            {
                WornEquipment.GiveEquipmentForLevel(player);
                // Adds up the hits for all monsters in the scene, as if they were fought one after
                // the other.
                return player.Scene!.Entities.OfType<Monster>().Sum(monster => monster.MaxHP / HitRepeatedly(player, monster).Average());
            });
            Execute("go 11");
            Execute("close 33");
            return hitsNeeded;
        })];
        output.WriteLine($"{command}: {hits[0]:0} hits at level 50, {hits[1]:0} at level 100");
        // If 200 hits are needed at level 50, level 100 may need 140 to 500.
        Assert.InRange(hits[1] / hits[0], 0.7, 2.5);
    }

    /// <summary>A practice boss returns only after a minute, so it should last for some time.</summary>
    [Theory]
    [InlineData(24)]
    [InlineData(60)]
    [InlineData(100)]
    public void PracticeBossesAreNeverBeatenAtOnce(int level)
    {
        Execute($"level {level}");
        Send(CustomHeader.CLIENT_CUSTOMMSG_PRACTICE_SCENE, (int)MessageDefine.CS_PracticeSecret.CS_PRACTICE_SCENE_ENTER);
        double hitsNeeded = Read(static player =>
        {
            WornEquipment.GiveEquipmentForLevel(player);
            // Single also fails if the scene has no such boss or more than one, for example when
            // entering was refused.
            Monster boss = player.Scene!.Entities.OfType<Monster>().Single(static monster => monster.Row.Id == "practice_3");
            return boss.MaxHP / HitRepeatedly(player, boss).Average();
        });
        output.WriteLine($"Level {level}: {hitsNeeded:0} hits");
        Assert.InRange(hitsNeeded, 20, 100);
    }

    [Fact]
    public void ExperienceStopsAtTheHighestLevel()
    {
        Execute("level 100");
        // Surplus experience must neither raise the level above 100 nor pile up: it stops at the
        // amount that an upgrade would need.
        Execute("exp 2000000");
        Assert.Equal((100, Read(static player => player.Get(ObjPropDefine.PropPlayerUpgradeExp, 0L))),
            Read(static player => (player.Level, player.Get(ObjPropDefine.PropPlayerExp, 0L))));
    }

    /// <summary>The percentages of hits, evaded hits and critical hits in a fight with a monster of the player's level.</summary>
    private static double[] MeasuredEffect(Player player)
    {
        var monster = (Monster)player.World.Spawn("bandit", player.Scene!, player.Position);
        monster.SetLevel(player.Level);
        long[] dealt = HitRepeatedly(player, monster), taken = HitRepeatedly(monster, player);

        // All critical hits are above this damage, and all others below.
        long criticalDamage = dealt.Max() * 7 / 10;
        // Critical hits are counted among the hits that landed, not among all attempts. With a
        // highest damage of 1000, those above 700 count as critical.
        return [Percent(dealt, static damage => damage > 0), Percent(taken, static damage => damage == 0),
            Percent([.. dealt.Where(static damage => damage > 0)], damage => damage > criticalDamage)];

        static double Percent(long[] hits, Func<long, bool> counts) => 100.0 * hits.Count(counts) / hits.Length;
    }

    /// <summary>
    /// Returns the damage of each hit, with 0 for a miss. Health is reset before each hit, so the
    /// target survives and low health can't cut off the damage, as long as a single hit stays below
    /// a million.
    /// </summary>
    private static long[] HitRepeatedly(Fighter attacker, Fighter target)
    {
        const long health = 1_000_000;
        long oldHealth = target.HP;
        // The results are collected into an array here because the hits must happen before the old
        // health is restored. A lazy query would run them afterwards.
        long[] taken = [.. Enumerable.Range(0, HitCount).Select(_ =>
        {
            target.Set(ObjPropDefine.PropHP, health);
            CombatActions.Hit(attacker, target, new SkillRule(), 0, 0);
            return health - target.HP;
        })];
        target.Set(ObjPropDefine.PropHP, oldHealth);
        return taken;
    }
}
