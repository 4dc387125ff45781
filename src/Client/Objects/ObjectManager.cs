using System.Numerics;
using Orrin.Client.Movement;
using Orrin.Client.Role;
using Orrin.Client.Units;
using Orrin.Framework.Objects;
using Orrin.Framework.Tools.Maths;

namespace Orrin.Client.Objects;

/// <summary>
/// All objects of the scene. ObjectManager.Events.cs adds and removes them, and ObjectManager.Models.cs limits the number of players with a
/// model.
/// </summary>
public static partial class ObjectManager
{
    private static readonly Dictionary<Node, CGameObject> s_objectsByTopNode = [];

    private static CRoleObject? s_role;

    /// <summary>Raised after an object was added (true) or removed (false), but not when all are removed together.</summary>
    public static Listeners<(CGameObject Object, bool IsAdded)> ObjAddOrRemoveChange { get; } = new();

    /// <summary>All objects by id.</summary>
    public static DictionaryEx<string, CGameObject> mObjects { get; } = [];

    /// <summary>All objects with a body, by the number of the body.</summary>
    public static DictionaryEx<int, CGameObject> mObjects2 { get; } = [];

    /// <summary>The objects that can be found as targets, the player's role included.</summary>
    public static List<CGameObject> CanBeAttackObjects { get; } = [];

    /// <summary>The player's role; null while the player is in no scene.</summary>
    public static CRoleObject? mRole
    {
        get => s_role;
        set
        {
            s_role = value;
            if (value == null && Instance.Get<FirstPersonCameraControl>().OrNull() is { } camera)
                camera.target = null;
        }
    }

    /// <summary>Not used. It is always false.</summary>
    public static bool bSceneExist { get; set; }

    public static IGameSceneObject? GetRoleDataObj() => mRole?.mDataObject;

    /// <summary>Remembers the top node of an object.</summary>
    public static void AddObject(Node? trans, CGameObject? o)
    {
        if (trans != null && o != null)
            s_objectsByTopNode[trans] = o;
    }

    /// <summary>Forgets the top node of an object.</summary>
    internal static void RemoveObject(Node? trans)
    {
        if (trans != null)
            s_objectsByTopNode.Remove(trans);
    }

    public static CGameObject? FindObject(string? strIdent) => strIdent == null ? null : mObjects.GetValueOrDefault(strIdent);

    /// <summary>The object whose top node this is, or null.</summary>
    public static CGameObject? FindObject(Node? trans) => trans == null ? null : s_objectsByTopNode.GetValueOrDefault(trans);

    public static CGameObject? FindObjectByName(int iCreateID) => mObjects2.GetValueOrDefault(iCreateID);

    public static CGameObject? FindObjectByName(string name) => mObjects.Values.FirstOrDefault(found => found.Name == name);

    public static CGameObject? FindObjectByConfig(string config) => mObjects.Values.FirstOrDefault(found => found.mConfig == config);

    /// <summary>
    /// The other players and the NPCs with the script "BattleNpc" near a position, the nearest first. Null if there are none. If there are
    /// fewer than <paramref name="objNum"/>, the rest of the array is null. Characters without a name are left out, since the player
    /// couldn't write to them.
    /// </summary>
    public static CGameObject?[]? FindObjectsByPos(Vector3 pos, float range, int objNum)
    {
        var found = mObjects2.Values
            .Where(obj => (obj is CPlayerObject || CNpcObject.bBattleNpc(obj)) && obj.Name.Length > 0
                && MathUtils.Distance2DLessEqual(pos, obj.Position, range))
            .OrderBy(obj => MathUtils.Distance2D(pos, obj.Position))
            .Take(objNum)
            .ToArray();
        if (found.Length == 0)
            return null;
        Array.Resize(ref found, objNum);
        return found;
    }

    /// <summary>
    /// Sets whether an object can be found as a target. Partners and kinds of NPCs that don't fight never are, and dead objects only if
    /// they are linked.
    /// </summary>
    public static void AddOrRemoveObjForAttack(CGameObject? cObj, bool canBeAttack)
    {
        if (cObj == null)
            return;
        if (!canBeAttack)
            CanBeAttackObjects.Remove(cObj);
        else if (MayFight(cObj) && !CanBeAttackObjects.Contains(cObj))
            CanBeAttackObjects.Add(cObj);
    }

    /// <summary>Updates the names above all heads.</summary>
    public static void RefreshName()
    {
        if (UIManager.GetPanelScript<PlayerHeadPanel>() is not { } plates)
            return;
        foreach (string ident in mObjects.Keys)
            plates.RefreshName(ident);
    }

    private static bool MayFight(CGameObject obj)
    {
        if (obj is CNpcObject npc
            && (npc.mNpcInfo is not { NpcType: < CGameObject.NPC_FUNC } || npc.mstrScript == Data.Protocol.ObjPropDefine.ScriptPetNpc))
            return false;
        return obj.miType is CGameObject.OBJECT_TYPES_ENUM.TYPE_NPC or CGameObject.OBJECT_TYPES_ENUM.TYPE_PLAYER
            && (!obj.Dead || obj.IsLinked);
    }
}
