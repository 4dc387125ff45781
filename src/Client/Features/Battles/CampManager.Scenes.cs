using Orrin.Client.Scene;

namespace Orrin.Client.Features.Battles;

public static partial class CampManager
{
    /// <summary>The rules by which a scene tells friends from enemies.</summary>
    public enum SceneAttackType
    {
        SCENE_ATTACK_PUBLIC_SCENE = 0,
        SCENE_ATTACK_NATION = 1,
        SCENE_ATTACK_CAMP = 2,
        SCENE_ATTACK_GUILD = 3,
        SCENE_ATTACK_PEACE = 4,
        SCENE_ATTACK_PVE = 5,
        SCENE_ATTACK_TYPE_MAX = 6,
    }

    /// <summary>The rule of the current scene, a value of <see cref="SceneAttackType"/>.</summary>
    public static int GetSceneType() =>
        GameSceneManager.mScene?.QueryPropInt("AttackType", out int type) == true ? type : (int)SceneAttackType.SCENE_ATTACK_TYPE_MAX;
}
