using System.Linq;
using Orrin.Data.Tables;

namespace Orrin.Client.Role;

/// <summary>The skills that a role of the player's job can learn, and those that it has ready beside them.</summary>
public partial class CRoleObject
{
    /// <summary>The skills of the mark and of the partner that fights; empty without one.</summary>
    public string MarkSkillID = "";
    public string RoleSkillID = "";

    /// <summary>The skill of an official that is about to be used; -1 for none.</summary>
    public int battleFlag = -1;

    public PassiveSkill? GetPassivitySkill(int id) => currentData?.passiveSkills.FirstOrDefault(skill => skill.id == id);

    public Skill? GetSkillInfo(string id) => currentData?.skills.FirstOrDefault(skill => skill.oldSkillID == id);

    public bool IsMainRoleSkill(string id) => id == HP_SKILL_ID || GetSkillInfo(id) != null;
}
