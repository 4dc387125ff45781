using System.Linq;
using System.Numerics;
using Orrin.Client.Role;
using Orrin.Engine;
using Orrin.Framework.Objects;
using Orrin.Framework.Tools;

namespace Orrin.Client.Objects;

/// <summary>The objects of the scene: makes one for each that the server adds, and finds them.</summary>
public static partial class ObjectManager
{
    /// <summary>Fired with the object and true after it came, with false after it went.</summary>
    public static UserDelegate ObjAddOrRemoveChange { get; } = new();

    /// <summary>By the texts of their identities.</summary>
    public static DictionaryEx<string, CGameObject> mObjects { get; } = [];

    /// <summary>Those with a body, by its number in the scene.</summary>
    public static DictionaryEx<int, CGameObject> mObjects2 { get; } = [];

    /// <summary>Those that can be attacked now.</summary>
    public static List<CGameObject> CanBeAttackObjects { get; } = [];

    /// <summary>The player's role while it is in the world.</summary>
    public static CRoleObject? mRole { get; set; }

    /// <summary>The player's role stands in a scene.</summary>
    public static bool bSceneExist { get; set; }

    /// <summary>Begins to hear who comes and goes.</summary>
    public static void Initialize() => Unbuilt.Here();

    public static void Release() => Unbuilt.Here();

    public static IGameSceneObject? GetRoleDataObj() => mRole?.mDataObject;

    /// <summary>Remembers whose body a node is.</summary>
    public static void AddObject(Node? trans, CGameObject? o) => Unbuilt.Here();

    public static CGameObject? FindObject(string? strIdent) => strIdent == null ? null : mObjects.GetValueOrDefault(strIdent);

    /// <summary>The object whose body a node is.</summary>
    public static CGameObject? FindObject(Node? trans) => Unbuilt.Here<CGameObject?>(null);

    public static CGameObject? FindObjectByName(int iCreateID) => mObjects2.GetValueOrDefault(iCreateID);

    public static CGameObject? FindObjectByName(string name) => mObjects.Values.FirstOrDefault(found => found.Name == name);

    public static CGameObject? FindObjectByConfig(string config) => mObjects.Values.FirstOrDefault(found => found.mConfig == config);

    /// <summary>Players near a place and all who fight, the farthest first. Null when there are none; places beyond their number stay empty.</summary>
    public static CGameObject?[]? FindObjectsByPos(Vector3 pos, float range, int objNum) => Unbuilt.Here<CGameObject?[]?>(null);

    public static void AddOrRemoveObjForAttack(CGameObject? cObj, bool canBeAttack) => Unbuilt.Here();

    /// <summary>Removes everybody, the player's role last.</summary>
    public static void RemovePlayerAll() => Unbuilt.Here();

    /// <summary>Writes all plates anew.</summary>
    public static void RefreshName() => Unbuilt.Here();
}
