/*
 * Describes groups of partners that share a bonus and sorts them by camp for display. Each row
 * splits its partner ids into an array, and the table's Init fills one list per camp from the
 * loaded rows, so the camp lists are empty until it has run.
 */
using System.Linq;
using Orrin.Framework;

namespace Orrin.Data.Tables;

/// <summary>A group of partners with a common bonus.</summary>
public class PartnerBondTpl : ITemplate<string>
{
    [Derived] public string[] bondPetArray { get; set; } = [];
    public string bondID { get; set; } = "";
    [KeyOf(typeof(PartnerMainData))][Source] public string bondPets { get; set; } = "";

    /// <summary>The camp whose list shows the bond: 1 jianghu, 2 chaoting, 0 none.</summary>
    public int campType { get; set; }
    [RunTime] public int sortWeight { get; set; }

    public string GetKey() => bondID;

    /// <summary>
    /// Splitting an empty string gives one empty entry, not an empty array.
    /// </summary>
    public void Init() => bondPetArray = bondPets.Split(',');
}

[Asset("PartnerBond")]
public class PartnerBondData : TemplateDict<string, PartnerBondTpl>
{
    private const int Jianghu = 1;
    private const int Chaoting = 2;

    /// <summary>The bonds of the camp jianghu.</summary>
    [NotStored] public List<PartnerBondTpl> jiangList { get; } = [];

    /// <summary>The bonds of the camp chaoting.</summary>
    [NotStored] public List<PartnerBondTpl> chaoList { get; } = [];

    public override void Init()
    {
        base.Init();
        // Both lists outlive a call of Init, so without clearing them a second call would add
        // every bond twice.
        jiangList.Clear();
        chaoList.Clear();
        jiangList.AddRange(data.Where(bond => bond.campType == Jianghu));
        chaoList.AddRange(data.Where(bond => bond.campType == Chaoting));
    }

    public PartnerBondTpl? GetBondInfoByBondID(string bondId) => Find(bondId);

    public List<PartnerBondTpl> GetBonds() => [.. data];

    /// <summary>
    /// Hands out the table's own lists, so a caller that changes one changes it for all, unlike
    /// GetBonds, which returns a new list. Any other camp, including 0, gives null.
    /// </summary>
    public List<PartnerBondTpl>? GetBondsByCampType(int camp) => camp switch
    {
        Jianghu => jiangList,
        Chaoting => chaoList,
        _ => null,
    };
}
