using Orrin.Client.Combat;
using Orrin.Client.Features;
using Orrin.Client.Role;

namespace Orrin.Client.Movement.AutoPlay;

/// <summary>
/// Chooses the next skill of a role that plays by itself: one that is ready and reaches the target, else stroke after stroke.
/// </summary>
public sealed class HangUpSkill
{
    private const int Stroke = 1;
    private const int Special = 2;
    private const int Slayer = 3;

    private HangUpSkillInfo[] _comboSkills = [];
    private HangUpSkillInfo[] _currentHangUpSkillList = [];
    private int _comboIndex;
    private bool _bNormalAttack;

    private static CRoleObject? Role => ObjectManager.mRole;

    /// <summary>How long the role waits after a skill; below 0 for one that its settings don't name.</summary>
    public float this[string id] => Find(id) switch
    {
        null => -1,
        { skillT: Special } => Role?.RestOfSkillTime ?? 0,
        var stroke => stroke.combo_delay - (Role?.job == Slayer ? 0.1f : 0.2f),
    };

    /// <summary>Begins its combination anew.</summary>
    /// <param name="initSkill">The skills may have changed.</param>
    public void Reset(bool initSkill)
    {
        _comboIndex = 0;
        if (initSkill)
            InitSkillInfo();
    }

    /// <summary>The skill for a target so far away; empty when none fits, and after the last stroke.</summary>
    public string GetSkill(float distance) => _bNormalAttack ? GetNor_Skill(distance) : GetSpe_Skill(distance);

    /// <summary>The same for a role that can't use skills.</summary>
    /// <param name="first">The target is new, so the strokes begin anew.</param>
    public string GetSimpleNor_Skill(float distance, bool first)
    {
        if (first)
            _comboIndex = 0;
        return GetNor_Skill(distance);
    }

    /// <summary>How far a skill reaches; below 0 for an unknown one.</summary>
    public float SkillAttackDistance(string skillID) =>
        Find(skillID)?.MaxAttackDis ?? SkillControl.GetSkillInfo(skillID)?.AtkDistance ?? -1;

    private void InitSkillInfo()
    {
        if (Role is not { currentData: not null } role || role.GetHangUpSetting() is not { } setting)
            return;
        foreach (var entry in setting.hangUpList)
            if (SkillControl.GetSkillInfo(entry.id) is { } skill)
                (entry.combo_delay, entry.sprintDis, entry.iUseDist) = (skill.BetterHitTime, skill.SprintDis, skill.AtkDistance);
        _comboSkills = [.. setting.hangUpList.Where(entry => entry.skillT == Stroke)];
        _currentHangUpSkillList = [.. setting.hangUpList.Where(entry => entry.skillT == Special)];
    }

    private string GetNor_Skill(float distance)
    {
        _bNormalAttack = _comboIndex < _comboSkills.Length && _comboSkills[_comboIndex].Cast(distance);
        if (!_bNormalAttack)
            return "";
        string stroke = _comboSkills[_comboIndex].id;
        if (Role?.GetCarrier() != true)
            _comboIndex++;
        return stroke;
    }

    private string GetSpe_Skill(float distance)
    {
        if (Role?.Get<Skills>() is not { } own)
            return "";
        // At a ram there is nothing but its blow.
        if (Role.GetCarrier())
            return GetNor_Skill(distance);
        if (GetSpecialSkillForHangUp(own.MarkSkillID, distance))
            return own.MarkSkillID;
        if (FindSpecial(distance) is { } special)
            return special.id;
        if (GetSpecialSkillForHangUp(own.RoleSkillID, distance))
            return own.RoleSkillID;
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
