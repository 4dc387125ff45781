using Orrin.Framework.Events;
using Orrin.Framework.Net.Messages;
using Orrin.Framework.Objects;
using Orrin.Framework.Tools;
using Orrin.Framework.Values;

namespace Orrin.Framework.Net;

// The scene and its objects, the views and their items.
public partial class ServerHandle
{
    private readonly OuterPost _post = new();
    private readonly OuterDest _dest = new();

    private void OnServerEntryScene(MessageServerEntryScene msg)
    {
        if (MayEnterScene?.Invoke() == false)
            return;
        if (Model.OnEntryScene(msg.PlayerId, msg.PropCount, msg.LoadAr) == null)
        {
            SysLogHelper.OnLog(EmLogType.EM_LOG_ERROR, "create scene failed.");
            return;
        }

        var news = Take<SysEventServerEntryScene>();
        news.PlayerID = msg.PlayerId;
        Fire(news);
    }

    private static void OnServerExitScene(MessageServerExitScene msg) => Fire(Take<SysEventServerExitScene>());

    private void OnServerAddObject(MessageServerAddObject msg) => Add(msg.ObjID, msg.Post, msg.Dest, msg.PropCount, msg.LoadAr);

    private void OnServerAddMoreObject(MessageServerMutilObjectAdd msg)
    {
        if (msg.LoadAr is not { } ar)
            return;
        for (int i = 0; i < msg.Count; i++)
        {
            if (!ar.ReadObject(out ObjectID id) || !_post.initOuterPost(ar) || !_dest.initOuterDest(ar)
                || !ar.ReadInt16(out int propCount))
                return;
            // One that is here already doesn't hide those behind it.
            bool isKnown = Model.HasObject(id);
            if (!Add(id, _post, _dest, propCount, ar) && !isKnown)
            {
                SysLogHelper.OnLog(EmLogType.EM_LOG_ERROR, "add mutil object prop failed.");
                return;
            }
        }
    }

    private bool Add(ObjectID id, OuterPost post, OuterDest dest, int propCount, LoadArchive? ar)
    {
        if (Model.OnAddObject(id, post, dest, propCount, ar) == null)
            return false;

        var news = Take<SysEventServerAddObject>();
        news.ObjID = id;
        Fire(news);
        return true;
    }

    private void OnServerRemoveObject(MessageServerRemoveObject msg) => Remove(msg.ObjID);

    private void OnServerRemoveMoreObject(MessageServerMutilObjectRemove msg)
    {
        foreach (ObjectID id in msg.Removes)
            Remove(id);
    }

    private void Remove(ObjectID id)
    {
        var before = Take<SysEventServerRemoveObjectBefore>();
        before.ObjID = id;
        Fire(before);

        Model.OnRemoveObject(id);

        var after = Take<SysEventServerRemoveObject>();
        after.ObjID = id;
        Fire(after);
    }

    private void OnServerMutiObjectProp(MessageServerMutilObjectProp msg)
    {
        if (msg.LoadAr is not { } ar)
            return;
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

        var news = Take<SysEventServerCreateView>();
        news.ViewId = msg.ViewId;
        news.Capacity = msg.Capacity;
        Fire(news);
    }

    private void OnServerDeleteView(MessageServerDelView msg)
    {
        var news = Take<SysEventServerDelView>();
        news.ViewId = msg.ViewId;
        Fire(news);

        Model.OnDeleteView(msg.ViewId);
    }

    private void OnServerViewAddObject(MessageServerViewAddObject msg)
    {
        if (Model.OnViewObjectAdd(msg.ViewId, msg.ObjId, msg.PropCount, msg.LoadAr) == null)
        {
            SysLogHelper.OnLog(EmLogType.EM_LOG_ERROR, $"create view object failed(view id:{msg.ViewId} obj id:{msg.ObjId})");
            return;
        }

        var news = Take<SysEventServerViewAddObject>();
        news.ViewId = msg.ViewId;
        news.ItemIndex = msg.ObjId;
        Fire(news);
    }

    private void OnSeverViewRemoveObject(MessageServerViewRemoveObject msg)
    {
        var news = Take<SysEventServerViewRemoveObject>();
        news.ViewId = msg.ViewId;
        news.ItemIndex = msg.ObjId;
        Fire(news);

        Model.OnViewObjectRemove(msg.ViewId, msg.ObjId);
    }

    private void OnServerViewObjectChangePos(MessageServerViewObjectChangePos msg)
    {
        if (!Model.OnViewObjectChangePos((ushort)msg.ViewId, msg.Index, msg.NewIndex))
            return;

        var news = Take<SysEventServerViewObjectChangePos>();
        news.ViewId = msg.ViewId;
        news.Index = msg.Index;
        news.NewIndex = msg.NewIndex;
        Fire(news);
    }

    private void OnServerLocation(MessageServerLocation msg)
    {
        if (!Model.OnLocation(msg.ObjID, msg.Pos))
            return;

        var news = Take<SysEventServerLocation>();
        news.ObjID = msg.ObjID;
        Fire(news);
    }

    private void OnServerMutilMoving(MessageServerMutilMoving msg)
    {
        foreach (MovingInfo entry in msg.MovingQueue)
            Move(entry.ObjID, entry.Dest);
    }

    private void Move(ObjectID id, OuterDest dest)
    {
        if (!Model.OnMoving(id, dest))
            return;

        var news = Take<SysEventServerMoving>();
        news.ObjID = id;
        Fire(news);
    }

    private void OnServerLocationGrid(MessageServerLocationGrid msg)
    {
        var place = new GridPlace(msg.GridInfo);
        if (!Model.OnLocationGrid(msg.ObjID, (int)place.Cell, place.Orient, speed: 0, mode: 0, isMoving: false))
            return;

        var news = Take<SysEventServerLocationGrid>();
        news.ObjID = msg.ObjID;
        news.GridIndex = place.Cell;
        news.Orient = place.Orient;
        news.Speed = 0;
        news.Mode = 0;
        news.IsMoving = false;
        Fire(news);
    }

    private void OnServerMutilGridMoving(MessageServerMutilGridMoving msg)
    {
        foreach (GridInfo entry in msg.GridList)
            MoveOnGrid(entry.ObjID, entry.Dest, entry.MoveSpeed, entry.MoveMode);
    }

    private void MoveOnGrid(ObjectID id, uint gridInfo, float speed, int mode)
    {
        var place = new GridPlace(gridInfo);
        if (!Model.OnLocationGrid(id, (int)place.Cell, place.Orient, speed, mode, isMoving: true))
            return;

        var news = Take<SysEventServerLocationGrid>();
        news.ObjID = id;
        news.GridIndex = place.Cell;
        news.Orient = place.Orient;
        news.Speed = speed;
        news.Mode = mode;
        news.IsMoving = true;
        Fire(news);
    }

    private void OnServerLinkTo(MessageServerLinTo msg)
    {
        if (!Model.OnLinkTo(msg.Self, msg.Target, msg.Postion))
            return;

        var news = Take<SysEventServerLinkTo>();
        news.Self = msg.Self;
        news.Target = msg.Target;
        news.Postion = msg.Postion;
        Fire(news);
        news.Postion = null;
    }

    private void OnServerUnLink(MessageServerUnlink msg)
    {
        if (!Model.OnUnLink(msg.ObjID))
            return;

        var news = Take<SysEventServerUnLink>();
        news.ObjID = msg.ObjID;
        Fire(news);
    }

    private void OnServerLinkMove(MessageServerLinMove msg)
    {
        if (!Model.OnLinkTo(msg.Self, msg.Target, msg.Postion))
            return;

        var news = Take<SysEventServerLinkMove>();
        news.Self = msg.Self;
        news.Target = msg.Target;
        Fire(news);
    }
}
