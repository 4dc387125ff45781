/*
 * Keys each meridian level by ID; its PropertyPak refers to the same attribute table that bian
 * stones draw on.
 */
namespace Orrin.Data.Tables;

public class TplMeridianLevel : ITemplate<int>
{
    public int ID { get; set; }
    public int NeedExp { get; set; }

    /// <summary>What it grants.</summary>
    [KeyOf(typeof(BianstoneAttributePackData))] public int PropertyPak { get; set; }

    public int GetKey() => ID;
}

[Asset("MeridianLevel")]
public class MeridianLevelData : TemplateDict<int, TplMeridianLevel>;
