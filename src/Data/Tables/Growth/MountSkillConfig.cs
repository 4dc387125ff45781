namespace Orrin.Data.Tables;

/// <summary>The price of raising a mount's skill from a level.</summary>
public class MountSkillConfig : ITemplate<string>
{
    public string skillId { get; set; } = "";

    /// <summary>The level before.</summary>
    public int level { get; set; }
    public string id { get; set; } = "";

    /// <summary>The item as "id:count".</summary>
    [ItemKey] public string upgradeItem { get; set; } = "";

    /// <summary>The price as "currency:amount".</summary>
    public string upgradeCapitals { get; set; } = "";
    [Derived] public string itemId { get; set; } = "";
    [Derived] public int needNum { get; set; }
    [Derived] public int needGoldCoin { get; set; }

    public string GetKey() => $"{skillId}{level}";

    public void Init()
    {
        if (upgradeItem == "")
            return;

        (itemId, needNum) = TemplateUtilTools.ParseKeyNumber(upgradeItem);
        (_, needGoldCoin) = TemplateUtilTools.ParseKeyNumber(upgradeCapitals);
    }
}

[Asset("MountSkillConfig")]
public class MountSkillConfigData : TemplateDict<string, MountSkillConfig>
{
    /// <summary>The row of a skill's id and level, written together.</summary>
    public MountSkillConfig? GetMountSkillConfig(string key) => Find(key);
}
