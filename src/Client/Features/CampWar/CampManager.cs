namespace Orrin.Client.Features.CampWar;

/// <summary>Who is friend and who is foe.</summary>
public static partial class CampManager
{
    /// <summary>How two objects stand to each other in the present scene.</summary>
    public static MessageDefine.CampRela GetNationRelaByScene(CGameObject role, CGameObject other) => Unbuilt.Here(MessageDefine.CampRela.NONE);
}
