using System.Linq;

namespace Orrin.Data.Tables;

/// <summary>An extra attribute that refining gives to equipment.</summary>
public class EquipAddPackTpl : ITemplate<string>
{
    public string ID { get; set; } = "";
    public int EquipLevel { get; set; }
    public string PropName { get; set; } = "";
    public int oriMin { get; set; }

    /// <summary>The most that normal refining reaches.</summary>
    public int oriMax { get; set; }

    /// <summary>The most that senior refining and recasting reach.</summary>
    public int seniorMax { get; set; }

    public string GetKey() => ID;

    /// <summary>The same attribute for pieces of another level.</summary>
    internal EquipAddPackTpl At(int level) => new()
    {
        ID = $"{ID[..^2]}{level:00}",
        EquipLevel = level,
        PropName = PropName,
        oriMin = Grown(oriMin, level),
        oriMax = Grown(oriMax, level),
        seniorMax = Grown(seniorMax, level),
    };

    private static int Grown(int amount, int level) => (int)(amount * PieceGrowth.At(level));
}

/// <summary>
/// The attributes that a piece may have besides its own. Written are those of the first level; the last two digits of an id are the level.
/// </summary>
[Asset("PropPack/EquipAddPack")]
public class EquipAddPackData : TemplateDict<string, EquipAddPackTpl>
{
    public override void Build(IEnumerable<object> rows)
        => base.Build(rows.Cast<EquipAddPackTpl>().SelectMany(static first => PieceGrowth.Levels.Select(first.At)));
}
