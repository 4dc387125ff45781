namespace Orrin.Data.Tables;

/// <summary>The bonus for a number of stones with the same kind of soul.</summary>
public class TplBianStone : ITemplate<string>
{
    public int id { get; set; }
    public int SoulType { get; set; }
    public int SoulNum { get; set; }
    [KeyOf(typeof(BianstoneAttributePackData))] public int SoulPackageId { get; set; }

    public string GetKey() => $"{SoulType}_{SoulNum}";
}

[Asset("BianstoneSoul")]
public class BianstoneSoulData : TemplateDict<string, TplBianStone>;
