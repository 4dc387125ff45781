using Orrin.Client.Features.Nations;
using Orrin.Client.Quests;
using Orrin.Client.Reddot;
using Orrin.Client.Role;
using Kind = Orrin.Client.Reddot.RedPointTiperManager.RedPointTippperKind;

namespace Orrin.Client.Features.Battles;

/// <summary>The player can receive a gift from an official, or give one to the nation.</summary>
[RedDot(typeof(RoleRedPointTipper), 4)]
public sealed class CampAwardTipper() : RPTTreeNode(Kind.CampAwardTipper, FuncType.CampBattleInfo)
{
    protected override void SetListeners(CRoleObject role) => UpdateOn(role.Get<Citizenship>().GiftChanged);

    protected override bool ShouldShow(CRoleObject role) => role.Get<Citizenship>().Gift != null;
}
