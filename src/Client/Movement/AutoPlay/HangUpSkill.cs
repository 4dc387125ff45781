using Orrin.Client.Combat;
using Orrin.Client.Features;
using Orrin.Client.Role;

namespace Orrin.Client.Movement.AutoPlay;

/// <summary>
/// Chooses the next attack of auto combat. A combo of basic attacks continues while it reaches the target. Then comes a special skill that
/// is ready, else a new combo.
/// </summary>
public sealed class HangUpSkill
{
    private const int BasicAttack = 1;
    private const int SpecialSkill = 2;

    private HangUpSkillInfo[] _comboSkills = [];
    private HangUpSkillInfo[] _currentHangUpSkillList = [];
    private int _comboIndex;
    private bool _bNormalAttack;

    private static CRoleObject? Role => ObjectManager.mRole;

    /// <summary>The pause in seconds after a skill; below 0 for a skill that isn't in the settings.</summary>
    public float this[string id] => Find(id) switch
    {
        null => -1,
        { skillT: SpecialSkill } => Role?.RemainingSkillSeconds ?? 0,
        var attack => attack.combo_delay - (Role?.job == (int)RoleJob.slayer ? 0.1f : 0.2f),
    };

    /// <summary>Restarts the combo.</summary>
    /// <param name="initSkill">Also reads the skills again.</param>
    public void Reset(bool initSkill)
    {
        _comboIndex = 0;
        if (initSkill)
            InitSkillInfo();
    }

    /// <summary>The next skill for a target at this distance. Empty when none fits, and once at the end of each combo.</summary>
    public string GetSkill(float distance) => _bNormalAttack ? GetNor_Skill(distance) : GetSpe_Skill(distance);

    /// <summary>The next basic attack, for a role that can't use other skills; empty if none fits.</summary>
    /// <param name="first">The target is new, so the combo restarts.</param>
    public string GetSimpleNor_Skill(float distance, bool first)
    {
        if (first || _comboIndex >= _comboSkills.Length)
            _comboIndex = 0;
        return GetNor_Skill(distance);
    }

    /// <summary>The range of a skill; below 0 for an unknown one.</summary>
    public float SkillAttackDistance(string skillID) =>
        Find(skillID)?.MaxAttackDis ?? SkillControl.GetSkillInfo(skillID)?.AtkDistance ?? -1;

    private void InitSkillInfo()
    {
        if (Role is not { currentData: not null } role || role.GetHangUpSetting() is not { } setting)
            return;
        foreach (var entry in setting.hangUpList)
            if (SkillControl.GetSkillInfo(entry.id) is { } skill)
                (entry.combo_delay, entry.sprintDis, entry.iUseDist) = (skill.BetterHitTime, skill.SprintDis, skill.AtkDistance);
        _comboSkills = [.. setting.hangUpList.Where(entry => entry.skillT == BasicAttack)];
        _currentHangUpSkillList = [.. setting.hangUpList.Where(entry => entry.skillT == SpecialSkill)];
    }

    private string GetNor_Skill(float distance)
    {
        _bNormalAttack = _comboIndex < _comboSkills.Length && _comboSkills[_comboIndex].Cast(distance);
        if (!_bNormalAttack)
            return "";
        string attack = _comboSkills[_comboIndex].id;
        if (Role?.GetCarrier() != true)
            _comboIndex++;
        return attack;
    }

    private string GetSpe_Skill(float distance)
    {
        if (Role?.Get<Skills>() is not { } skills)
            return "";
        // A battering ram has only its own attack.
        if (Role.GetCarrier())
            return GetNor_Skill(distance);
        if (GetSpecialSkillForHangUp(skills.MarkSkillID, distance))
            return skills.MarkSkillID;
        if (FindSpecial(distance) is { } special)
            return special.id;
        if (GetSpecialSkillForHangUp(skills.RoleSkillID, distance))
            return skills.RoleSkillID;
        _comboIndex = 0;
        return GetNor_Skill(distance);
    }

    private HangUpSkillInfo? FindSpecial(float distance)
    {
        HangUpSkillInfo? best = null;
        foreach (var entry in _currentHangUpSkillList)
            if (entry.priority > (best?.priority ?? 0) && entry.Cast(distance)
                && Instance.Get<SkillDataView>()!.GetSkillById(entry.id) != null
                && SkillControl.GetSkillCD(entry.id) <= 0)
                best = entry;
        return best;
    }

    private static bool GetSpecialSkillForHangUp(string skillId, float distance) =>
        SkillControl.GetSkillInfo(skillId) is { } skill && distance <= skill.AtkDistance && SkillControl.GetSkillCD(skillId) <= 0;

    private HangUpSkillInfo? Find(string id) =>
        Array.Find(_comboSkills, entry => entry.id == id) ?? Array.Find(_currentHangUpSkillList, entry => entry.id == id);
}
