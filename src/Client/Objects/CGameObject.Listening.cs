using Orrin.Framework.Objects;
using Orrin.Framework.Values;

namespace Orrin.Client.Objects;

/// <summary>How changes of the server's object reach the handlers of their properties.</summary>
public partial class CGameObject
{
    /// <summary>Calls back at once and at each change of a property; there is one for each property.</summary>
    public void RegistPropChange(string strPropName, OnPropChange? onPropChange) => Unbuilt.Here();

    public void UnRegistPropChange(string strPropName, OnPropChange? onPropChange) => Unbuilt.Here();

    /// <summary>Properties that come later than the object are news only from their second value on.</summary>
    public virtual void OnPropAdd(IGameObject obj, string strName, Value value) { }

    public virtual void OnPropValueChanged(IGameObject obj, string strName, Value value) => Unbuilt.Here();

    public virtual void OnTableAdd(IGameObject obj, GameTable table) { }

    public virtual void OnTableNewRow(IGameObject obj, GameTable table, int nRow) { }

    public virtual void OnTableRemovRow(IGameObject obj, GameTable table, int nRow) { }

    public virtual void OnTableValueChanged(IGameObject obj, GameTable table, int nRow, int nCol) { }

    public virtual void OnTableClear(IGameObject obj, GameTable table) { }

    public virtual void OnTableRemoved(IGameObject obj, string strName) { }

    /// <summary>Calls the handler of a property. Kinds call this one first, then their own.</summary>
    protected virtual void OnPropChangeCallBack(string propName) => Unbuilt.Here();

    /// <summary>Calls all handlers once, right after the body was made. Kinds call this one first, then their own.</summary>
    protected virtual void RegistPropsChange() => Unbuilt.Here();

    /// <summary>The level has risen; <see cref="mLevel"/> is still the old one.</summary>
    protected virtual void Upgrade() { }
}
