namespace Orrin.Data.Tables;

/// <summary>The bonus for a role with a number of partners.</summary>
public class PartnerRecruitTpl : ITemplate<int>
{
    public int PartnerCount { get; set; }
    [KeyOf(typeof(PartnerAddPackageData))] public int MasterPackage { get; set; }

    public int GetKey() => PartnerCount;
}

[Asset("PartnerRecruit")]
public class PartnerRecruitData : TemplateDict<int, PartnerRecruitTpl>;
