/*
 * Decides whether one object treats another as friend, enemy or neither. GetNationRelaByScene
 * first settles the cases that don't depend on the scene, then picks a rule by the scene's attack
 * type; in public scenes InPublic goes on to team, bounty, guild war and the attacker's PK mode.
 * The small predicates below it supply the tests and accept null where their parameters allow it.
 * The class keeps no state: each answer is computed from the objects, the current scene and the
 * player's features.
 */
using Orrin.Client.Features.GuildWar;
using Orrin.Client.Features.Team;
using Orrin.Client.Features.Wanted;
using Orrin.Client.Role;
using Orrin.Client.Scene;
using static Orrin.Data.Protocol.MessageDefine.CampRela;

namespace Orrin.Client.Features.Battles;

/// <summary>The relations between objects: friends, enemies, or neither.</summary>
public static partial class CampManager
{
    /// <summary>The relation of the first object to the second in the current scene. The other direction may differ.</summary>
    public static MessageDefine.CampRela GetNationRelaByScene(CGameObject? attacker, CGameObject? bAttacker)
    {
        if (attacker == null || bAttacker == null)
            return NONE;
        // This has to come before the next test, so that an object is its own friend even if it
        // takes no sides.
        if (attacker == bAttacker)
            return NATION_BATTLE_FRIEND;
        // Puppets are excluded only as targets, so a puppet that attacks can still get a relation.
        if (!TakesSides(attacker) || !TakesSides(bAttacker) || CNpcObject.bPuppetNpc(bAttacker))
            return NONE;
        // In a nation scene, a player of the scene's own nation is a friend to everyone. With
        // scene nation 1, an attacker of nation 2 sees a player of nation 1 as a friend, but the
        // reverse gives an enemy. Without a scene the type is SCENE_ATTACK_TYPE_MAX, which ends in
        // NONE.
        return (SceneAttackType)GetSceneType() switch
        {
            SceneAttackType.SCENE_ATTACK_PUBLIC_SCENE => InPublic(attacker, bAttacker),
            SceneAttackType.SCENE_ATTACK_NATION =>
                FriendIf(IsPlayer(bAttacker) && bInSameNationByScene(bAttacker) || bSameNation(attacker, bAttacker)),
            SceneAttackType.SCENE_ATTACK_CAMP => FriendIf(GetPlayerCampType(attacker, bAttacker)),
            SceneAttackType.SCENE_ATTACK_GUILD => FriendIf(bSameGuild(attacker, bAttacker)),
            SceneAttackType.SCENE_ATTACK_PEACE => NATION_BATTLE_FRIEND,
            SceneAttackType.SCENE_ATTACK_PVE => FriendIf(IsPlayer(bAttacker) || bSameNation(attacker, bAttacker)),
            _ => NONE,
        };
    }

    /// <summary>
    /// For an object that isn't an NPC, or has no NPC data, the comparison with null gives false.
    /// </summary>
    public static bool bFunctionNpc(CGameObject? target) => CNpcObject.CObjAsCNpc(target)?.mNpcInfo?.NpcType >= CGameObject.NPC_FUNC;

    public static bool bPetNpc(CGameObject? target) => CNpcObject.bObjIsPet(target);

    public static bool bSameNation(CGameObject? obj1, CGameObject? obj2) => obj1 != null && obj2 != null && obj1.Nation == obj2.Nation;

    /// <summary>Whether both have the same camp. It counts as 0 until the server has sent it.</summary>
    public static bool GetPlayerCampType(CGameObject? obj1, CGameObject? obj2) =>
        obj1 != null && obj2 != null && Math.Max(obj1.mCamp, 0) == Math.Max(obj2.mCamp, 0);

    /// <summary>
    /// An empty guild name never matches, otherwise two players without a guild would count as
    /// members of the same one.
    /// </summary>
    public static bool bSameGuild(CGameObject? obj1, CGameObject? obj2) =>
        obj1 is { mstrGuildName.Length: > 0 } && obj1.mstrGuildName == obj2?.mstrGuildName;

    /// <summary>Only the player's own team is known.</summary>
    public static bool bInSameTeam(CGameObject? obj1, CGameObject? obj2) =>
        obj1 is CRoleObject role && obj2 != null && IsPlayer(obj2) && role.Get<Teams>().teamMemberRecordData.HasKey(obj2.Name);

    /// <summary>
    /// False when there is no scene or the scene has no nation property.
    /// </summary>
    public static bool bInSameNationByScene(CGameObject target) =>
        GameSceneManager.mScene?.QueryPropInt(ObjPropDefine.PropNation, out int nation) == true && nation == target.Nation;

    /// <summary>Whether their guilds are at war. This only counts in the night cities.</summary>
    public static bool bEnemyGuild(CGameObject? obj1, CGameObject? obj2) =>
        obj1 is CRoleObject && obj2 is { enemyGuildName.Length: > 0 } && obj2.enemyGuildName == obj1.mstrGuildName
        && GameSceneManager.bInNightCity();

    /// <summary>Whether the player may attack the second object because of a bounty, a duel or the robbery of an escort.</summary>
    public static bool bChase(CGameObject? obj1, CGameObject? obj2) =>
        obj1 is CRoleObject role && obj2 is { Name.Length: > 0 } && obj2.Name == role.Get<Bounties>().chaseName;

    private static bool TakesSides(CGameObject obj) =>
        obj.miType is CGameObject.OBJECT_TYPES_ENUM.TYPE_PLAYER or CGameObject.OBJECT_TYPES_ENUM.TYPE_NPC && !bFunctionNpc(obj);

    private static bool IsPlayer(CGameObject obj) => obj.miType == CGameObject.OBJECT_TYPES_ENUM.TYPE_PLAYER;

    private static MessageDefine.CampRela FriendIf(bool isFriend) => isFriend ? NATION_BATTLE_FRIEND : NATION_BATTLE_ENEMY;

    private static MessageDefine.CampRela InPublic(CGameObject attacker, CGameObject target)
    {
        if (bInSameTeam(attacker, target))
            return NATION_BATTLE_FRIEND;
        // Any one of these grounds makes an enemy whatever the PK mode, but a team mate was
        // already returned as a friend above.
        if (target.bKidnap || !GetPlayerCampType(attacker, target) || bChase(attacker, target) || bEnemyGuild(attacker, target))
            return NATION_BATTLE_ENEMY;
        // A flag is decided here and never reaches the PK modes: it is an enemy only while the
        // guild attack is on and the flag belongs to another guild.
        if (CNpcObject.bFlagNpc(target))
            return ObjectManager.mRole is { } role && role.Get<GuildFlags>().IsAttackGuildFlag == 1
                && role.mstrGuildName != target.mstrGuildName
                ? NATION_BATTLE_ENEMY
                : NONE;
        // The order matters: peace and crime modes are judged before the protection of new
        // players, so a red name at a low level is still an enemy in crime mode. The modes below
        // it give NONE for players up to and including the protected level.
        return (PkT)attacker.pkModel switch
        {
            PkT.PT_PEACE => FriendIf(IsPlayer(target) || bSameNation(attacker, target)),
            PkT.PT_ATT_CRIME => FriendIf(IsPlayer(target) ? !target.IsRedName && !target.IsGrayName : bSameNation(attacker, target)),
            _ when IsPlayer(target) && target.mLevel <= GameConfigManager.GetIntVal("NewPlayerProtectLv") => NONE,
            PkT.PT_GUILD => FriendIf(bSameGuild(attacker, target)),
            PkT.PT_NATION => FriendIf(bSameNation(attacker, target)),
            PkT.PT_KILL_ALL => NATION_BATTLE_ENEMY,
            _ => NONE,
        };
    }
}
