namespace Orrin.Client.Role;

/// <summary>The skills that the role has ready beside those of its job.</summary>
public partial class CRoleObject
{
    /// <summary>The skills of the mark and of the partner that fights; empty without one.</summary>
    public string MarkSkillID = "";
    public string RoleSkillID = "";

    /// <summary>The skill of an official that is about to be used; -1 for none.</summary>
    public int battleFlag = -1;
}
