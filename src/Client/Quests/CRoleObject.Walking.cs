using Orrin.Client.Quests;

namespace Orrin.Client.Role;

public partial class CRoleObject
{
    /// <summary>Tells the server that the role walks by itself (1), or no longer (0).</summary>
    public void ChangeFindRoadState(int state) => QuestLog.OnLogicSetAutoWalkState(state);

    /// <summary>Stops walking behind a convoy.</summary>
    public void BreakFollowConvoy() => Unbuilt.Here();

    /// <summary>The world looks different to who changes his group.</summary>
    public void ShowChangeGroupEff(bool bInGroup, bool ignor) => Unbuilt.Here();
}
