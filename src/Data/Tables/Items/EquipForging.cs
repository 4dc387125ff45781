using System.Linq;

namespace Orrin.Data.Tables;

/// <summary>A drawing from which equipment is forged.</summary>
public class EquipForging : ITemplate<string>
{
    private const string SmeltingCurrency = "2";

    [ItemKey] public string Drawing { get; set; } = "";

    /// <summary>The numbers of the careers that may forge it.</summary>
    public string JobLimit { get; set; } = "";

    /// <summary>The equipment slot of the forged piece.</summary>
    public int PosLimit { get; set; }
    [ItemKey] public string OutputEquip { get; set; } = "";

    /// <summary>The materials as "id:count,id:count".</summary>
    [ItemKey] public string Items { get; set; } = "";

    /// <summary>The prices as "currency:amount,currency:amount".</summary>
    public string Capitals { get; set; } = "";

    public string GetKey() => Drawing;

    /// <summary>The materials and their counts; the smelting currency counts as the material "CapitalSmelt".</summary>
    public Dictionary<string, int> castCostDic
    {
        get
        {
            var costs = TemplateUtilTools.FormatKeyNumber(Items, [','], [':']);
            if (TemplateUtilTools.FormatKeyNumber(Capitals, [','], [':']).TryGetValue(SmeltingCurrency, out int amount))
                costs["CapitalSmelt"] = amount;
            return costs;
        }
    }
}

[Asset("EquipForging")]
public class EquipForgingData : TemplateDict<string, EquipForging>
{
    /// <summary>The drawings that a career may forge for a slot.</summary>
    public List<EquipForging> GetDateByPos(int job, int posIndex) =>
        [.. data.Where(drawing => drawing.PosLimit == posIndex && drawing.JobLimit.Contains($"{job}", StringComparison.Ordinal))];
}
