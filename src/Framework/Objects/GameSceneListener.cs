/*
 * Holds one combined delegate per property name and runs its callbacks when an object reports a
 * change of that property. GameScene installs an instance as its own data listener, and other code
 * registers by name. The first setting of a property arrives through OnPropAdd, which does
 * nothing, as do the table events.
 */
using Orrin.Framework.Tools;
using Orrin.Framework.Values;

namespace Orrin.Framework.Objects;

/// <summary>Calls the callbacks registered for a property when it is set, except for the first time.</summary>
public class GameSceneListener : IGameObjectDataListener
{
    private readonly Dictionary<string, OnPropChange?> _propChangeDicts = [];

    public delegate void OnPropChange(string propName);

    /// <summary>Adds a callback, unless it is there already.</summary>
    public void RegistPropChange(string propName, OnPropChange callback)
    {
        OnPropChange? callbacks = _propChangeDicts.GetValueOrDefault(propName);
        // Without this check a callback registered twice would run twice per change.
        if (!callbacks.Contains(callback))
            _propChangeDicts[propName] = callbacks + callback;
    }

    public void UnRegistPropChange(string propName, OnPropChange callback)
    {
        if (_propChangeDicts.TryGetValue(propName, out OnPropChange? callbacks))
            _propChangeDicts[propName] = callbacks - callback;
    }

    public void OnPropValueChanged(IGameObject obj, string name, Value value)
    {
        // Delegates are immutable, so a callback may register or unregister others here; that
        // takes effect from the next change. A null list yields no callbacks.
        foreach (OnPropChange callback in Delegate.EnumerateInvocationList(_propChangeDicts.GetValueOrDefault(name)))
        {
            try
            {
                // Each call has its own try, so one that throws is logged and the rest still run.
                callback(name);
            }
            catch (Exception exception)
            {
                LogSystem.LogError(exception);
            }
        }
    }

    public void OnPropAdd(IGameObject obj, string name, Value value)
    {
    }

    public void OnTableAdd(IGameObject obj, GameTable table)
    {
    }

    public void OnTableNewRow(IGameObject obj, GameTable table, int row)
    {
    }

    public void OnTableRemovRow(IGameObject obj, GameTable table, int row)
    {
    }

    public void OnTableValueChanged(IGameObject obj, GameTable table, int row, int col)
    {
    }

    public void OnTableClear(IGameObject obj, GameTable table)
    {
    }

    public void OnTableRemoved(IGameObject obj, string name)
    {
    }
}
