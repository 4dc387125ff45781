/*
 * Holds the barriers of battles and selects them by type or by a text of IDs. Both methods return
 * new lists that share the table's rows.
 */
using System.Linq;

namespace Orrin.Data.Tables;

public class CampBattlePassTpl : ITemplate<int>
{
    public int ID { get; set; }
    public int Type { get; set; }
    public string EffectPath { get; set; } = "";
    public string oriEffectPos { get; set; } = "";
    public float EffectYRot { get; set; }
    public float EffectXScale { get; set; }
    public int MapCollisionId { get; set; }
    public int OpenIndex { get; set; }

    public int GetKey() => ID;
}

/// <summary>The barriers of battles.</summary>
[Asset("CampBattlePass")]
public class CampBattlePassData : TemplateDict<int, CampBattlePassTpl>
{
    public List<CampBattlePassTpl> GetDataByType(int type) => [.. data.Where(row => row.Type == type)];

    /// <summary>
    /// Looks up each number by key. GetTemplate gives null for an unknown ID, and OfType drops it,
    /// so the list can be shorter than the text.
    /// </summary>
    public List<CampBattlePassTpl> GetDataByIdStr(string idStr) =>
        [.. TemplateUtilTools.Numbers(idStr).Select(GetTemplate).OfType<CampBattlePassTpl>()];
}
