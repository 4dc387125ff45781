/*
 * Gives a game object a set of child objects, keyed by identity, by forwarding each call to a
 * private manager that holds the entries. No callback is installed at first;
 * SetDestoryOnRemove(true) makes RemoveObject and ClearObjects reset each LGameObject on its way
 * out, and SetDestoryOnRemove(false) takes that callback away again.
 */
using Orrin.Framework.Values;

namespace Orrin.Framework.Objects;

/// <inheritdoc cref="IGameObjectContainer"/>
public class GameObjectContainer : LGameObject, IGameObjectContainer
{
    private readonly GameObjectManager _manager = new();

    public bool FindObject(string ident) => _manager.FindObject(ident);

    /// <summary>
    /// GameView overrides this to refuse objects beyond its capacity, so the limit also holds for
    /// callers that use the base type.
    /// </summary>
    public virtual bool AddObject(string ident, IGameObject obj) => _manager.AddObject(ident, obj);

    public bool RemoveObject(string ident) => _manager.RemoveObject(ident);

    public IGameObject? GetObject(string ident) => _manager.GetObject(ident);

    public void ClearObjects() => _manager.ClearObjects();

    public void GetObjectKeys(ValueList? list) => _manager.GetObjectKeys(list);

    public void Foreach(Func<string, IGameObject, bool> visit) => _manager.Foreach(visit);

    public List<IGameObject> GetObjectList() => _manager.GetObjectList();

    public int ObjectCount() => _manager.ObjectCount();

    public bool SwapIdent(string first, string second) => _manager.SwapIdent(first, second);

    /// <summary>Whether removed objects are reset, which returns their values to the pool.</summary>
    public void SetDestoryOnRemove(bool on) => _manager.OnRemoveObject = on ? static obj => (obj as LGameObject)?.Reset() : null;
}
