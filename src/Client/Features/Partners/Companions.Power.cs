using Orrin.Client.Features.Character;

namespace Orrin.Client.Features.Partners;

/// <summary>How the awakened weapon counts for a partner's own attributes.</summary>
public enum PartnerAwakePropAdd
{
    Add = 0,

    /// <summary>At its level before the last upgrade.</summary>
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

// The attributes that partners add. They are only for display: the server calculates them itself.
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

    /// <summary>One of the partners' attribute packs, or null.</summary>
    public static PropPackNew? GetPartnerAddPackage(int packageID) =>
        TemplateManager.GetTemplateData<PartnerAddPackageData>()?.Find(packageID);

    /// <summary>What a partner adds to the role as a helper.</summary>
    public static PropPackNew GetHelpPackageByPartnerInfo(PartnerDataViewObjectItem partnerData) => Packages.Help(partnerData.Growth);

    /// <summary>What all helpers add together.</summary>
    public PropPackNew GetAllHelpPackageByPartnerInfo() =>
        partnerHelpRecordData.GetPartnerHelpList().Select(static slot => slot.GetPartnerVo()).OfType<PartnerDataViewObjectItem>()
            .Aggregate(new PropPackNew(), static (sum, partner) => sum.CombinePack(GetHelpPackageByPartnerInfo(partner))!);

    /// <summary>What a partner adds to the role while fighting beside it.</summary>
    public static PropPackNew GetFightAddPackageByPartnerInfo(PartnerDataViewObjectItem partnerData) => Packages.Fight(partnerData.Growth);

    /// <summary>A partner's own attack and critical hits.</summary>
    /// <param name="awakeLevel">The weapon's level for <c>Add</c>; 0 for its current level.</param>
    public static PropPackNew GetSelfPackageByPartnerInfo(
        PartnerDataViewObjectServerItem partnerData, PartnerAwakePropAdd type, int awakeLevel = 0)
    {
        string weapon = partnerData.GetPetMainTpl()?.AwakenWeapon ?? "";
        int currentLevel = SkillsOfPartners.GetPartnerSkillLevel(weapon);
        int level = type switch
        {
            PartnerAwakePropAdd.Add => awakeLevel != 0 ? awakeLevel : currentLevel,
            PartnerAwakePropAdd.DecLevel => Math.Min(currentLevel - 1, s_previousWeaponLevel),
            _ => 0,
        };
        return Packages.Own(partnerData.Growth, TemplateUtilTools.IntParse(weapon), level);
    }

    public static float GetFightValueByPetInfo(PartnerDataViewObjectItem petVo, PartnerAwakePropAdd type) =>
        UtilsProp.GetBattleAbility(GetSelfPackageByPartnerInfo(petVo, type), 1);

    /// <summary>The progress of all partners together, as one number.</summary>
    public static int GetTotalRoleRatio() =>
        Owned.Values.Sum(static partner => (20 * partner.starLevel) + partner.level + (3 * partner.stepLevel));

    /// <summary>The id of the pack that a bond grants at a level, or an empty text.</summary>
    public static string GetBondPackageAddID(string BondID, int Level) =>
        TemplateManager.GetTemplateData<PartnerBondLevelData>()?.GetBondLevelDataByBondIDAndLevel(BondID, Level) is { } row
            ? $"{row.packageID}"
            : "";

    /// <summary>The attributes in a bond's pack.</summary>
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
