namespace Orrin.Framework.Objects;

/// <inheritdoc cref="IGameView"/>
public class GameView : GameObjectContainer, IGameView
{
    private int m_nCapacity;

    public GameView(int capacity = 32)
    {
        m_nCapacity = capacity;
        SetDestoryOnRemove(true);
    }

    public void SetCapacity(int capacity) => m_nCapacity = capacity;

    public int GetCapacity() => m_nCapacity;

    /// <summary>Holds an item; false when the view is full. Nothing but items may go in.</summary>
    public override bool AddObject(string ident, IGameObject obj)
        => ObjectCount() < m_nCapacity && base.AddObject(ident, (IGameViewObject)obj);
}

/// <inheritdoc cref="IGameViewObject"/>
public class GameViewObject : LGameObject, IGameViewObject
{
    private int m_nOwner = -1;

    public void SetOwner(int viewId) => m_nOwner = viewId;

    public int GetOwner() => m_nOwner;
}
