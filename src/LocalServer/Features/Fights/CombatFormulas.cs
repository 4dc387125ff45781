using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features.Fights;

/// <summary>
/// Converts points of accuracy, evasion, critical hits, toughness and defence to chances and shares. Each further point is worth a little
/// less than the one before, and points are worth less against higher levels.
/// </summary>
internal static class CombatFormulas
{
    /// <summary>This many times the <see cref="BasePoints"/> of a level give a share of one half.</summary>
    private const double HalfShareFactor = 8;

    /// <summary>
    /// The accuracy, evasion, critical hits and toughness that fighters have by their level alone. Attack and defence are 0.
    /// </summary>
    public static CombatStats BaseStats(int level) =>
        new(level, 0, 0, 0, BasePoints(level), BasePoints(level), BasePoints(level), BasePoints(level));

    /// <summary>The points that <see cref="BaseStats"/> has for each of these attributes.</summary>
    public static int BasePoints(int level) => (2 * level) + 10;

    /// <summary>The share that these points give against a level, from 0 to nearly 1.</summary>
    public static double Share(int points, int level) =>
        Math.Max(0, points) / (Math.Max(0, points) + (HalfShareFactor * BasePoints(level)));

    /// <summary>The reverse of <see cref="Share"/>: the points that give this share.</summary>
    public static int PointsFor(double share, int level) => (int)(share / (1 - share) * HalfShareFactor * BasePoints(level));

    /// <summary>The chance that a hit misses. Accuracy counts twice, so that quick fighters are hit more often.</summary>
    public static double MissChance(CombatStats attacker, CombatStats target) =>
        Share(target.Evasion, attacker.Level) * (1 - Share(2 * attacker.Accuracy, target.Level));

    /// <summary>The chance that a hit is critical, if it doesn't miss.</summary>
    public static double CriticalChance(CombatStats attacker, CombatStats target)
        => (Share(attacker.Critical, target.Level) * (1 - Share(target.Toughness, attacker.Level))) + (attacker.CriticalChance / 100.0);

    /// <summary>The share of the damage that is left after the target's defence.</summary>
    public static double DamageShare(CombatStats attacker, CombatStats target) => 1 - Share(target.Defence, attacker.Level);
}
