namespace Orrin.Data.Tables;

/// <summary>A level of a partner: what reaching it takes, and what it brings.</summary>
public class PartnerLevelTpl : ITemplate<string>
{
    [KeyOf(typeof(PartnerMainData))] public string partnerID { get; set; } = "";
    public int Level { get; set; }
    [ItemKey] public string consumeItem { get; set; } = "";
    public int consumeItemN { get; set; }

    /// <summary>The partner's own values.</summary>
    [KeyOf(typeof(PartnerFightPackageData))] public int ThisAP { get; set; }

    /// <summary>What the role gains while the partner fights, and while it helps.</summary>
    [KeyOf(typeof(PartnerAddPackageData))] public int FightAP { get; set; }
    [KeyOf(typeof(PartnerAddPackageData))] public int HelpAP { get; set; }

    public string GetKey() => $"{partnerID}_{Level}";
}

[Asset("PartnerLevel")]
public class PartnerLevelData : TemplateDict<string, PartnerLevelTpl>
{
    public PartnerLevelTpl? GetLevelInfoByIDAndLevel(string partnerId, int level) => Find($"{partnerId}_{level}");
}
