namespace Orrin.Client.Role;

public partial class CRoleObject
{
    /// <summary>The skill of the partner at the role's side; empty until it is learned.</summary>
    public string GetFightPartnerAwakeSkill() => Unbuilt.Here("");

    public string GetPartnerSkillIcon(string skillId) => Unbuilt.Here("");
}
