namespace Orrin.Client.Combat;

/// <summary>Whom the player may strike.</summary>
public static partial class SkillDetermination
{
    /// <summary>Players up to this level can't be attacked.</summary>
    public static int PlayersProtectionRating => Unbuilt.Here(0);

    /// <summary>What an object is to the player's role, as a value of MessageDefine.CampRela.</summary>
    public static int CheckIsEnemy(CGameObject? bObj) => Unbuilt.Here(0);
}
