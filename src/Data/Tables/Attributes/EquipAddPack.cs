using System.Linq;

namespace Orrin.Data.Tables;

/// <summary>A possible extra attribute of equipment.</summary>
public class EquipAddPackTpl : ITemplate<string>
{
    public string ID { get; set; } = "";
    public int EquipLevel { get; set; }
    public string PropName { get; set; } = "";
    public int oriMin { get; set; }

    /// <summary>The maximum of new attributes and of normal refining.</summary>
    public int oriMax { get; set; }

    /// <summary>The maximum of senior refining. The recasting page shows it, too.</summary>
    public int seniorMax { get; set; }

    public string GetKey() => ID;

    /// <summary>The same attribute for pieces of another level.</summary>
    internal EquipAddPackTpl At(int level) => new()
    {
        ID = $"{ID[..^2]}{level:00}",
        EquipLevel = level,
        PropName = PropName,
        oriMin = ScaledAmount(oriMin, level),
        oriMax = ScaledAmount(oriMax, level),
        seniorMax = ScaledAmount(seniorMax, level),
    };

    private static int ScaledAmount(int amount, int level) => (int)(amount * PieceGrowth.FactorAt(level));
}

/// <summary>
/// The extra attributes of equipment. The file only has those of the first level. The last two digits of an id are the level.
/// </summary>
[Asset("PropPack/EquipAddPack")]
public class EquipAddPackData : TemplateDict<string, EquipAddPackTpl>
{
    public override void Build(IEnumerable<object> rows)
        => base.Build(rows.Cast<EquipAddPackTpl>().SelectMany(static first => PieceGrowth.Levels.Select(first.At)));
}
