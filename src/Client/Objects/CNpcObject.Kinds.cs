/*
 * Sorts scene objects into kinds by two columns of their table row, Script and NpcType. The object
 * predicates mostly reach the row through CObjAsCNpc, by way of ScriptOf or TypeOf, so they answer
 * false for null, for other classes and for an NPC without a row. OnRemoveObject clears the row,
 * after which those answers turn false too. The checks for the player's own NPCs also compare with
 * ObjectManager.mRole and are false while there is no role. IsContainTaskNpc needs no object, only
 * an id and the current scene.
 */
using Orrin.Client.Scene;

namespace Orrin.Client.Objects;

/// <summary>What kind of NPC an object is, mostly according to its row in the tables.</summary>
public partial class CNpcObject
{
    /// <summary>
    /// The numbers must match the NpcType column, because rows are cast straight to this enum.
    /// Values without a name, such as 7 or 9, survive the cast but match none of the predicates.
    /// AddObjName also compares the raw number with NPC_FUNC, so the order of the values matters as
    /// well.
    /// </summary>
    public enum NpcType
    {
        NONE = 0,
        NOMAL = 1,
        Elite = 2,
        BOSS = 3,
        PartnerNPC = 4,
        SceneNPC = 5,
        PatrolNPC = 6,
        WorldBOSS = 8,
        GuildDrinkNPC = 10,
        MirrorNpc = 121,
        ConvoyNpc = 122,
        BombNpc = 123,
        FunctionNpc = 200,
        SceneBox = 201,
        FightSceneBuff = 202,
        CollectedNPC = 203,
        InnNPC = 204,
        ShowStreet = 257,
        KneelNPC = 258,
        GuildOccupyNPC = 259,
        WorkNpc = 260,
        BossNpc = 261,
        StaticNpc = 300,
        GuildBreakNpc = 302,
    }

    /// <summary>The object as an NPC with a row in the tables, or null.</summary>
    public static CNpcObject? CObjAsCNpc(CGameObject? cobj) => cobj is CNpcObject { mNpcInfo: not null } npc ? npc : null;

    public static bool bObjIsPickUpBox(CGameObject? cobj) => ScriptOf(cobj) is ObjPropDefine.ScriptPickUpBoxNpc;

    /// <summary>
    /// True implies that the object is a CNpcObject with a row, which bIsPetAndOfRole relies on for
    /// its cast.
    /// </summary>
    public static bool bObjIsPet(CGameObject? cobj) => ScriptOf(cobj) is ObjPropDefine.ScriptPetNpc;

    public static bool bTrapNpc(CGameObject? cobj) => ScriptOf(cobj) is ObjPropDefine.ScriptTrapNpc;

    /// <summary>
    /// Two scripts count, which is why SetCantBeAtkEffect calls this instead of matching a single
    /// script name.
    /// </summary>
    public static bool bReviveNpc(CGameObject? cobj) =>
        ScriptOf(cobj) is ObjPropDefine.ScriptGuideBattleNpc or ObjPropDefine.ScriptReviveNpc;

    /// <summary>
    /// Covers escorts too, whereas OnPropScriptChange compares with ScriptConvoyNpc alone.
    /// </summary>
    public static bool bConvoyNpc(CGameObject? cobj) => ScriptOf(cobj) is ObjPropDefine.ScriptConvoyNpc or ObjPropDefine.ScriptEscortNpc;

    public static bool bBallisterNpc(CGameObject? cobj) => ScriptOf(cobj) is ObjPropDefine.ScriptBallisterNpc;

    public static bool bPatrolNpc(CGameObject? cobj) => ScriptOf(cobj) is ObjPropDefine.ScriptPatrolNpc;

    public static bool bSecretNpc(CGameObject? cobj) => ScriptOf(cobj) is ObjPropDefine.ScriptSecretNpc;

    public static bool bBattleNpc(CGameObject? cobj) => ScriptOf(cobj) is ObjPropDefine.ScriptBattleNpc;

    public static bool bFlagNpc(CGameObject? cobj) => ScriptOf(cobj) is ObjPropDefine.ScriptGuildFlagNpc;

    public static bool bCustomNpc(CGameObject? cobj) => ScriptOf(cobj) is ObjPropDefine.ScriptCustomNpc;

    public static bool bFroTower(CGameObject? cobj) => ScriptOf(cobj) is ObjPropDefine.ScriptFroTower;

    public static bool bPrisonerNpc(CGameObject? cobj) => ScriptOf(cobj) is ObjPropDefine.ScriptPrisoner;

    public static bool bWorshipNpc(CGameObject? cobj) => ScriptOf(cobj) is ObjPropDefine.ScriptWorshipNpc;

    public static bool bPuppetNpc(CGameObject? cobj) => ScriptOf(cobj) is ObjPropDefine.ScriptPuppetNpc;

    public static bool bAltarNpc(CGameObject? cobj) => ScriptOf(cobj) is ObjPropDefine.ScriptAltarNpc;

    /// <summary>
    /// Needs both columns: the battle script and type 260. With the type alone, only bKidnapperNpc
    /// is true.
    /// </summary>
    public static bool bWorkNpc(CGameObject? cobj) => bBattleNpc(cobj) && bKidnapperNpc(cobj);

    /// <summary>
    /// A row of type 257 with another script still takes the pose in PlayPose, which asks
    /// bCheckShowStreet, but it isn't matched here.
    /// </summary>
    public static bool bShowStreetNpc(CGameObject? cobj) => bBattleNpc(cobj) && bCheckShowStreet(cobj);

    /// <summary>
    /// Goes by the id of one row, not by NpcType.GuildDrinkNPC. Without a row the left side is
    /// null, which doesn't equal the id.
    /// </summary>
    public static bool bGuildDrinkNpc(CGameObject? cobj) => CObjAsCNpc(cobj)?.mNpcInfo!.ID == GuildDrinkId;

    /// <summary>
    /// Accepts 3 and 8, while bBossNpc accepts 3 only.
    /// </summary>
    public static bool bCheckBoss(CGameObject? cobj) => TypeOf(cobj) is NpcType.BOSS or NpcType.WorldBOSS;

    public static bool bBossNpc(CGameObject? cobj) => TypeOf(cobj) is NpcType.BOSS;

    public static bool bCheckElite(CGameObject? cobj) => TypeOf(cobj) is NpcType.Elite;

    public static bool bCheckShowStreet(CGameObject? cobj) => TypeOf(cobj) is NpcType.ShowStreet;

    public static bool bCheckKneelNPC(CGameObject? cobj) => TypeOf(cobj) is NpcType.KneelNPC;

    public static bool bKidnapperNpc(CGameObject? cobj) => TypeOf(cobj) is NpcType.WorkNpc;

    /// <summary>
    /// Type 261, not to be confused with BOSS, which is 3. The name differs from NpcType.BOSS by
    /// little more than case.
    /// </summary>
    public static bool bOutBossNpc(CGameObject? cobj) => TypeOf(cobj) is NpcType.BossNpc;

    /// <summary>Whether its plate has fewer parts than that of a player.</summary>
    public static bool IsOnlyShowName(CGameObject? cobj) => TypeOf(cobj) is NpcType.NONE or NpcType.NOMAL or NpcType.Elite or NpcType.BOSS
        or NpcType.PartnerNPC or NpcType.PatrolNPC or NpcType.WorldBOSS or NpcType.GuildDrinkNPC or NpcType.ConvoyNpc or NpcType.FunctionNpc
        or NpcType.SceneBox or NpcType.CollectedNPC or NpcType.InnNPC or NpcType.GuildOccupyNPC or NpcType.BossNpc or NpcType.GuildBreakNpc;

    /// <summary>Whether it is the player's own partner.</summary>
    public static bool bIsPetAndOfRole(CGameObject? cobj) => bObjIsPet(cobj) && bNpcOfRole((CNpcObject)cobj!);

    /// <summary>Whether the player is its master.</summary>
    public static bool bNpcOfRole(CNpcObject? cnpcobj) => ObjectManager.mRole is { } role && cnpcobj?.mstrMaster == role.mstrIdent;

    /// <summary>Whether the player escorts it.</summary>
    public static bool bRoleConvoyNpc(CGameObject? cobj) => ObjectManager.mRole is { } role && bConvoyNpc(cobj)
        && cobj!.mDataObject?.QueryPropWideStr(ObjPropDefine.PropConvoyPlayer, out string player) == true && player == role.Name;

    /// <summary>Whether the client places its model, from the scene's table. The object from the server then loads none.</summary>
    public static bool bTaskNpc(CGameObject? cobj) => CObjAsCNpc(cobj) is { } npc && IsContainTaskNpc(npc.mNpcInfo!.ID);

    /// <summary>Whether the client places the model of the NPC with this id in the current scene.</summary>
    public static bool IsContainTaskNpc(string id) =>
        TemplateManager.GetTemplateData<SceneFuncNpcData>()?.GetSceneFuncNpcList(GameSceneManager.sceneID)
            ?.Exists(npc => npc.id == id) == true;

    private const string GuildDrinkId = "npc0003011";

    /// <summary>
    /// Reads the script of the table row. The field mstrScript holds the server's property instead,
    /// so the two can differ.
    /// </summary>
    private static string? ScriptOf(CGameObject? cobj) => CObjAsCNpc(cobj)?.mNpcInfo!.Script;

    /// <summary>
    /// The cast keeps null as null. If a missing row became 0, it would read as NONE, and
    /// IsOnlyShowName would be true for objects that aren't NPCs.
    /// </summary>
    private static NpcType? TypeOf(CGameObject? cobj) => (NpcType?)CObjAsCNpc(cobj)?.mNpcInfo!.NpcType;
}
