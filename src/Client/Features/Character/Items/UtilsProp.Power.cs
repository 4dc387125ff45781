using System.Globalization;

namespace Orrin.Client.Features.Character;

// Power: the sum of attribute values, weighted by the player's career or level.
public static partial class UtilsProp
{
    public static float BaseCalcPower(string propName, float propValue)
    {
        if (propValue == 0 || ObjectManager.mRole is not { } role
            || TemplateManager.GetTemplateData<RoleBattleAbilityValueData>() is not { } values)
            return 0;

        float? weight = (role.job, values.Find(propName)) switch
        {
            (1, { } row) => row.Rate1,
            (2, { } row) => row.Rate2,
            (3, { } row) => row.Rate3,
            (_, null) => TemplateManager.GetTemplateData<RoleBattleAbilityRateData>()?.Find(role.mLevel)?.GetRate(propName),
            _ => null,
        };
        if (weight == null)
            LogSystem.LogFormat("Unknown BattleAbility:{0}", propName);
        return propValue * (weight ?? 0);
    }

    public static int CalcBattleAbility(IReadOnlyDictionary<string, int> propList)
        => RoundUp(propList.Sum(attribute => BaseCalcPower(attribute.Key, attribute.Value)));

    /// <param name="ratio">Multiplies the attributes.</param>
    public static int GetBattleAbility(PropPackNew? propPack, float ratio)
        => propPack == null ? 0 : RoundUp(propPack.GetPropsList().Sum(attribute => BaseCalcPower(attribute.Key, attribute.Value * ratio)));

    /// <summary>The power of a piece of equipment, without its slot's strengthening.</summary>
    public static float GetEquipBattleAbility(EquipItemInfo? equipInfo) => equipInfo == null ? 0
        : GetBattleAbility(GetEquipBasePropPack(equipInfo, 0), 1)
            + PowerOf([.. GetEquipExtraProp(equipInfo), .. GetEquipSpecialProp(equipInfo)]);

    public static int GetSelfEquipBattleAbility(EquipItemInfo? equipInfo) => RoundUp(GetEquipBattleAbility(equipInfo));

    /// <summary>The power of a piece of equipment in a slot with this strengthening level.</summary>
    public static float GetEquipBattleAbility(EquipItemInfo? equipInfo, int strengthened) => equipInfo == null ? 0
        : GetEquipBattleAbility(equipInfo) + GetBattleAbility(TemplateManager.GetTemplateData<EquipStrengthenPackData>()?
            .StepOf(EquipClientData.WithQuality(equipInfo.strID, equipInfo.iColorLevel)), strengthened);

    /// <summary>The power of a bian stone: its base and its random attributes.</summary>
    public static int GetPackageBianStonePower(PackDataViewBaseItem item)
        => RoundUp(GetBattleAbility(PropManager.GetMeridianPack(item.basePackage), 1)
            + PowerOf(item.packageDic.Values.SelectMany(group => group).Where(id => id > 0).Select(PropManager.GetBaseInfo)));

    public static int GetSkillBattleAbilityFormula(string skillId, int skillLv)
        => GetRewardExpFormula(TemplateManager.GetTemplateData<RoleBattleAbilityFormulaData>()?.Find(skillId)?.CalFormula, skillLv);

    /// <summary>The result of a formula, rounded down. "P1", "#Level" and names such as "Role#Level" stand for the level.</summary>
    public static int GetRewardExpFormula(string? formula, int level)
        => (int)MathF.Floor(Expression.Express(formula, name => name == "P1" || name.Split('#') is [_, "Level", ..] ? level : null));

    // Amounts such as "12~20" or "5%" don't count.
    private static float PowerOf(IEnumerable<BasePackInfo> attributes) => attributes.Sum(attribute => BaseCalcPower(attribute.ValueName,
        float.TryParse(attribute.ValueNum, NumberStyles.Float, CultureInfo.InvariantCulture, out float amount) ? amount : 0));

    private static int RoundUp(float power) => (int)MathF.Ceiling(power);
}
