/*
 * Applies the messages about the scene, its objects, their movement and links, and the views with
 * their items. A handler usually changes the object model first and fires its event only if the
 * model accepted the change, so listeners can rely on the new state. Removals differ, because
 * listeners may still need what is about to go. Messages for several objects are worked off entry
 * by entry, through the same helpers as the single ones where these exist. Entries before a
 * failure stay applied.
 */
using Orrin.Framework.Events;
using Orrin.Framework.Net.Messages;
using Orrin.Framework.Objects;
using Orrin.Framework.Tools;
using Orrin.Framework.Values;

namespace Orrin.Framework.Net;

// The scene and its objects, the views and their items.
public partial class ServerHandle
{
    /// <summary>
    /// Both are filled anew for each entry of a multi-object message, so their contents hold only
    /// until the next entry is read.
    /// </summary>
    private readonly OuterPost _post = new();
    private readonly OuterDest _dest = new();

    private void OnServerEntryScene(MessageServerEntryScene msg)
    {
        // Only an explicit false refuses the scene. Without a callback the expression is null,
        // which is not equal to false, and the scene is entered.
        if (MayEnterScene?.Invoke() == false)
            return;
        // Without a scene in the model the event would announce something that listeners can't
        // find, so a failure is only logged.
        if (Model.OnEntryScene(msg.PlayerId, msg.PropCount, msg.LoadAr) == null)
        {
            SysLogHelper.OnLog(EmLogType.EM_LOG_ERROR, "create scene failed.");
            return;
        }

        var evt = CreateEvent<SysEventServerEntryScene>();
        evt.PlayerID = msg.PlayerId;
        Fire(evt);
    }

    private static void OnServerExitScene(MessageServerExitScene msg) => Fire(CreateEvent<SysEventServerExitScene>());

    private void OnServerAddObject(MessageServerAddObject msg) => Add(msg.ObjID, msg.Post, msg.Dest, msg.PropCount, msg.LoadAr);

    private void OnServerAddMoreObject(MessageServerMutilObjectAdd msg)
    {
        if (msg.LoadAr is not { } ar)
            return;
        for (int i = 0; i < msg.Count; i++)
        {
            // The order of these reads is the layout of an entry: id, post, dest, number of
            // properties, then the properties themselves. If one read fails, the position of the
            // next entry is unknown and the loop ends without a log entry.
            if (!ar.ReadObject(out ObjectID id) || !_post.initOuterPost(ar) || !_dest.initOuterDest(ar)
                || !ar.ReadInt16(out int propCount))
                return;
            // An object that already exists stays as it is. Its properties are read to reach the next one.
            if (!(Model.HasObject(id)
                ? ServerDataHelper.LoadProperty(new GameSceneObject(), ar, propCount)
                : Add(id, _post, _dest, propCount, ar)))
            {
                // After a failed load the archive may stand in the middle of an entry, so the rest
                // can't be read.
                SysLogHelper.OnLog(EmLogType.EM_LOG_ERROR, "add mutil object prop failed.");
                return;
            }
        }
    }

    /// <summary>
    /// Shared by the single and the multi-object message. False means that the model returned no
    /// object, and then no event is fired.
    /// </summary>
    private bool Add(ObjectID id, OuterPost post, OuterDest dest, int propCount, LoadArchive? ar)
    {
        if (Model.OnAddObject(id, post, dest, propCount, ar) == null)
            return false;

        var evt = CreateEvent<SysEventServerAddObject>();
        evt.ObjID = id;
        Fire(evt);
        return true;
    }

    private void OnServerRemoveObject(MessageServerRemoveObject msg) => Remove(msg.ObjID);

    private void OnServerRemoveMoreObject(MessageServerMutilObjectRemove msg)
    {
        foreach (ObjectID id in msg.Removes)
            Remove(id);
    }

    /// <summary>
    /// Fires one event on each side of the removal: during the first the object can still be looked
    /// up in the model, during the second listeners have only its id. The model's answer isn't
    /// examined, so both events are fired for an unknown id too.
    /// </summary>
    private void Remove(ObjectID id)
    {
        var before = CreateEvent<SysEventServerRemoveObjectBefore>();
        before.ObjID = id;
        Fire(before);

        Model.OnRemoveObject(id);

        var after = CreateEvent<SysEventServerRemoveObject>();
        after.ObjID = id;
        Fire(after);
    }

    private void OnServerMutiObjectProp(MessageServerMutilObjectProp msg)
    {
        if (msg.LoadAr is not { } ar)
            return;
        // An id that can't be read ends the loop quietly. A failed property load is logged and
        // also ends it, since the next id could no longer be located.
        for (int i = 0; i < msg.Count && ar.ReadObject(out ObjectID id); i++)
        {
            if (!Model.OnObjectProperty(EmObjectFlag.EM_FLAG_OBJECT, id, ar))
            {
                SysLogHelper.OnLog(EmLogType.EM_LOG_WARNING, "load mutil object prop failed.");
                return;
            }
        }
    }

    private void OnServerCreateView(MessageServerCreateView msg)
    {
        if (Model.OnCreateView(msg.ViewId, msg.Capacity, msg.PropCount, msg.LoadAr) == null)
        {
            SysLogHelper.OnLog(EmLogType.EM_LOG_ERROR, $"create view failed(view id:{msg.ViewId})");
            return;
        }

        var evt = CreateEvent<SysEventServerCreateView>();
        evt.ViewId = msg.ViewId;
        evt.Capacity = msg.Capacity;
        Fire(evt);
    }

    private void OnServerDeleteView(MessageServerDelView msg)
    {
        // Fired before the deletion, so listeners can still read the view and its items from the
        // model.
        var evt = CreateEvent<SysEventServerDelView>();
        evt.ViewId = msg.ViewId;
        Fire(evt);

        Model.OnDeleteView(msg.ViewId);
    }

    private void OnServerViewAddObject(MessageServerViewAddObject msg)
    {
        if (Model.OnViewObjectAdd(msg.ViewId, msg.ObjId, msg.PropCount, msg.LoadAr) == null)
        {
            SysLogHelper.OnLog(EmLogType.EM_LOG_ERROR, $"create view object failed(view id:{msg.ViewId} obj id:{msg.ObjId})");
            return;
        }

        var evt = CreateEvent<SysEventServerViewAddObject>();
        evt.ViewId = msg.ViewId;
        evt.ItemIndex = msg.ObjId;
        Fire(evt);
    }

    private void OnSeverViewRemoveObject(MessageServerViewRemoveObject msg)
    {
        // Fired while the item is still in the view, for listeners that need its properties.
        var evt = CreateEvent<SysEventServerViewRemoveObject>();
        evt.ViewId = msg.ViewId;
        evt.ItemIndex = msg.ObjId;
        Fire(evt);

        Model.OnViewObjectRemove(msg.ViewId, msg.ObjId);
    }

    private void OnServerViewObjectChangePos(MessageServerViewObjectChangePos msg)
    {
        // The model takes the view id as a ushort, so it must lie within 0 to 65535. The event
        // carries the id as received.
        if (!Model.OnViewObjectChangePos((ushort)msg.ViewId, msg.Index, msg.NewIndex))
            return;

        var evt = CreateEvent<SysEventServerViewObjectChangePos>();
        evt.ViewId = msg.ViewId;
        evt.Index = msg.Index;
        evt.NewIndex = msg.NewIndex;
        Fire(evt);
    }

    private void OnServerLocation(MessageServerLocation msg)
    {
        if (!Model.OnLocation(msg.ObjID, msg.Pos))
            return;

        var evt = CreateEvent<SysEventServerLocation>();
        evt.ObjID = msg.ObjID;
        Fire(evt);
    }

    private void OnServerMutilMoving(MessageServerMutilMoving msg)
    {
        // Each entry is applied by itself: one that the model rejects fires no event and doesn't
        // hold up the others.
        foreach (MovingInfo entry in msg.MovingQueue)
            Move(entry.ObjID, entry.Dest);
    }

    private void Move(ObjectID id, OuterDest dest)
    {
        if (!Model.OnMoving(id, dest))
            return;

        var evt = CreateEvent<SysEventServerMoving>();
        evt.ObjID = id;
        Fire(evt);
    }

    private void OnServerLocationGrid(MessageServerLocationGrid msg)
    {
        // GridInfo packs the cell and the orientation into one number, which GridPosition takes
        // apart.
        var position = new GridPosition(msg.GridInfo);
        // A location is a standstill, hence speed and mode 0. It shares its event type with
        // MoveOnGrid, and listeners tell the two apart by IsMoving.
        if (!Model.OnLocationGrid(msg.ObjID, (int)position.Cell, position.Orient, speed: 0, mode: 0, isMoving: false))
            return;

        var evt = CreateEvent<SysEventServerLocationGrid>();
        evt.ObjID = msg.ObjID;
        evt.GridIndex = position.Cell;
        evt.Orient = position.Orient;
        evt.Speed = 0;
        evt.Mode = 0;
        evt.IsMoving = false;
        Fire(evt);
    }

    private void OnServerMutilGridMoving(MessageServerMutilGridMoving msg)
    {
        foreach (GridInfo entry in msg.GridList)
            MoveOnGrid(entry.ObjID, entry.Dest, entry.MoveSpeed, entry.MoveMode);
    }

    /// <summary>
    /// Serves the single grid message, which is registered with a lambda, and each entry of the
    /// multiple one. Unlike OnServerLocationGrid it passes on the speed and mode and marks the
    /// object as moving.
    /// </summary>
    private void MoveOnGrid(ObjectID id, uint gridInfo, float speed, int mode)
    {
        var position = new GridPosition(gridInfo);
        if (!Model.OnLocationGrid(id, (int)position.Cell, position.Orient, speed, mode, isMoving: true))
            return;

        var evt = CreateEvent<SysEventServerLocationGrid>();
        evt.ObjID = id;
        evt.GridIndex = position.Cell;
        evt.Orient = position.Orient;
        evt.Speed = speed;
        evt.Mode = mode;
        evt.IsMoving = true;
        Fire(evt);
    }

    private void OnServerLinkTo(MessageServerLinTo msg)
    {
        if (!Model.OnLinkTo(msg.Self, msg.Target, msg.Postion))
            return;

        var evt = CreateEvent<SysEventServerLinkTo>();
        evt.Self = msg.Self;
        evt.Target = msg.Target;
        evt.Postion = msg.Postion;
        Fire(evt);
        // Releases the message's position, so that the pooled event doesn't hold on to it. A
        // listener must therefore read Postion while Fire runs.
        evt.Postion = null;
    }

    private void OnServerUnLink(MessageServerUnlink msg)
    {
        if (!Model.OnUnLink(msg.ObjID))
            return;

        var evt = CreateEvent<SysEventServerUnLink>();
        evt.ObjID = msg.ObjID;
        Fire(evt);
    }

    private void OnServerLinkMove(MessageServerLinMove msg)
    {
        // Moving a link is the same model call as creating one, just with a new position. Only the
        // event differs: it isn't given the position, so listeners have to take that from the
        // model.
        if (!Model.OnLinkTo(msg.Self, msg.Target, msg.Postion))
            return;

        var evt = CreateEvent<SysEventServerLinkMove>();
        evt.Self = msg.Self;
        evt.Target = msg.Target;
        Fire(evt);
    }
}
