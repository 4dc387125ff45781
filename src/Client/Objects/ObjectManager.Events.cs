using System.Numerics;
using Orrin.Client.Login;
using Orrin.Client.Presentation;
using Orrin.Client.Resources;
using Orrin.Client.Role;
using Orrin.Framework.Events;
using Orrin.Framework.Objects;

namespace Orrin.Client.Objects;

/// <summary>
/// Makes an object for each one that the server adds, passes its movements on, and removes it. The player's role stays until its scene
/// ends.
/// </summary>
public static partial class ObjectManager
{
    /// <summary>The template of the node below which each object has its model.</summary>
    private const string RootTemplate = ResourceDefine.OtherPath + "RoleRoot";

    private static readonly (Action Join, Action Leave)[] s_listening =
    [
        To<SysEventServerAddObject>(news => OnAddObject(news.ObjID.ToString())),
        To<SysEventServerRemoveObject>(news => OnRemoveObject(news.ObjID.ToString())),
        To<SysEventServerRemoveObjectBefore>(news => OnRemoveObjectBefore(news.ObjID.ToString())),
        To<SysEventServerMoving>(news => OnMoving(news.ObjID.ToString())),
        To<SysEventServerLocation>(news => FindObject(news.ObjID.ToString())?.OnLocation()),
        To<SysEventServerLinkTo>(OnLinkTo),
        To<SysEventServerUnLink>(news => FindObject(news.ObjID.ToString())?.UnLink()),
        To<SysEventServerLocationGrid>(news => FindObject(news.ObjID.ToString())?.on_location_grid()),
        (() => SystemSetting.imageQualityCallback.Add(UpdateShadowQuality),
            () => SystemSetting.imageQualityCallback.Remove(UpdateShadowQuality)),
    ];

    private static IGameCore? Core => Instance.Get<Game>()?.GetCore();

    /// <summary>Starts to handle the server's messages about objects.</summary>
    public static void Initialize()
    {
        foreach (var (join, _) in s_listening)
            join();
        LoadQinggongInfos();
        UpdateShadowQuality(SystemSetting.ImageQuality);
    }

    public static void Release()
    {
        foreach (var (_, leave) in s_listening)
            leave();
        mRole = null;
        ObjAddOrRemoveChange.Clear();
        ForgetAll();
    }

    /// <summary>Removes all objects, the player's role last. Exceptions don't stop this.</summary>
    public static void RemovePlayerAll()
    {
        foreach (var one in mObjects.Values.Where(one => one != mRole).Append(mRole).OfType<CGameObject>().ToArray())
            RemoveAtOnce(one);
        ForgetAll();
    }

    /// <summary>Makes an object for one of the server's. Only players and NPCs get one.</summary>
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
        made.miType = (CGameObject.OBJECT_TYPES_ENUM)type;
        SetUp(made, data, strIdent);
    }

    /// <summary>Called when an object has got its model. Others may have waited for this, to carry it or to be carried.</summary>
    public static void TellModelReady(CGameObject whole)
    {
        if (!whole.IsWhole)
            return;
        foreach (var one in mObjects.Values.ToArray())
            Try(one, one.OnOtherModelReady);
    }

    private static (Action Join, Action Leave) To<T>(Action<T> hear) where T : BaseEvent =>
        (() => Events<T>.AddListener(hear), () => Events<T>.RemoveListener(hear));

    private static void OnAddObject(string ident)
    {
        CallAddObject(ident);
        if (Core?.IsPlayer(ident) != true)
            return;
        foreach (string window in (ReadOnlySpan<string>)[nameof(LoginPanel), "CreateRolePanel", "ChooseRolePanel"])
            UIManager.HidePanel(window);
    }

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

    private static bool GuideIsOver() =>
        Core?.GetCurrentPlayer()?.QueryPropInt(ObjPropDefine.GuideFinish, out int isOver) == true && isOver == 1;

    private static CGameObject? MakePlayer(IGameSceneObject data, string ident)
    {
        data.QueryPropString(ObjPropDefine.PropResource, out string model);
        if (FindObject(ident) is { } known && known.mDataObject == data && known.mstrModel == model)
        {
            LogSystem.LogWarning("CallAddObject：object add error!!!");
            return null;
        }
        return Core!.IsPlayer(ident) ? new CRoleObject { mstrModel = model } : new CPlayerObject { mstrModel = model };
    }

    private static void SetUp(CGameObject made, IGameSceneObject data, string ident)
    {
        if (FindObject(ident) is { } old)
            Replace(old);
        (made.mDataObject, made.mstrIdent, made.mstrRes) = (data, ident, RootTemplate);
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
            GiveUp(made, data);
            return;
        }
        AddObject(ident, made);
    }

    /// <summary>Handles an object that the server sends again without having removed it.</summary>
    private static void Replace(CGameObject old)
    {
        LogSystem.Log("Add Object Already Exist");
        RemoveAtOnce(old);
        Forget(old);
    }

    /// <summary>
    /// Removes an object that couldn't be set up. Otherwise it would still get messages, and nothing would remove it later.
    /// </summary>
    private static void GiveUp(CGameObject made, IGameSceneObject data)
    {
        data.SetDataListener(null);
        RemoveAtOnce(made);
        AddOrRemoveObjForAttack(made, false);
        if (made == mRole)
            mRole = null;
    }

    private static void AddObject(string strIdent, CGameObject o)
    {
        mObjects[strIdent] = o;
        if (o.mDynamicUnit != null)
            mObjects2[o.miCreateID] = o;
        ObjAddOrRemoveChange.Raise((o, true));
    }

    internal static void OnRemoveObjectBefore(string ident)
    {
        if (FindObject(ident) is not { } leaving || leaving is CRoleObject)
            return;
        RemoveObject(leaving.mVisualTrans);
        TakeOut(leaving, atOnce: false);
    }

    private static void RemoveAtOnce(CGameObject leaving)
    {
        TakeOut(leaving, atOnce: true);
        Try(leaving, leaving.OnRemoveObject);
    }

    /// <summary>Removes the body from the scene, even if there are exceptions.</summary>
    private static void TakeOut(CGameObject leaving, bool atOnce)
    {
        try
        {
            leaving.OnRemoveObjectBefore(atOnce);
        }
        catch (Exception error)
        {
            Faults.Report(error, "OnRemoveObjectBefore2");
            if (leaving.mDynamicUnit is { scene: { } scene } unit)
                scene.RemoveDynamicUnit(unit, cache: true, immediately: atOnce);
        }
    }

    internal static void OnRemoveObject(string ident)
    {
        if (FindObject(ident) is { } leaving && leaving is not CRoleObject)
            Forget(leaving);
    }

    private static void Forget(CGameObject leaving)
    {
        mObjects.Remove(leaving.mstrIdent);
        mObjects2.Remove(leaving.miCreateID);
        AddOrRemoveObjForAttack(leaving, false);
        ObjAddOrRemoveChange.Raise((leaving, false));
    }

    private static void ForgetAll()
    {
        mObjects.Clear();
        mObjects2.Clear();
        s_objTrans.Clear();
        CanBeAttackObjects.Clear();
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
        if (news.Postion is { } place)
            FindObject(news.Self.ToString())?.OnLinkTo(news.Target.ToString(), new Vector4(place.x, place.y, place.z, place.orient));
    }

    private static void Try(CGameObject one, Action step)
    {
        try
        {
            step();
        }
        catch (Exception error)
        {
            Faults.Report(error, one.ToString());
        }
    }
}
