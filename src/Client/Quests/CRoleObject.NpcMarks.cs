namespace Orrin.Client.Role;

public partial class CRoleObject
{
    /// <summary>How far the role is with the task of an NPC, by the NPC's id: the mark over its head.</summary>
    public Dictionary<string, TaskStages> npcsHeadState { get; } = [];

    /// <summary>Tells whom the role shall steal from, now and whenever that changes.</summary>
    public void RegistOnStealTargetChange(UserDelegate.OnCallBack callback) => Unbuilt.Here();

    public void UnRegistOnStealTargetChange(UserDelegate.OnCallBack callback) => Unbuilt.Here();
}
