/*
 * Receives the server's container events and hands them to the one mirror registered for the
 * container's id. Each handler asks Find for the mirror and its container, sets or clears the data
 * listener where needed, and then calls the mirror. Events for an id without a mirror are only
 * noted, and Synchronize later reads those containers again. So mirrors must be registered before
 * Synchronize runs, as it forgets all noted ids at its end.
 */
using System.Diagnostics.CodeAnalysis;
using Orrin.Framework.Events;
using Orrin.Framework.Objects;

namespace Orrin.Client.Records;

/// <summary>Passes changes of the server's containers on to the objects that mirror them.</summary>
public class ViewSystem
{
    private readonly Dictionary<int, DataViewListener> _views = [];
    /// <summary>
    /// Ids of containers that had an event while no mirror was registered for them. Find fills it
    /// and Synchronize empties it.
    /// </summary>
    private readonly HashSet<int> _missedViews = [];

    /// <summary>The mirrors that are currently notified of changes.</summary>
    public IReadOnlyCollection<DataViewListener> Mirrors => _views.Values;

    public void Initialize()
    {
        Events<SysEventServerCreateView>.AddListener(OnCreateView);
        Events<SysEventServerDelView>.AddListener(OnDeleteView);
        Events<SysEventServerViewAddObject>.AddListener(OnViewAddObject);
        Events<SysEventServerViewRemoveObject>.AddListener(OnViewRemoveObject);
        Events<SysEventServerViewObjectChangePos>.AddListener(OnViewObjectChangePos);
    }

    /// <summary>
    /// Has to undo each subscription of Initialize, or the handler left over would still be called.
    /// </summary>
    public void Release()
    {
        Events<SysEventServerCreateView>.RemoveListener(OnCreateView);
        Events<SysEventServerDelView>.RemoveListener(OnDeleteView);
        Events<SysEventServerViewAddObject>.RemoveListener(OnViewAddObject);
        Events<SysEventServerViewRemoveObject>.RemoveListener(OnViewRemoveObject);
        Events<SysEventServerViewObjectChangePos>.RemoveListener(OnViewObjectChangePos);
        _views.Clear();
    }

    /// <summary>
    /// Lets the mirrors catch up after a change of the role. Between two roles they aren't notified of changes, and after a new login the
    /// old containers are gone without a message.
    /// </summary>
    public void Synchronize()
    {
        foreach (DataViewListener listener in _views.Values)
        {
            // A mirror without a container is told of a deletion, even if it never had one. A
            // mirror whose container had no missed event is left alone.
            if (listener.View is not { } view)
                listener.on_delete_view();
            else if (_missedViews.Remove(listener.ViewId))
                Reload(listener, view);
        }
        _missedViews.Clear();
    }

    /// <summary>
    /// A second mirror with the same id replaces the first. Nothing is loaded here.
    /// </summary>
    internal void Regist(DataViewListener view) => _views[view.ViewId] = view;

    /// <summary>
    /// The noted ids stay, and events from now on add to them until mirrors are registered again.
    /// </summary>
    internal void UnRegistAll() => _views.Clear();

    /// <summary>
    /// Repeats the order of the live events: first the container, then its objects one by one.
    /// </summary>
    private static void Reload(DataViewListener listener, IGameView view)
    {
        LogSystem.LogWarning($"Container {listener.ViewId} changed without a listener, and is read again");
        view.SetDataListener(listener);
        listener.on_create_view(view);
        foreach (IGameObject obj in view.GetObjectList())
        {
            obj.SetDataListener(listener);
            listener.on_view_addObject(obj, DataViewListener.IndexOf(obj));
        }
    }

    private void OnCreateView(SysEventServerCreateView change)
    {
        if (!Find(change.ViewId, out DataViewListener? listener, out IGameView? view))
            return;
        view.SetDataListener(listener);
        listener.on_create_view(view);
    }

    /// <summary>
    /// Does nothing if the mirror's container can't be found any more; Synchronize then reports the
    /// deletion.
    /// </summary>
    private void OnDeleteView(SysEventServerDelView change)
    {
        if (!Find(change.ViewId, out DataViewListener? listener, out IGameView? view))
            return;
        view.SetDataListener(null);
        listener.on_delete_view();
    }

    private void OnViewAddObject(SysEventServerViewAddObject change)
    {
        // Objects are named after their slots in decimal, so slot 5 is looked up as "5".
        if (!Find(change.ViewId, out DataViewListener? listener, out IGameView? view)
            || view.GetObject($"{change.ItemIndex}") is not { } obj)
            return;
        obj.SetDataListener(listener);
        listener.on_view_addObject(obj, change.ItemIndex);
    }

    private void OnViewRemoveObject(SysEventServerViewRemoveObject change)
    {
        if (!Find(change.ViewId, out DataViewListener? listener, out IGameView? view)
            || view.GetObject($"{change.ItemIndex}") is not { } obj)
            return;
        obj.SetDataListener(null);
        listener.on_view_removeObject(obj, change.ItemIndex);
    }

    /// <summary>
    /// Mirrors identify objects by their slots. So an object that has moved is first removed from its old slot, and then added to the new
    /// one.
    /// </summary>
    private void OnViewObjectChangePos(SysEventServerViewObjectChangePos change)
    {
        if (!Find((ushort)change.ViewId, out DataViewListener? listener, out IGameView? view)
            || view.GetObject($"{change.NewIndex}") is not { } moved)
            return;
        // The container already shows the new order. If objects in slots 3 and 7 changed places,
        // moved is found in 7 and swapped in 3. Both old slots are emptied before either is
        // filled, since removing slot 7 after adding moved there would take out the wrong object.
        IGameObject? swapped = view.GetObject($"{change.Index}");
        listener.on_view_removeObject(moved, change.Index);
        if (swapped != null)
            listener.on_view_removeObject(swapped, change.NewIndex);
        listener.on_view_addObject(moved, change.NewIndex);
        if (swapped != null)
            listener.on_view_addObject(swapped, change.Index);
    }

    /// <summary>
    /// True only if there is a mirror and its container exists. An id is noted as missed only when
    /// the mirror is lacking, not when the container is.
    /// </summary>
    private bool Find(uint viewId, [NotNullWhen(true)] out DataViewListener? listener, [NotNullWhen(true)] out IGameView? view)
    {
        view = _views.TryGetValue((int)viewId, out listener) ? listener.View : null;
        if (listener == null)
            _missedViews.Add((int)viewId);
        return view != null;
    }
}
