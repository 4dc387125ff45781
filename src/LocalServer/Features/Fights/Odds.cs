using Orrin.LocalServer.World;

namespace Orrin.LocalServer.Features.Fights;

/// <summary>
/// What accuracy, evasion, critical hits, tenacity and defence are worth in a fight. Each point counts, and each a little less than the one
/// before; against somebody of a higher level it takes more of them.
/// </summary>
internal static class Odds
{
    private const double Half = 8;

    /// <summary>Somebody of a level with what everybody has by nature, and neither weapon nor armour.</summary>
    public static Might Usual(int level) => new(level, 0, 0, 0, Nature(level), Nature(level), Nature(level), Nature(level));

    /// <summary>As many points of each main attribute come with a level.</summary>
    public static int Nature(int level) => (2 * level) + 10;

    /// <summary>What so many points are worth against somebody of a level, from 0 to nearly 1.</summary>
    public static double Share(int points, int level) => Math.Max(0, points) / (Math.Max(0, points) + (Half * Nature(level)));

    /// <summary>How many points are worth so much against somebody of a level.</summary>
    public static int PointsFor(double share, int level) => (int)(share / (1 - share) * Half * Nature(level));

    /// <summary>How often a blow misses. Against a point of accuracy it takes two of evasion, or the nimble would never be hit.</summary>
    public static double Miss(Might attacker, Might target) =>
        Share(target.Miss, attacker.Level) * (1 - Share(2 * attacker.Hit, target.Level));

    /// <summary>How often a blow that lands is a critical one.</summary>
    public static double Critical(Might attacker, Might target)
        => (Share(attacker.Critical, target.Level) * (1 - Share(target.Toughness, attacker.Level))) + (attacker.Luck / 100.0);

    /// <summary>What part of a blow gets through the target's armour.</summary>
    public static double Bite(Might attacker, Might target) => 1 - Share(target.Defence, attacker.Level);
}
