namespace Orrin.Data.Tables;

/// <summary>A bonus for strengthening all eight slots.</summary>
public class EquipStrengthenSuit : ITemplate<int>
{
    public int ID { get; set; }

    /// <summary>The level that each slot needs.</summary>
    public int StrLowerLvl { get; set; }
    [KeyOf(typeof(EquipStrengthenPackData))] public int StrActivePkg { get; set; }

    public int GetKey() => ID;
}

[Asset("EquipStrengthenSuit")]
public class EquipStrengthenSuitData : TemplateDict<int, EquipStrengthenSuit>;
