using Orrin.Client.Features.CampWar;

namespace Orrin.Client.Role;

/// <summary>Battles between nations.</summary>
public partial class CRoleObject
{
    /// <summary>How an object of the scene stands to the role.</summary>
    public MessageDefine.CampRela GetRelationShip(CGameObject cObj) => CampManager.GetNationRelaByScene(this, cObj);

    /// <summary>Takes the barriers of a battle away.</summary>
    private void OverDoor() => Unbuilt.Here();
}
