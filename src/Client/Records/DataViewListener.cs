using Orrin.Client.Login;
using Orrin.Framework.Objects;
using Orrin.Framework.Values;

namespace Orrin.Client.Records;

/// <summary>
/// Mirrors one of the player's containers. There is one object of each class, which is kept when the role changes. Subclasses clear their
/// data when the container is created or deleted.
/// </summary>
/// <param name="viewId">The server's number of the container, one of the constants in
/// <see cref="Data.Protocol.DataViewRecordNameDefine"/>.</param>
public abstract class DataViewListener(int viewId) : IGameObjectDataListener
{
    public int ViewId => viewId;

    /// <summary>The container; null while there is none.</summary>
    public IGameView? View => Instance.Get<Game>()!.GetCore().GetView($"{viewId}");

    public void RegistViewCallback() => Instance.Get<ViewSystem>()!.Regist(this);

    public virtual void on_create_view(IGameView view)
    {
    }

    /// <summary>Called before the container is deleted, and after a change of the role if there is no container.</summary>
    public virtual void on_delete_view()
    {
    }

    public virtual void on_view_property(IGameView view)
    {
    }

    public virtual void on_view_addObject(IGameObject obj, int index)
    {
    }

    /// <summary>Called before the object is removed, or after it has moved to another slot.</summary>
    public virtual void on_view_removeObject(IGameObject obj, int index)
    {
    }

    protected virtual void on_view_object_prop_changed(IGameObject obj, int index, string strName)
    {
    }

    protected virtual void on_view_object_table_add(IGameObject obj, int index, GameTable table)
    {
    }

    protected virtual void on_view_object_table_new_row(IGameObject obj, int index, GameTable table, int nRow)
    {
    }

    /// <summary>Called before the row is removed.</summary>
    protected virtual void on_view_object_table_remove_row(IGameObject obj, int index, GameTable table, int nRow)
    {
    }

    protected virtual void on_view_object_table_value_changed(IGameObject obj, int index, GameTable table, int nRow)
    {
    }

    // If an object gets a new property later, this is handled like a change.
    void IGamePropDataListener.OnPropAdd(IGameObject obj, string name, Value value) => NotifyPropertyChange(obj, name);

    void IGamePropDataListener.OnPropValueChanged(IGameObject obj, string name, Value value) => NotifyPropertyChange(obj, name);

    void IGameTableDataListener.OnTableAdd(IGameObject obj, GameTable table) => on_view_object_table_add(obj, IndexOf(obj), table);

    void IGameTableDataListener.OnTableNewRow(IGameObject obj, GameTable table, int row)
        => on_view_object_table_new_row(obj, IndexOf(obj), table, row);

    void IGameTableDataListener.OnTableRemovRow(IGameObject obj, GameTable table, int row)
        => on_view_object_table_remove_row(obj, IndexOf(obj), table, row);

    void IGameTableDataListener.OnTableValueChanged(IGameObject obj, GameTable table, int row, int col)
        => on_view_object_table_value_changed(obj, IndexOf(obj), table, row);

    void IGameTableDataListener.OnTableClear(IGameObject obj, GameTable table)
    {
    }

    void IGameTableDataListener.OnTableRemoved(IGameObject obj, string name)
    {
    }

    internal static int IndexOf(IGameObject obj) => int.Parse(obj.GetIdent());

    private void NotifyPropertyChange(IGameObject obj, string name)
    {
        if (obj is IGameView view)
            on_view_property(view);
        else
            on_view_object_prop_changed(obj, IndexOf(obj), name);
    }
}
