namespace Orrin.Data.Tables;

/// <summary>A level of a mark: its bonus, and the prices of refining and of the next level.</summary>
public class MarkLevelUp : ITemplate<string>
{
    [KeyOf(typeof(MarkData))] public string markID { get; set; } = "";
    public int level { get; set; }

    /// <summary>The copper for the next level.</summary>
    public int lvUpCoin { get; set; }

    /// <summary>The copper for refining once.</summary>
    public int onceCost { get; set; }

    /// <summary>The item for refining once as "id:count".</summary>
    [Source] public string onceCostList { get; set; } = "";

    /// <summary>The item for the next level as "id:count".</summary>
    [Source] public string lvCostList { get; set; } = "";
    public string extraDes { get; set; } = "";
    public int extraPackage { get; set; }
    public int activatePropPackage { get; set; }
    [Derived][ItemKey] public string lvUpId { get; set; } = "";
    [Derived] public int lvUpNum { get; set; }
    [Derived][ItemKey] public string batiseItemID { get; set; } = "";
    [Derived] public int batisNum { get; set; }

    public string GetKey() => $"{markID}_{level}";

    public void Init()
    {
        (lvUpId, lvUpNum) = TemplateUtilTools.ParseKeyNumber(lvCostList);
        (batiseItemID, batisNum) = TemplateUtilTools.ParseKeyNumber(onceCostList);
    }
}

[Asset("MarkLevelUp")]
public class MarkLevelUpData : TemplateDict<string, MarkLevelUp>
{
    public MarkLevelUp? GetMarkLevelUp(string markId, int level) => GetTemplate($"{markId}_{level}");
}
