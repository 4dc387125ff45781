using Orrin.Framework.Values;

namespace Orrin.Framework.Objects;

/// <inheritdoc cref="IGameObjectContainer"/>
public class GameObjectContainer : LGameObject, IGameObjectContainer
{
    private readonly GameObjectManager m_manager = new();

    public bool FindObject(string ident) => m_manager.FindObject(ident);

    public virtual bool AddObject(string ident, IGameObject obj) => m_manager.AddObject(ident, obj);

    public bool RemoveObject(string ident) => m_manager.RemoveObject(ident);

    public IGameObject? GetObject(string ident) => m_manager.GetObject(ident);

    public void ClearObjects() => m_manager.ClearObjects();

    public void GetObjectKeys(ValueList? list) => m_manager.GetObjectKeys(list);

    public void Foreach(Func<string, IGameObject, bool> visit) => m_manager.Foreach(visit);

    public List<IGameObject> GetObjectList() => m_manager.GetObjectList();

    public int ObjectCount() => m_manager.ObjectCount();

    public bool SwapIdent(string first, string second) => m_manager.SwapIdent(first, second);

    /// <summary>Whether objects are reset, and so give their values back, when they leave.</summary>
    public void SetDestoryOnRemove(bool on) => m_manager.OnRemoveObject = on ? static obj => (obj as LGameObject)?.Reset() : null;
}
