using Orrin.Client.Features.Character;
using Orrin.Client.Resources;

namespace Orrin.Client.Features.Partners;

/// <summary>Texts about partners.</summary>
public static class PartnerTexts
{
    private const string PrincessSkill = "M2000300_S2";
    private const string TalentIcon = ResourceDefine.IconItemPath + "Pet_Talent_";

    /// <summary>The colour of a partner's name, which is that of the partner's token.</summary>
    public static string GetPartnerColorName(string partnerID) => TokenOf(partnerID)?.nameColor ?? "";

    /// <summary>A partner's name in its colour.</summary>
    public static string GetPartnerColorNameStr(string partnerID) => Find(partnerID) is { } partner
        ? UtilTools.FormatWith(TextManager.GetUIString("RolePanel_Bond_isActivated"), GetPartnerColorName(partnerID),
            TextManager.GetNameString(partner.partnerName))
        : "";

    /// <summary>A partner's name in its colour, or in grey if the player doesn't have the partner.</summary>
    public static string GenerateBondRoleName(string petID) => Companions.Owned.ContainsKey(petID)
        ? GetPartnerColorNameStr(petID)
        : UtilTools.FormatWith(TextManager.GetString("RolePanel_Bond_notActivated"),
            TextManager.GetNameString(Find(petID)?.partnerName ?? petID));

    /// <summary>The square frame of a token's quality.</summary>
    public static string GeneratePartnerFrameStrSquare(string ItemID) =>
        UtilsProp.GetItemInfo(ItemID, 0) is { } item ? $"{ResourceDefine.IconFramePath}role{item.iColorLevel}" : "";

    /// <summary>A partner's quality, from 0 to 5.</summary>
    public static int QualityOf(string partnerID) => TokenOf(partnerID)?.iColorLevel ?? 0;

    public static string IconOfTalent(PartnerGiftTpl gift) => $"{TalentIcon}{gift.Icon}";

    public static string NameOfTalent(string giftID) => TextManager.GetNameString(giftID + "Name")!;

    /// <summary>Describes a formed bond by its next level, and any other by its partners and attributes.</summary>
    public static string ShowBondDesc(string bondID, BondState bondState, int boundLevel) =>
        bondState == BondState.BOND_STATE_ACTIVED ? ShowBondAddDesc(bondID, boundLevel) : ShowBondDesc(bondID, boundLevel);

    /// <summary>The attributes and the condition of a bond's next level. For the last level, only its own attributes.</summary>
    public static string ShowBondAddDesc(string BondID, int level)
    {
        if (TemplateManager.GetTemplateData<PartnerBondLevelData>()?.GetBondLevelDataByBondIDAndLevel(BondID, level + 1) is not { } next)
            return $"{TextManager.GetUIString("RolePanel_BondLevelMax")}\n{GenerateBondDesc(Companions.GetBondPackageAddID(BondID, level))}";

        string text = GenerateBondDesc($"{next.packageID}") + "\n";
        string format = next.Condition.Split(',')[0] switch
        {
            "Level" => "RolePanel_BondFormat4",
            "StepLevel" => "RolePanel_BondFormat5",
            "StarLevel" => "RolePanel_BondFormat3",
            _ => "",
        };
        return next.Condition.Split(',') is [var kind, var value] && format.Length > 0
            ? text + UtilTools.FormatWith(TextManager.GetString(format)!, TextManager.GetString(kind), value, level + 1)
            : text;
    }

    /// <summary>The partners of a bond, and its attributes at a level.</summary>
    public static string ShowBondDesc(string BondID, int Level)
    {
        string[] partners = TemplateManager.GetTemplateData<PartnerBondData>()?.GetBondInfoByBondID(BondID)?.bondPetArray ?? [];
        return $"{TextManager.GetString("RolePanel_BondFormat1")} {string.Join(", ", partners.Select(GenerateBondRoleName))}\n{GenerateBondDesc(Companions.GetBondPackageAddID(BondID, Math.Max(Level, 1)))}";
    }

    public static string GenerateBondDesc(string bondAddpkgID) =>
        string.Join(", ", Companions.GetBondPackageAddValue(bondAddpkgID).Select(Describe));

    public static string Describe(PartnerBondAddProperty attribute) =>
        UtilTools.FormatWith(TextManager.GetUIString("RolePanel_BondFormat2_1"), attribute.propertyName, attribute.propertyValue);

    /// <summary>What a skill does at a level.</summary>
    public static string ShowSkillDes(string skill, int level) => skill == PrincessSkill
        ? ShowSkillDesForPrincess(TextManager.GetString("Des" + skill)!, level)
        : UtilTools.SkillDesc("Des" + skill, $"{skill}_{level}");

    /// <summary>The text of a skill whose effect also depends on the player's level.</summary>
    public static string ShowSkillDesForPrincess(string uistring, int level)
    {
        if (ObjectManager.mRole is not { } role)
            return "";
        double x = role.mLevel;
        return UtilTools.FormatWith(uistring, (int)(((level * 0.003) + 0.8) * ((0.012 * x * x * x) + (0.24 * x * x) - (4.8 * x) + 72)));
    }

    /// <summary>The icon of a partner's skill or weapon, or an empty text.</summary>
    public static string GetPartnerSkillIcon(string skillID) =>
        TemplateManager.GetTemplateData<PartnerSkillInfoData>()?.GetSkillInfoByID(skillID) is not { } skill ? ""
            : skillID.StartsWith('M') ? "PetSkillIcon" + skill.skillID : skill.Icon;

    /// <summary>Shows a partner's attack and critical hits before and after an improvement.</summary>
    /// <param name="type">The improvement. For <see cref="PartnerShowType.Active"/>, only the first list is filled.</param>
    public static void RefreshPropertyTextList(
        PartnerShowType type, PartnerDataViewObjectItem piv, List<Text> lastPropertyList, List<Text> curPropertyList)
    {
        PartnerAwakePropAdd weaponBefore = type switch
        {
            PartnerShowType.AwakeWeapon => PartnerAwakePropAdd.DecLevel,
            PartnerShowType.Awake => PartnerAwakePropAdd.NoAdd,
            _ => PartnerAwakePropAdd.Add,
        };
        Write(lastPropertyList, Companions.GetSelfPackageByPartnerInfo(piv, weaponBefore));
        Write(curPropertyList,
            type == PartnerShowType.Active ? null
                : Companions.GetSelfPackageByPartnerInfo(WithImprovement(type, piv), PartnerAwakePropAdd.Add));
    }

    /// <summary>Fills lines with the attributes of a pack. The remaining lines are cleared.</summary>
    public static void Write(IReadOnlyList<Text> lines, PropPackNew? pack)
    {
        List<BasePackInfo> attributes = UtilsProp.GetPropPack(pack);
        foreach (var (i, line) in lines.Index())
            line.Content = i < attributes.Count ? $"{TextManager.GetUIString(attributes[i].ValueName)}: {attributes[i].ValueNum}" : "";
    }

    /// <summary>A copy of the partner with the new star or step, if there is one: the server sends the properties later.</summary>
    private static PartnerDataViewObjectItem WithImprovement(PartnerShowType type, PartnerDataViewObjectItem partner)
    {
        var improved = new PartnerDataViewObjectItem
        {
            partnerID = partner.partnerID,
            level = partner.level,
            stepLevel = partner.stepLevel,
            starLevel = partner.starLevel
        };
        if (type == PartnerShowType.Star
            && TemplateManager.GetTemplateData<PartnerStarData>()
                ?.GetStarInfoByIDAndStarLevel(partner.partnerID, partner.starLevel + 1) is not null)
            improved.starLevel++;
        if (type == PartnerShowType.Step
            && TemplateManager.GetTemplateData<PartnerOrderData>()
                ?.GetStepsInfoByIDAndStepsLevel(partner.partnerID, partner.stepLevel + 1) is not null)
            improved.stepLevel++;
        return improved;
    }

    private static PartnerMainTpl? Find(string partnerID) => TemplateManager.GetTemplateData<PartnerMainData>()?.Find(partnerID);

    private static ItemInfo? TokenOf(string partnerID) =>
        Find(partnerID) is { } partner ? UtilsProp.GetItemInfo(partner.activeItemID, 0) : null;
}
