using Orrin.Framework.Values;

namespace Orrin.Framework.Objects;

/// <summary>
/// Receives the changes of record tables. <see cref="OnTableRemovRow"/> is called before the change, the others after it.
/// </summary>
public interface ITableDataListener
{
    void OnTableNewRow(GameTable table, int row);
    void OnTableRemovRow(GameTable table, int row);
    void OnTableValueChanged(GameTable table, int row, int col);
    void OnTableClear(GameTable table);
}

public interface IGamePropDataListener
{
    void OnPropAdd(IGameObject obj, string name, Value value);
    void OnPropValueChanged(IGameObject obj, string name, Value value);
}

/// <summary>
/// Receives the changes of an object's tables. <see cref="OnTableRemovRow"/> is called before the change, the others after it.
/// </summary>
public interface IGameTableDataListener
{
    void OnTableAdd(IGameObject obj, GameTable table);
    void OnTableNewRow(IGameObject obj, GameTable table, int row);
    void OnTableRemovRow(IGameObject obj, GameTable table, int row);
    void OnTableValueChanged(IGameObject obj, GameTable table, int row, int col);
    void OnTableClear(IGameObject obj, GameTable table);
    void OnTableRemoved(IGameObject obj, string name);
}

/// <summary>Receives the changes of an object's properties and tables.</summary>
public interface IGameObjectDataListener : IGamePropDataListener, IGameTableDataListener;
