/*
 * Keeps the client's registry of scene objects in step with the server's events. After Initialize
 * has subscribed the handlers, an add event leads through CallAddObject, which reads the data,
 * builds an NPC or a player, and has SetUp start and register it. An announced removal takes two
 * events: the first takes the body out of the scene while the object can still be found by id, the
 * second drops it from the registry. The dictionaries, the target list and mRole are shared with
 * the rest of the class.
 */
using System.Numerics;
using Orrin.Client.Login;
using Orrin.Client.Presentation;
using Orrin.Client.Resources;
using Orrin.Client.Role;
using Orrin.Framework.Events;
using Orrin.Framework.Objects;

namespace Orrin.Client.Objects;

/// <summary>
/// Makes objects for players and NPCs that the server adds, passes their movements on, and removes them. If the server removes the
/// player's role, this is ignored.
/// </summary>
public static partial class ObjectManager
{
    /// <summary>The template of the node below which each object has its model.</summary>
    private const string RootTemplate = ResourceDefine.OtherPath + "RoleRoot";

    /// <summary>
    /// Each entry pairs a subscription with its undo, so Initialize and Release can walk the same
    /// list and can't drift apart. Ids become text because mObjects is keyed by strings.
    /// </summary>
    private static readonly (Action Join, Action Leave)[] s_subscriptions =
    [
        Subscription<SysEventServerAddObject>(news => OnAddObject(news.ObjID.ToString())),
        Subscription<SysEventServerRemoveObject>(news => OnRemoveObject(news.ObjID.ToString())),
        Subscription<SysEventServerRemoveObjectBefore>(news => OnRemoveObjectBefore(news.ObjID.ToString())),
        Subscription<SysEventServerMoving>(news => OnMoving(news.ObjID.ToString())),
        Subscription<SysEventServerLocation>(news => FindObject(news.ObjID.ToString())?.OnLocation()),
        Subscription<SysEventServerLinkTo>(OnLinkTo),
        Subscription<SysEventServerUnLink>(news => FindObject(news.ObjID.ToString())?.UnLink()),
        Subscription<SysEventServerLocationGrid>(news => FindObject(news.ObjID.ToString())?.on_location_grid()),
        (() => SystemSetting.imageQualityCallback.Add(UpdateShadowQuality),
            () => SystemSetting.imageQualityCallback.Remove(UpdateShadowQuality)),
    ];

    /// <summary>
    /// Null while there is no Game or it has no core; CallAddObject then makes nothing.
    /// </summary>
    private static IGameCore? Core => Instance.Get<Game>()?.GetCore();

    /// <summary>Starts to handle the server's messages about objects.</summary>
    public static void Initialize()
    {
        foreach (var (join, _) in s_subscriptions)
            join();
        LoadQinggongInfos();
        // The loop above only registers the callback, so the current quality is applied once here.
        UpdateShadowQuality(SystemSetting.ImageQuality);
    }

    /// <summary>
    /// Only drops references: unlike RemovePlayerAll, it doesn't call the removal methods of the
    /// objects. Setting mRole to null also clears the camera's target.
    /// </summary>
    public static void Release()
    {
        foreach (var (_, leave) in s_subscriptions)
            leave();
        mRole = null;
        ObjAddOrRemoveChange.Clear();
        UnregisterAll();
    }

    /// <summary>Removes all objects, the player's role last. Exceptions don't stop this.</summary>
    public static void RemovePlayerAll()
    {
        // The role is filtered out and appended again to put it last, and OfType drops it if it is
        // null. The copy lets removal code change mObjects during the loop.
        foreach (var obj in mObjects.Values.Where(obj => obj != mRole).Append(mRole).OfType<CGameObject>().ToArray())
            RemoveAtOnce(obj);
        UnregisterAll();
    }

    /// <summary>Makes the client's object for a player or an NPC that the server has added. Other things get none.</summary>
    public static void CallAddObject(string strIdent)
    {
        if (Core?.GetSceneObject(strIdent) is not { } data)
            return;
        if (!data.QueryPropInt(ObjPropDefine.PropType, out int type))
        {
            LogSystem.Log("could not find type: ", strIdent);
            return;
        }

        var made = (CGameObject.OBJECT_TYPES_ENUM)type switch
        {
            CGameObject.OBJECT_TYPES_ENUM.TYPE_NPC => MakeNpc(data, strIdent),
            CGameObject.OBJECT_TYPES_ENUM.TYPE_PLAYER => MakePlayer(data, strIdent),
            _ => null,
        };
        if (made == null)
            return;
        // Set before SetUp, so that code run by on_add_object can rely on it. MayFight, for
        // example, refuses an object whose type is neither NPC nor player.
        made.miType = (CGameObject.OBJECT_TYPES_ENUM)type;
        SetUp(made, data, strIdent);
    }

    /// <summary>Called when an object has got its model. Others may have waited for this, to carry it or to be carried.</summary>
    public static void RaiseModelReady(CGameObject whole)
    {
        if (!whole.IsWhole)
            return;
        // Loops over a copy, since a handler may add or remove objects. The object that has become
        // whole is called too.
        foreach (var obj in mObjects.Values.ToArray())
            RunSafely(obj, obj.OnOtherModelReady);
    }

    /// <summary>
    /// Both actions capture the same delegate, so RemoveListener gets exactly the one that
    /// AddListener got.
    /// </summary>
    private static (Action Join, Action Leave) Subscription<T>(Action<T> handler) where T : BaseEvent =>
        (() => Events<T>.AddListener(handler), () => Events<T>.RemoveListener(handler));

    /// <summary>
    /// When the added object is the player's own, the login and role panels are hidden, even if
    /// CallAddObject made no new object.
    /// </summary>
    private static void OnAddObject(string ident)
    {
        CallAddObject(ident);
        if (Core?.IsPlayer(ident) != true)
            return;
        foreach (string window in (ReadOnlySpan<string>)[nameof(LoginPanel), "CreateRolePanel", "ChooseRolePanel"])
            UIManager.HidePanel(window);
    }

    /// <summary>
    /// Null means that no object is made: the NPC has no config id, or it is a guide door and the
    /// guide is over. An NPC missing from the tables is still returned, but without mNpcInfo, so
    /// MayFight never accepts it as a target.
    /// </summary>
    private static CNpcObject? MakeNpc(IGameSceneObject data, string ident)
    {
        string id = Read(data, ObjPropDefine.PropConfig, ident);
        if (id.Length == 0)
            return null;
        string script = Read(data, ObjPropDefine.PropScript, ident);
        if (script == ObjPropDefine.ScriptGuideDoorNpc && GuideIsOver())
            return null;

        var npc = new CNpcObject { mNpcInfo = NPCManager.GetObjectInfo(script, id) };
        if (npc.mNpcInfo == null)
        {
            LogSystem.LogError("NPCError: not found ", script, " ", id, TextManager.GetString("NpcError"));
            return npc;
        }
        // A model sent by the server goes to SetResource. For a pet it is a name that needs the
        // role model path in front; for others it is used as it stands. mstrModel takes the
        // table's path in both cases.
        if (data.QueryPropString(ObjPropDefine.PropResource, out string model) && model.Length > 0)
            npc.SetResource(script == ObjPropDefine.ScriptPetNpc ? ResourceDefine.RoleModelPath + model : model);
        npc.mstrModel = npc.mNpcInfo.Resource;
        return npc;
    }

    private static string Read(IGameSceneObject data, string property, string ident)
    {
        if (!data.QueryPropString(property, out string value))
            LogSystem.Log("could not get ", property, ": ", ident);
        return value;
    }

    /// <summary>
    /// Counts as not over if the core, the current player or the property is missing, so the door
    /// NPC is then still made.
    /// </summary>
    private static bool GuideIsOver() =>
        Core?.GetCurrentPlayer()?.QueryPropInt(ObjPropDefine.GuideFinish, out int isOver) == true && isOver == 1;

    private static CGameObject? MakePlayer(IGameSceneObject data, string ident)
    {
        data.QueryPropString(ObjPropDefine.PropResource, out string model);
        // Only an exact repeat, with the same data object and the same model, is refused. If
        // either differs, a new object is made and SetUp replaces the old one.
        if (FindObject(ident) is { } known && known.mDataObject == data && known.mstrModel == model)
        {
            LogSystem.LogWarning("CallAddObject：object add error!!!");
            return null;
        }
        // CallAddObject has just got the data through Core, hence no null check.
        return Core!.IsPlayer(ident) ? new CRoleObject { mstrModel = model } : new CPlayerObject { mstrModel = model };
    }

    private static void SetUp(CGameObject made, IGameSceneObject data, string ident)
    {
        // The old object must go first. Unregister removes by id, so running it after AddObject
        // would drop the new object instead.
        if (FindObject(ident) is { } old)
            Replace(old);
        (made.mDataObject, made.mstrIdent, made.mstrRes) = (data, ident, RootTemplate);
        // The role is known before on_add_object runs. DiscardFailed takes this back if that call
        // throws.
        if (made is CRoleObject role)
            mRole = role;
        data.SetDataListener(made);
        try
        {
            made.on_add_object();
        }
        catch (Exception error)
        {
            Faults.Report(error, "on_add_object catch error");
            DiscardFailed(made, data);
            return;
        }
        // Registered last, so an object whose set-up failed never enters the dictionaries.
        AddObject(ident, made);
    }

    /// <summary>Handles an object that the server sends again without having removed it.</summary>
    private static void Replace(CGameObject old)
    {
        LogSystem.Log("Add Object Already Exist");
        RemoveAtOnce(old);
        Unregister(old);
    }

    /// <summary>
    /// Removes an object that couldn't be set up. Otherwise it would still get messages, and nothing would remove it later.
    /// </summary>
    private static void DiscardFailed(CGameObject made, IGameSceneObject data)
    {
        data.SetDataListener(null);
        RemoveAtOnce(made);
        // The object isn't registered yet, so Unregister isn't needed, but its set-up may already
        // have put it on the target list.
        AddOrRemoveObjForAttack(made, false);
        if (made == mRole)
            mRole = null;
    }

    private static void AddObject(string strIdent, CGameObject o)
    {
        mObjects[strIdent] = o;
        // An object without a body is left out, so FindObjectsByPos, which searches mObjects2,
        // doesn't find it.
        if (o.mDynamicUnit != null)
            mObjects2[o.miCreateID] = o;
        ObjAddOrRemoveChange.Raise((o, true));
    }

    internal static void OnRemoveObjectBefore(string ident)
    {
        if (FindObject(ident) is not { } leaving || leaving is CRoleObject)
            return;
        // From here on the top node no longer leads to the object, while its id still does until
        // OnRemoveObject.
        RemoveObject(leaving.mVisualTrans);
        RemoveFromScene(leaving, atOnce: false);
    }

    /// <summary>
    /// Runs both removal steps of the object without delay, but leaves the registry alone: callers
    /// clear that themselves where the object was registered.
    /// </summary>
    private static void RemoveAtOnce(CGameObject leaving)
    {
        RemoveFromScene(leaving, atOnce: true);
        RunSafely(leaving, leaving.OnRemoveObject);
    }

    /// <summary>Removes the body from the scene, even if there are exceptions.</summary>
    private static void RemoveFromScene(CGameObject leaving, bool atOnce)
    {
        try
        {
            leaving.OnRemoveObjectBefore(atOnce);
        }
        catch (Exception error)
        {
            Faults.Report(error, "OnRemoveObjectBefore2");
            // If the object's own clean-up threw, its body may still be in the scene, so it is
            // taken out directly.
            if (leaving.mDynamicUnit is { scene: { } scene } unit)
                scene.RemoveDynamicUnit(unit, cache: true, immediately: atOnce);
        }
    }

    internal static void OnRemoveObject(string ident)
    {
        if (FindObject(ident) is { } leaving && leaving is not CRoleObject)
            Unregister(leaving);
    }

    private static void Unregister(CGameObject leaving)
    {
        mObjects.Remove(leaving.mstrIdent);
        mObjects2.Remove(leaving.miCreateID);
        AddOrRemoveObjForAttack(leaving, false);
        // Raised last, when a lookup by id no longer finds the object.
        ObjAddOrRemoveChange.Raise((leaving, false));
    }

    private static void UnregisterAll()
    {
        mObjects.Clear();
        mObjects2.Clear();
        s_objectsByTopNode.Clear();
        CanBeAttackObjects.Clear();
        // Without this, the removed players would still use up the limit on detailed models.
        ClearModelCounts();
    }

    private static void OnMoving(string ident)
    {
        if (FindObject(ident) is { } moving)
            moving.OnMoving();
        else
            LogSystem.LogWarning("Recive on_moving , but ", ident, " you can't find in mObjects");
    }

    private static void OnLinkTo(SysEventServerLinkTo news)
    {
        // A link without a position is ignored. The orientation travels as the fourth component of
        // the vector.
        if (news.Postion is { } position)
            FindObject(news.Self.ToString())?.OnLinkTo(news.Target.ToString(),
                new Vector4(position.x, position.y, position.z, position.orient));
    }

    private static void RunSafely(CGameObject obj, Action step)
    {
        try
        {
            step();
        }
        catch (Exception error)
        {
            Faults.Report(error, obj.ToString());
        }
    }
}
