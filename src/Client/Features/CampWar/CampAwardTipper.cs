using Orrin.Client.Quests;
using Orrin.Client.Reddot;
using Orrin.Client.Role;
using Kind = Orrin.Client.Reddot.RedPointTiperManager.RedPointTippperKind;

namespace Orrin.Client.Features.CampWar;

/// <summary>The award of a battle between the nations waits. The battles tell how it stands.</summary>
[RedDot(typeof(RoleRedPointTipper), 4)]
public sealed class CampAwardTipper() : RPTTreeNode(Kind.CampAwardTipper, FuncType.CampBattleInfo)
{
    private const int Waits = 0;

    /// <summary>Null until a battle has told.</summary>
    private int? awardState;

    public void RefreshData(int state)
    {
        awardState = state;
        ForceRefresh();
    }

    protected override bool HasWork(CRoleObject role) => awardState == Waits;
}
