/*
 * Declares the entry points through which server messages change the local objects: roles and
 * menus, the scene and its objects, views and their items, record tables, and movement. Scene
 * objects are addressed by ObjectID, views by a numeric id, and items by their index within a
 * view. The record methods combine the isView flag, an identity and a table index to find one
 * table. Methods with a LoadArchive read further data from it, and the argument may be null.
 */
using Orrin.Framework.Net;
using Orrin.Framework.Values;

namespace Orrin.Framework.Objects;

/// <summary>The kind of object that an identity in a server message refers to.</summary>
public static class EmObjectFlag
{
    public const int EM_FLAG_OBJECT = 0;
    public const int EM_FLAG_VIEW_OBJECT = 1;
    public const int EM_FLAG_SCENE = 2;
    public const int EM_FLAG_VIEW = 3;
}

/// <summary>
/// Applies server messages to the object model. A message without a matching object has no effect. The argument <c>isView</c> is one of
/// <see cref="EmObjectFlag"/>.
/// </summary>
public interface IServerData
{
    void OnServerRoleList(List<RoleData> roles);
    void OnServerMenuist(List<MenuData> menus);
    IGameScene? OnEntryScene(ObjectID playerId, int propCount, LoadArchive? loadAr);
    IGameSceneObject? OnAddObject(ObjectID objid, OuterPost post, OuterDest dest, int propCount, LoadArchive? loadAr);
    bool HasObject(ObjectID objid);
    void OnRemoveObject(ObjectID objid);
    void OnSceneProperty(LoadArchive? loadAr);
    bool OnObjectProperty(int isView, ObjectID objid, LoadArchive? loadAr);
    /// <summary>
    /// The arguments match those of ServerDataHelper.AddObjectTableRow: row is the first row and
    /// rows their number, so 3 and 2 mean rows 3 and 4.
    /// </summary>
    void OnRecordAddRow(int isView, ObjectID objid, int recIndex, int row, int rows, LoadArchive? loadAr);
    void OnRecordDelRow(int isView, ObjectID objid, int recIndex, int row);
    void OnRecordGrid(int isView, ObjectID objid, int recIndex, int count, LoadArchive? loadAr);
    void OnRecordClear(int isView, ObjectID objid, int recIndex);
    IGameView? OnCreateView(uint viewId, int capacity, int propCount, LoadArchive? loadAr);
    void OnDeleteView(uint viewId);
    void OnViewProperty(uint viewId, int propCount, LoadArchive? loadAr);
    IGameViewObject? OnViewObjectAdd(uint viewId, int itemIndex, int propCount, LoadArchive? loadAr);
    bool OnViewObjectChangePos(uint viewId, int index, int newIndex);
    void OnViewObjectRemove(uint viewId, int itemIndex);
    bool OnLocation(ObjectID objid, OuterPost post);
    bool OnMoving(ObjectID objid, OuterDest dest);
    bool OnLinkTo(ObjectID objid, ObjectID target, OuterPost post);
    bool OnUnLink(ObjectID objid);
    bool OnLocationGrid(ObjectID objid, int gridIndex, float orient, float speed, int mode, bool isMoving);
}
