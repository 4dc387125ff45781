namespace Orrin.Data.Tables;

/// <summary>The price of strengthening an equipment slot.</summary>
public class EquipStrengthen : ITemplate<int>
{
    /// <summary>The level that the step reaches without luck.</summary>
    public int ID { get; set; }
    public int Money { get; set; }

    /// <summary>How many strengthening stones it takes.</summary>
    public int Material { get; set; }

    public int GetKey() => ID;
}

[Asset("EquipStrengthen")]
public class EquipStrengthenData : TemplateDict<int, EquipStrengthen>;
