/*
 * Holds the levels of each partner bond, with the condition and the bonus package of each. Bond id
 * and level together form the key, so a level is found directly.
 */
namespace Orrin.Data.Tables;

public class PartnerBondLevelTpl : ITemplate<string>
{
    [KeyOf(typeof(PartnerBondData))] public string bondID { get; set; } = "";
    public string Intro { get; set; } = "";
    public int bondLevel { get; set; }

    /// <summary>What all its partners must have reached, as "Level,20", "StepLevel,2" or "StarLevel,3".</summary>
    public string Condition { get; set; } = "";
    [KeyOf(typeof(PartnerAddPackageData))] public int packageID { get; set; }

    public string GetKey() => $"{bondID}_{bondLevel}";
}

[Asset("PartnerBondLevel")]
public class PartnerBondLevelData : TemplateDict<string, PartnerBondLevelTpl>
{
    /// <summary>
    /// Must build the key exactly as GetKey does: bond "5" at level 2 is "5_2".
    /// </summary>
    public PartnerBondLevelTpl? GetBondLevelDataByBondIDAndLevel(string bondId, int level) => Find($"{bondId}_{level}");
}
