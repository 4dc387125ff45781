namespace Orrin.Client.Combat;

/// <summary>Numbers that rise from those who are hit or healed.</summary>
public sealed partial class HurtTextPanel : PanelLogic
{
    /// <param name="damageType">A value of MessageDefine.EHIT_TYPE.</param>
    public void AddHurtInfo(string hurt, int damageType, CGameObject go) => Unbuilt.Here();
}
