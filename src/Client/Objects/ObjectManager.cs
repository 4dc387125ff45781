using System.Numerics;
using Orrin.Client.Movement;
using Orrin.Client.Role;
using Orrin.Client.Units;
using Orrin.Framework.Objects;
using Orrin.Framework.Tools.Maths;

namespace Orrin.Client.Objects;

/// <summary>
/// The objects of the scene, and who can be found how. How they come and go is in ObjectManager.Events.cs, how many players have a model in
/// ObjectManager.Models.cs.
/// </summary>
public static partial class ObjectManager
{
    private static readonly Dictionary<Node, CGameObject> s_objTrans = [];

    private static CRoleObject? s_role;

    /// <summary>Fired with the object and true after it came, with false after it went.</summary>
    public static Listeners<(CGameObject Object, bool IsThere)> ObjAddOrRemoveChange { get; } = new();

    /// <summary>By the texts of their identities.</summary>
    public static DictionaryEx<string, CGameObject> mObjects { get; } = [];

    /// <summary>Those with a body, by its number in the scene.</summary>
    public static DictionaryEx<int, CGameObject> mObjects2 { get; } = [];

    /// <summary>Those that can be attacked now.</summary>
    public static List<CGameObject> CanBeAttackObjects { get; } = [];

    /// <summary>The player's role while it is in the world.</summary>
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

    /// <summary>The player's role stands in a scene.</summary>
    public static bool bSceneExist { get; set; }

    public static IGameSceneObject? GetRoleDataObj() => mRole?.mDataObject;

    /// <summary>Remembers whose body a node is.</summary>
    public static void AddObject(Node? trans, CGameObject? o)
    {
        if (trans != null && o != null)
            s_objTrans[trans] = o;
    }

    /// <summary>Forgets whose body a node was.</summary>
    internal static void RemoveObject(Node? trans)
    {
        if (trans != null)
            s_objTrans.Remove(trans);
    }

    public static CGameObject? FindObject(string? strIdent) => strIdent == null ? null : mObjects.GetValueOrDefault(strIdent);

    /// <summary>The object whose body a node is.</summary>
    public static CGameObject? FindObject(Node? trans) => trans == null ? null : s_objTrans.GetValueOrDefault(trans);

    public static CGameObject? FindObjectByName(int iCreateID) => mObjects2.GetValueOrDefault(iCreateID);

    public static CGameObject? FindObjectByName(string name) => mObjects.Values.FirstOrDefault(found => found.Name == name);

    public static CGameObject? FindObjectByConfig(string config) => mObjects.Values.FirstOrDefault(found => found.mConfig == config);

    /// <summary>
    /// Players and creatures that fight near a place, the nearest first. Null when there are none; places beyond their number stay empty.
    /// Whoever has no name of his own, such as a fisher, is nobody to write to.
    /// </summary>
    public static CGameObject?[]? FindObjectsByPos(Vector3 pos, float range, int objNum)
    {
        var found = mObjects2.Values
            .Where(one => (one is CPlayerObject || CNpcObject.bBattleNpc(one)) && one.Name.Length > 0
                && MathUtils.Distance2DLessEqual(pos, one.Position, range))
            .OrderBy(one => MathUtils.Distance2D(pos, one.Position))
            .Take(objNum)
            .ToArray();
        if (found.Length == 0)
            return null;
        Array.Resize(ref found, objNum);
        return found;
    }

    /// <summary>
    /// Lets fights find an object, or no more. Function NPCs and pets are never found, the dead only while they are linked.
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

    /// <summary>Writes all plates anew.</summary>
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
