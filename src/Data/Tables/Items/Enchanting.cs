namespace Orrin.Data.Tables;

/// <summary>A soul for an equipment slot, in one class and at one level of it.</summary>
public class EnchantingInfo : ItemInfo
{
    public string strEquipType { get; set; } = "";
    public int strSoulType { get; set; }
    public int iAmount { get; set; }
    [KeyOf(typeof(EnchantBasePackData))] public string strBasePackage { get; set; } = "";
    public int iLevel { get; set; }

    /// <summary>The soul of the next level.</summary>
    [KeyOf(typeof(EnchantingData))] public string strUpItem { get; set; } = "";
    public int iSoulClass { get; set; }

    /// <summary>The points that one such item adds.</summary>
    public int iSoulPoint { get; set; }

    /// <summary>The points that fill the level.</summary>
    public int iUpAmount { get; set; }
    public int iUpLevel { get; set; }
    public string strEffectPath { get; set; } = "";

    /// <summary>The copper for the next class.</summary>
    public int iUpLevelCost { get; set; }

    /// <summary>The material for the next class as "id,count".</summary>
    public string iAdvanceItem { get; set; } = "";

    /// <summary>The soul of the next class.</summary>
    [KeyOf(typeof(EnchantingData))] public string iAdvanceSoul { get; set; } = "";
}

[Asset("Enchanting")]
public class EnchantingData : TemplateDict<string, EnchantingInfo>;
