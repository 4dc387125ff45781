using Orrin.Client.Features.Character;

namespace Orrin.Client.Features.Partners;

/// <summary>How the awakened weapon counts for a partner's own attributes.</summary>
public enum PartnerAwakePropAdd
{
    Add = 0,

    /// <summary>As it was before it became better.</summary>
    DecLevel = 1,
    NoAdd = 2,
}

/// <summary>An attribute that a bond grants.</summary>
public sealed record PartnerBondAddProperty(PartnerBondAddProperty.PartnerProperty type, string propertyName, float propertyValue)
{
    public enum PartnerProperty
    {
        MaxHP = 0,
        MinAttack = 1,
        Defend = 2,
        Hit = 3,
        Miss = 4,
        Crit = 5,
        Toug = 6,
        Dex = 7,
        Str = 8,
        Sta = 9,
        None = 10,
    }
}

// What partners add. Nothing here reaches the server, which counts for itself.
public sealed partial class Companions
{
    private static readonly (string Attribute, PartnerBondAddProperty.PartnerProperty Kind)[] s_bondAttributes =
    [
        ("Dex", PartnerBondAddProperty.PartnerProperty.Dex), ("Sta", PartnerBondAddProperty.PartnerProperty.Sta),
        ("Str", PartnerBondAddProperty.PartnerProperty.Str), ("HPAdd", PartnerBondAddProperty.PartnerProperty.MaxHP),
        ("AttackAdd", PartnerBondAddProperty.PartnerProperty.MinAttack), ("DefendAdd", PartnerBondAddProperty.PartnerProperty.Defend),
        ("HitAdd", PartnerBondAddProperty.PartnerProperty.Hit), ("MissAdd", PartnerBondAddProperty.PartnerProperty.Miss),
        ("CritAdd", PartnerBondAddProperty.PartnerProperty.Crit), ("TougAdd", PartnerBondAddProperty.PartnerProperty.Toug),
    ];

    private static PartnerPackages Packages => new(
        TemplateManager.GetTemplateData<PartnerLevelData>()!, TemplateManager.GetTemplateData<PartnerOrderData>()!,
        TemplateManager.GetTemplateData<PartnerStarData>()!,
        TemplateManager.GetTemplateData<PartnerFightPackageData>()!, TemplateManager.GetTemplateData<PartnerAddPackageData>()!,
        TemplateManager.GetTemplateData<PassiveSkillLvUpData>()!);

    /// <summary>A pack that partners grant, or null.</summary>
    public static PropPackNew? GetPartnerAddPackage(int packageID) =>
        TemplateManager.GetTemplateData<PartnerAddPackageData>()?.Find(packageID);

    /// <summary>What a partner adds to the role as a helper.</summary>
    public static PropPackNew GetHelpPackageByPartnerInfo(PartnerDataViewObjectItem partnerData) => Packages.Help(partnerData.Growth);

    /// <summary>What all helpers add together.</summary>
    public PropPackNew GetAllHelpPackageByPartnerInfo() =>
        partnerHelpRecordData.GetPartnerHelpList().Select(static place => place.GetPartnerVo()).OfType<PartnerDataViewObjectItem>()
            .Aggregate(new PropPackNew(), static (sum, partner) => sum.CombinePack(GetHelpPackageByPartnerInfo(partner))!);

    /// <summary>What a partner adds to the role while he fights beside it.</summary>
    public static PropPackNew GetFightAddPackageByPartnerInfo(PartnerDataViewObjectItem partnerData) => Packages.Fight(partnerData.Growth);

    /// <summary>A partner's own attack and critical hits.</summary>
    /// <param name="awakeLevel">Counts his weapon at this level; 0 at the one that it has.</param>
    public static PropPackNew GetSelfPackageByPartnerInfo(
        PartnerDataViewObjectServerItem partnerData, PartnerAwakePropAdd type, int awakeLevel = 0)
    {
        string weapon = partnerData.GetPetMainTpl()?.AwakenWeapon ?? "";
        int known = SkillsOfPartners.GetPartnerSkillLevel(weapon);
        int level = type switch
        {
            PartnerAwakePropAdd.Add => awakeLevel != 0 ? awakeLevel : known,
            PartnerAwakePropAdd.DecLevel => Math.Min(known - 1, s_weaponBefore),
            _ => 0,
        };
        return Packages.Own(partnerData.Growth, TemplateUtilTools.IntParse(weapon), level);
    }

    public static float GetFightValueByPetInfo(PartnerDataViewObjectItem petVo, PartnerAwakePropAdd type) =>
        UtilsProp.GetBattleAbility(GetSelfPackageByPartnerInfo(petVo, type), 1);

    /// <summary>How far all partners have come, in one number.</summary>
    public static int GetTotalRoleRatio() =>
        Owned.Values.Sum(static partner => (20 * partner.starLevel) + partner.level + (3 * partner.stepLevel));

    /// <summary>The pack that a bond grants at a level, as a text; empty when it grants none.</summary>
    public static string GetBondPackageAddID(string BondID, int Level) =>
        TemplateManager.GetTemplateData<PartnerBondLevelData>()?.GetBondLevelDataByBondIDAndLevel(BondID, Level) is { } row
            ? $"{row.packageID}"
            : "";

    /// <summary>What such a pack holds.</summary>
    public static List<PartnerBondAddProperty> GetBondPackageAddValue(string bondAddpkgID)
    {
        if (GetPartnerAddPackage(TemplateUtilTools.IntParse(bondAddpkgID)) is not { } pack)
            return [];
        OrderedDictionary<string, float> amounts = pack.GetPropsList();
        return
        [
            .. s_bondAttributes.Where(attribute => amounts.ContainsKey(attribute.Attribute))
                .Select(attribute => new PartnerBondAddProperty(attribute.Kind,
                    TextManager.GetString(attribute.Attribute)!, amounts[attribute.Attribute])),
        ];
    }
}
