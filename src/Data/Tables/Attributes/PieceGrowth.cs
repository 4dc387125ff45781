using System.Linq;

namespace Orrin.Data.Tables;

/// <summary>
/// Computes the attributes of equipment. The tables only have white pieces of the first level, from which all other levels and qualities
/// are scaled.
/// </summary>
internal static class PieceGrowth
{
    /// <summary>The levels for which there is equipment.</summary>
    public static int[] Levels { get; } = [1, 5, 10, 20, 30, 40, 50, 60];

    /// <summary>The factor of a level, relative to the first.</summary>
    public static float FactorAt(int level) => (level + 4) / 5f;

    /// <summary>The packs of all levels and qualities.</summary>
    /// <param name="first">The pack of the white piece of the first level.</param>
    /// <param name="perLevel">What a level adds to the pack's number.</param>
    /// <param name="perQuality">What a step of quality adds to it.</param>
    /// <param name="share">A further factor for all amounts.</param>
    public static IEnumerable<PropPackNew> PacksOf(PropPackNew first, int perLevel, int perQuality, float share = 1) =>
        from level in Levels
        from quality in Enum.GetValues<ItemQuality>()
        select Scale(first, first.ID + ((level - 1) * perLevel) + ((int)quality * perQuality),
            FactorAt(level) * (1 + (0.35f * (int)quality)) * share);

    private static PropPackNew Scale(PropPackNew first, int id, float factor)
    {
        var pack = new PropPackNew { ID = id };
        foreach (var (name, amount) in first.GetPropsList())
            pack.SetAmount(name, MathF.Ceiling(amount * factor));
        return pack;
    }
}
