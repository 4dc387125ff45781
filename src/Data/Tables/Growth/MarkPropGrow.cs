using System.Linq;
using Orrin.Framework;

namespace Orrin.Data.Tables;

/// <summary>The attributes that refining a mark can raise.</summary>
public enum AttrType
{
    NULL = 0,
    HP = 1,
    ATT = 2,
    DEF = 3,
    CRITICAL = 4,
    DOD = 5,
    HIT = 6,
    THOUGH = 7,
    MISS = 8,
    Str = 9,
    Dex = 10,
    Sta = 11,
}

/// <summary>An attribute of a mark at a level.</summary>
public class MarkPropGrowTemplate : ITemplate<string>
{
    public string ID { get; set; } = "";
    [KeyOf(typeof(MarkData))] public string markID { get; set; } = "";
    public int level { get; set; }
    public string propName { get; set; } = "";

    /// <summary>What the mark grants at the level, without refining.</summary>
    public int value { get; set; }
    public float rate { get; set; }

    /// <summary>The maximum of refining.</summary>
    public int conciseMax { get; set; }
    public int min { get; set; }
    public int max { get; set; }

    public string GetKey() => ID;
}

/// <summary>An attribute of a mark at a level, with its refined amount.</summary>
public class Attri
{
    public AttrType type { get; set; }
    public float rate { get; set; }
    public int conciseMax { get; set; }
    public string propName { get; set; } = "";

    /// <summary>The refined amount.</summary>
    public int value { get; set; }
    public int haveValue { get; set; }

    public bool canBreak => value >= conciseMax;

    public void Reset() => value = 0;
}

/// <summary>The attributes of a mark by its level.</summary>
public class MarkPropGrowInfo
{
    public string markId { get; set; } = "";
    public Dictionary<int, List<Attri>> attrDic { get; } = [];

    /// <summary>Whether every attribute of the level is fully refined.</summary>
    public bool CanBreak(int level) =>
        attrDic.TryGetValue(level, out var attributes) && attributes.TrueForAll(attribute => attribute.canBreak);
}

[Asset("MarkPropGrow")]
public class MarkPropGrowData : TemplateDict<string, MarkPropGrowTemplate>
{
    [NotStored] public Dictionary<string, MarkPropGrowInfo> markPropGrowDic { get; } = [];

    public override void Init()
    {
        markPropGrowDic.Clear();
        base.Init();
    }

    public MarkPropGrowInfo? GetMarkPropById(string markId) => markPropGrowDic.GetValueOrDefault(markId);

    public int getMaxLevel(string markId) => GetMarkPropById(markId)?.attrDic.Keys.Max() ?? 0;

    /// <summary>What a mark grants of an attribute at its level, without refining.</summary>
    public float GetHaveValueByIDAndPropType(Mark mark, string propName) => Find(mark, mark.level, propName)?.haveValue ?? 0;

    /// <summary>What a mark grants of an attribute at its next level, without refining.</summary>
    public float GetNextLvHaveValueByIDAndPropType(Mark mark, string propName) => Find(mark, mark.level + 1, propName)?.haveValue ?? 0;

    /// <summary>The maximum of refining an attribute at a mark's next level.</summary>
    public float GetNextLvPropByIDAndPropType(Mark mark, string propName) => Find(mark, mark.level + 1, propName)?.conciseMax ?? 0;

    /// <summary>Resets the refined amounts of all attributes.</summary>
    public void ResetMarkValue()
    {
        foreach (var attribute in markPropGrowDic.Values.SelectMany(mark => mark.attrDic.Values).SelectMany(attributes => attributes))
            attribute.Reset();
    }

    public static AttrType getAttType(string name) => name switch
    {
        "HPAdd" => AttrType.HP,
        "AttackAdd" => AttrType.ATT,
        "DefendAdd" => AttrType.DEF,
        "CritAdd" => AttrType.CRITICAL,
        "DOD" => AttrType.DOD,
        "HitAdd" => AttrType.HIT,
        "TougAdd" => AttrType.THOUGH,
        "MissAdd" => AttrType.MISS,
        "Str" => AttrType.Str,
        "Dex" => AttrType.Dex,
        "Sta" => AttrType.Sta,
        _ => AttrType.NULL,
    };

    protected override void OnRowFinished(MarkPropGrowTemplate row)
    {
        if (!markPropGrowDic.TryGetValue(row.markID, out var mark))
            markPropGrowDic.Add(row.markID, mark = new MarkPropGrowInfo { markId = row.markID });
        if (!mark.attrDic.TryGetValue(row.level, out var attributes))
            mark.attrDic.Add(row.level, attributes = []);
        attributes.Add(new Attri
        {
            type = getAttType(row.propName),
            rate = row.rate,
            conciseMax = row.conciseMax,
            propName = row.propName,
            haveValue = row.value,
        });
    }

    private Attri? Find(Mark mark, int level, string propName) =>
        GetMarkPropById(mark.id)?.attrDic.GetValueOrDefault(level)?.Find(attribute => attribute.propName == propName);
}
