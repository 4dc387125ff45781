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
}

[Asset("PropPack/EquipAddPack")]
public class EquipAddPackData : TemplateDict<string, EquipAddPackTpl>;
