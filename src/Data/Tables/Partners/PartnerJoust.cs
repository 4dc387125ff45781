namespace Orrin.Data.Tables;

/// <summary>The role level that jousting with a partner takes.</summary>
public class PartnerJoustTpl : ITemplate<string>
{
    [KeyOf(typeof(PartnerMainData))] public string PartnerID { get; set; } = "";
    public long LevelLimit { get; set; }

    public string GetKey() => PartnerID;
}

[Asset("PartnerJoust")]
public class PartnerJoustData : TemplateDict<string, PartnerJoustTpl>;
