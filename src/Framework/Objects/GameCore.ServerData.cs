/*
 * Applies the content of server messages to the scene, its objects and the views. The constructor
 * passes this object to the main ServerHandle as its server data. Scene objects are stored under
 * the text of their ObjectID, views and their items under the NumberText of their number, and
 * later messages must form the same keys to find them. OnEntryScene has to come before messages
 * about scene objects, since without a scene these change nothing. Changes to records go through
 * Find or FindTable, which turn the flag and ids of a message into an object or table.
 */
using Orrin.Framework.Events;
using Orrin.Framework.Net;
using Orrin.Framework.Tools;
using Orrin.Framework.Values;

namespace Orrin.Framework.Objects;

// Applies server messages to the mirrored server state.
public partial class GameCore : IServerData
{
    /// <summary>
    /// The reset comes first because it also empties the role list. The given list is kept, not
    /// copied.
    /// </summary>
    public void OnServerRoleList(List<RoleData> roles)
    {
        ResetGame();
        _roles = roles;
    }

    public void OnServerMenuist(List<MenuData> menus) => _menus = menus;

    /// <summary>
    /// Replaces the scene but keeps views, roles and menus. The player's ident is known from here
    /// on, yet GetCurrentPlayer finds nothing until the player's object has been added. The scene
    /// is returned even if its properties can't be loaded.
    /// </summary>
    public IGameScene? OnEntryScene(ObjectID playerId, int propCount, LoadArchive? loadAr)
    {
        _scene?.ClearObjects();
        _scene = new GameScene();
        _strMyIdent = playerId.ToString();
        ServerDataHelper.LoadProperty(_scene, loadAr, propCount);
        return _scene;
    }

    /// <summary>
    /// Returns null if there is no scene, if the properties can't be loaded or if the scene doesn't
    /// accept the object.
    /// </summary>
    public IGameSceneObject? OnAddObject(ObjectID objid, OuterPost post, OuterDest dest, int propCount, LoadArchive? loadAr)
    {
        if (SceneOrLog("not found current scene when add new object.") is not { } scene)
            return null;

        string ident = objid.ToString();
        var obj = new GameSceneObject();
        obj.SetObjId(objid);
        obj.SetIdent(ident);
        obj.SetLocation(post.x, post.y, post.z, post.orient);
        SetDestination(obj, dest);
        // The properties are loaded first, so an object that fails to load never enters the scene.
        return ServerDataHelper.LoadProperty(obj, loadAr, propCount) && scene.AddObject(ident, obj) ? obj : null;
    }

    public bool HasObject(ObjectID objid) => GetSceneObject(objid.ToString()) != null;

    public void OnRemoveObject(ObjectID objid)
    {
        string ident = objid.ToString();
        // The player's own object is kept when the server removes it. It goes with the scene, in
        // OnEntryScene or ResetGame.
        if (SceneOrLog("not found current scene when remove object.") is { } scene && ident != _strMyIdent)
            scene.RemoveObject(ident);
    }

    public void OnSceneProperty(LoadArchive? loadAr)
    {
        // The number of properties precedes them in the archive, so it must be read first. A
        // missing scene is logged only if there is data for it.
        if (loadAr != null
            && SceneOrLog("not found current scene when set scene property.") is { } scene
            && loadAr.ReadInt16(out int count))
            ServerDataHelper.LoadProperty(scene, loadAr, count);
    }

    /// <summary>
    /// The properties of an unknown object are read and dropped, because those of other objects may follow in the same message.
    /// </summary>
    public bool OnObjectProperty(int isView, ObjectID objid, LoadArchive? loadAr)
    {
        try
        {
            // An unknown object still gives true if its properties could be read. False means that
            // there was no data or that reading failed.
            return loadAr != null
                && loadAr.ReadInt16(out int count)
                && ServerDataHelper.LoadProperty(Find(isView, objid) ?? new GameSceneObject(), loadAr, count);
        }
        catch (Exception exception)
        {
            SysLogHelper.OnLog(EmLogType.EM_LOG_ERROR,
                $"load object property don't found object. objid:{objid} Flag:{isView} exception:{exception}");
            return false;
        }
    }

    /// <summary>
    /// If the object isn't found, the rows remain unread in the archive, unlike the properties in
    /// OnObjectProperty.
    /// </summary>
    public void OnRecordAddRow(int isView, ObjectID objid, int recIndex, int row, int rows, LoadArchive? loadAr)
    {
        try
        {
            if (loadAr != null && Find(isView, objid) is { } obj)
                ServerDataHelper.AddObjectTableRow(obj, recIndex, row, rows, loadAr);
        }
        catch (Exception exception)
        {
            SysLogHelper.OnLog(EmLogType.EM_LOG_ERROR,
                $"record add row don't exception. objid:{objid} view flag:{isView} exception:{exception}");
        }
    }

    public void OnRecordDelRow(int isView, ObjectID objid, int recIndex, int row)
    {
        try
        {
            FindTable(isView, objid, recIndex, out _)?.DeleteRow(row);
        }
        catch (Exception exception)
        {
            SysLogHelper.OnLog(EmLogType.EM_LOG_ERROR, $"del row exception. objid:{objid} flag:{isView} exception:{exception}");
        }
    }

    public void OnRecordGrid(int isView, ObjectID objid, int recIndex, int count, LoadArchive? loadAr)
    {
        try
        {
            // FindTable returns a table only if it has found the description, so desc can't be
            // null here.
            if (loadAr != null && FindTable(isView, objid, recIndex, out RecData? desc) is { } table)
                ServerDataHelper.LoadTableGridData(table, count, loadAr, desc!);
        }
        catch (Exception exception)
        {
            SysLogHelper.OnLog(EmLogType.EM_LOG_EXCEPTION,
                $" occur exception when record grid change(objid:{objid} flag{isView} record index:{recIndex}), exception:{exception}");
        }
    }

    /// <summary>
    /// Clears the table if the object has it. If the record is known but the object has no such
    /// table yet, FindTable returns null with desc set, and the table is added instead.
    /// </summary>
    public void OnRecordClear(int isView, ObjectID objid, int recIndex)
    {
        try
        {
            if (FindTable(isView, objid, recIndex, out RecData? desc) is { } table)
                table.Clear();
            else if (desc != null && Find(isView, objid) is { } obj)
                ServerDataHelper.AddObjectTable(obj, desc);
        }
        catch (Exception exception)
        {
            SysLogHelper.OnLog(EmLogType.EM_LOG_EXCEPTION,
                $" occur exception when record clear(objid:{objid} flag{isView} record index:{recIndex}), exception:{exception}");
        }
    }

    public IGameView? OnCreateView(uint viewId, int capacity, int propCount, LoadArchive? loadAr)
    {
        string ident = NumberText.Of(viewId);
        // A view id that is still in use is taken over: the old view is removed and reported as
        // deleted before the new one is stored under the same key.
        if (_views.RemoveObject(ident))
        {
            TEventsPool<SysEventServerDelView> events = TEventsPool<SysEventServerDelView>.Instance();
            SysEventServerDelView evt = events.Create();
            evt.ViewId = viewId;
            events.Fire(evt);
        }

        var view = new GameView(capacity);
        _views.AddObject(ident, view);
        ServerDataHelper.LoadProperty(view, loadAr, propCount);
        return view;
    }

    /// <summary>
    /// Fires no event, unlike the replacement of a view in OnCreateView.
    /// </summary>
    public void OnDeleteView(uint viewId) => _views.RemoveObject(NumberText.Of(viewId));

    public void OnViewProperty(uint viewId, int propCount, LoadArchive? loadAr)
        => ServerDataHelper.LoadProperty(FindView(viewId), loadAr, propCount);

    public IGameViewObject? OnViewObjectAdd(uint viewId, int itemIndex, int propCount, LoadArchive? loadAr)
    {
        if (FindView(viewId) is not { } view)
            return null;

        var item = new GameViewObject();
        item.SetOwner((int)viewId);
        // The item joins the view before its properties are loaded, so it stays there and is
        // returned even if loading fails. In OnAddObject the order is the reverse.
        if (!view.AddObject(NumberText.Of(itemIndex), item))
            return null;
        ServerDataHelper.LoadProperty(item, loadAr, propCount);
        return item;
    }

    public bool OnViewObjectChangePos(uint viewId, int index, int newIndex)
        => FindView(viewId)?.SwapIdent(NumberText.Of(index), NumberText.Of(newIndex)) ?? false;

    public void OnViewObjectRemove(uint viewId, int itemIndex) => FindView(viewId)?.RemoveObject(NumberText.Of(itemIndex));

    /// <summary>
    /// The destination is set to the new location with all speeds at 0, so that an earlier movement
    /// doesn't carry on from there. It is left alone if the location isn't accepted.
    /// </summary>
    public bool OnLocation(ObjectID objid, OuterPost post)
        => GetSceneObject(objid.ToString()) is { } obj
        && obj.SetLocation(post.x, post.y, post.z, post.orient)
        && obj.SetDestination(post.x, post.y, post.z, post.orient, 0, 0, 0, 0);

    /// <summary>
    /// Changes only the destination and the mode. The location stays as last set.
    /// </summary>
    public bool OnMoving(ObjectID objid, OuterDest dest)
    {
        if (GetSceneObject(objid.ToString()) is not { } obj)
            return false;
        SetDestination(obj, dest);
        return true;
    }

    public bool OnLinkTo(ObjectID objid, ObjectID target, OuterPost post)
    {
        if (GetSceneObject(objid.ToString()) is not { } obj)
            return false;
        obj.SetLinkIdent(target.ToString());
        return obj.SetLinkPos(post.x, post.y, post.z, post.orient);
    }

    public bool OnUnLink(ObjectID objid)
    {
        if (GetSceneObject(objid.ToString()) is not { } obj)
            return false;
        // Only the ident is reset. The link position keeps its last value.
        obj.SetLinkIdent("");
        return true;
    }

    public bool OnLocationGrid(ObjectID objid, int gridIndex, float orient, float speed, int mode, bool isMoving)
    {
        if (GetSceneObject(objid.ToString()) is not { } obj)
            return false;
        obj.SetLocation(gridIndex, orient);
        obj.SetDestination(gridIndex, orient, speed);
        // For an object that stands still the given mode is ignored and the previous one stays.
        if (isMoving)
            obj.SetMode(mode);
        return true;
    }

    private static void SetDestination(IGameSceneObject obj, OuterDest dest)
    {
        obj.SetDestination(dest.x, dest.y, dest.z, dest.orient, dest.MoveSpeed, dest.RotateSpeed, dest.JumpSpeed, dest.Gravity);
        obj.SetMode(dest.Mode);
    }

    /// <summary>
    /// For callers that can't go on without a scene: logs the message and returns null if there is
    /// none.
    /// </summary>
    private GameScene? SceneOrLog(string message)
    {
        if (_scene == null)
            SysLogHelper.OnLog(EmLogType.EM_LOG_ERROR, message);
        return _scene;
    }

    private IGameView? FindView(uint viewId) => GetView(NumberText.Of(viewId));

    /// <summary>
    /// The meaning of the id depends on the flag. For an object in a view, M_nIdent is the view and
    /// M_nSerial the item, so 5 and 2 mean item 2 of view 5. For the scene the id is ignored. An
    /// unknown flag gives null.
    /// </summary>
    private IGameObject? Find(int flag, ObjectID id) => flag switch
    {
        EmObjectFlag.EM_FLAG_OBJECT => GetSceneObject(id.ToString()),
        EmObjectFlag.EM_FLAG_VIEW_OBJECT => GetViewObject(NumberText.Of(id.M_nIdent), NumberText.Of(id.M_nSerial)),
        EmObjectFlag.EM_FLAG_SCENE => _scene,
        EmObjectFlag.EM_FLAG_VIEW => GetView(id.ToString()),
        _ => null,
    };

    /// <summary>
    /// Null has two causes: the index is unknown, or the object or its table is missing. In the
    /// second case desc is set, which OnRecordClear relies on.
    /// </summary>
    private GameTable? FindTable(int flag, ObjectID id, int recIndex, out RecData? desc)
        => RecordTables.Instance.GetRecByIndex(recIndex, out desc) ? Find(flag, id)?.GetTable(desc.strName) : null;
}
