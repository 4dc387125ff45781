namespace Orrin.Framework.Objects;

/// <inheritdoc cref="IGameView"/>
public class GameView : GameObjectContainer, IGameView
{
    private int _nCapacity;

    public GameView(int capacity = 32)
    {
        _nCapacity = capacity;
        SetDestoryOnRemove(true);
    }

    public void SetCapacity(int capacity) => _nCapacity = capacity;

    public int GetCapacity() => _nCapacity;

    /// <summary>Adds an item. False if the view is full or the slot is taken.</summary>
    public override bool AddObject(string ident, IGameObject obj)
        => ObjectCount() < _nCapacity && base.AddObject(ident, (IGameViewObject)obj);
}

/// <inheritdoc cref="IGameViewObject"/>
public class GameViewObject : LGameObject, IGameViewObject
{
    private int _nOwner = -1;

    public void SetOwner(int viewId) => _nOwner = viewId;

    public int GetOwner() => _nOwner;
}
