namespace Orrin.Client.Role;

public partial class CRoleObject
{
    /// <summary>The player has dodged as the first battle teaches: it goes on.</summary>
    public void CancelWarningSkillStop() => Unbuilt.Here();
}
