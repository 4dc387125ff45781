using System.Linq;

namespace Orrin.Data.Tables;

/// <summary>
/// Equipment grows by one rule: tables say what a white piece of the first level grants, and all other levels and qualities follow.
/// </summary>
internal static class PieceGrowth
{
    /// <summary>There are pieces for these levels.</summary>
    public static int[] Levels { get; } = [1, 5, 10, 20, 30, 40, 50, 60];

    /// <summary>So many times as much as at the first level.</summary>
    public static float At(int level) => (level + 4) / 5f;

    /// <summary>The packs of all levels and qualities.</summary>
    /// <param name="first">The white one of the first level.</param>
    /// <param name="perLevel">What a level adds to the pack's number.</param>
    /// <param name="perQuality">What a step of quality adds to it.</param>
    /// <param name="share">Of each attribute, how much.</param>
    public static IEnumerable<PropPackNew> PacksOf(PropPackNew first, int perLevel, int perQuality, float share = 1) =>
        from level in Levels
        from quality in Enum.GetValues<ItemQuality>()
        select Grow(first, first.ID + ((level - 1) * perLevel) + ((int)quality * perQuality),
            At(level) * (1 + (0.35f * (int)quality)) * share);

    private static PropPackNew Grow(PropPackNew first, int id, float factor)
    {
        var pack = new PropPackNew { ID = id };
        foreach (var (name, amount) in first.GetPropsList())
            pack.SetAmount(name, MathF.Ceiling(amount * factor));
        return pack;
    }
}
