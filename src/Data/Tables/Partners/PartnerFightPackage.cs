/*
 * Holds a partner's fighting values, such as health, attack range and defence, as plain rows found
 * by ID; nothing is calculated here, and the asset lies under PropPack, as its attribute shows.
 */
namespace Orrin.Data.Tables;

/// <summary>A partner's own values at a level or step.</summary>
public class PartnerFightPackageTpl : ITemplate<int>
{
    public int ID { get; set; }
    public int MaxHP { get; set; }
    public int MinAttack { get; set; }
    public int MaxAttack { get; set; }
    public int Defend { get; set; }
    public int Hit { get; set; }
    public int Miss { get; set; }
    public int Crit { get; set; }
    public int Toug { get; set; }
    public int BreakDefendRate { get; set; }

    public int GetKey() => ID;
}

[Asset("PropPack/PartnerFightPackage")]
public class PartnerFightPackageData : TemplateDict<int, PartnerFightPackageTpl>;
