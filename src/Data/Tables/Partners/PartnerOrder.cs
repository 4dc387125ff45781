namespace Orrin.Data.Tables;

/// <summary>A step of a partner: what reaching it takes, and what it brings.</summary>
public class PartnerOrderTpl : ITemplate<string>
{
    [KeyOf(typeof(PartnerMainData))] public string partnerID { get; set; } = "";
    public int StepLevel { get; set; }
    public int needPetLevel { get; set; }
    public int maxSL { get; set; }
    [ItemKey] public string consumeItem { get; set; } = "";
    public int consumeItemN { get; set; }

    /// <summary>The partner's own values.</summary>
    [KeyOf(typeof(PartnerFightPackageData))] public int ThisAP { get; set; }

    /// <summary>What the role gains while the partner fights, and while it helps.</summary>
    [KeyOf(typeof(PartnerAddPackageData))] public int FightAP { get; set; }
    [KeyOf(typeof(PartnerAddPackageData))] public int HelpAP { get; set; }

    public string GetKey() => $"{partnerID}_{StepLevel}";
}

[Asset("PartnerOrder")]
public class PartnerOrderData : TemplateDict<string, PartnerOrderTpl>
{
    public PartnerOrderTpl? GetStepsInfoByIDAndStepsLevel(string partnerId, int step) => Find($"{partnerId}_{step}");
}
