using Orrin.Framework.Values;

namespace Orrin.Framework.Objects;

/// <summary>A server object that contains others, by identity.</summary>
public interface IGameObjectContainer : IGameObject
{
    bool FindObject(string ident);
    bool AddObject(string ident, IGameObject obj);
    bool RemoveObject(string ident);
    IGameObject? GetObject(string ident);
    void ClearObjects();

    /// <summary>Appends the identities of all held objects.</summary>
    void GetObjectKeys(ValueList? list);

    /// <summary>Calls the function for each object until it returns true.</summary>
    void Foreach(Func<string, IGameObject, bool> visit);

    List<IGameObject> GetObjectList();
    int ObjectCount();

    /// <summary>Moves the first object to the second identity, and the object there, if any, to the first.</summary>
    bool SwapIdent(string first, string second);
}

public interface IGameScene : IGameObjectContainer;

/// <summary>A container of the server with a number of slots, such as the bag.</summary>
public interface IGameView : IGameObjectContainer
{
    void SetCapacity(int capacity);
    int GetCapacity();
}

/// <summary>An item in a view.</summary>
public interface IGameViewObject : IGameObject
{
    void SetOwner(int viewId);

    /// <summary>The id of the view to which the item was added, or -1.</summary>
    int GetOwner();
}

/// <summary>An object that stands and moves in the scene.</summary>
public interface IGameSceneObject : IGameObject
{
    float GetPosiX();
    float GetPosiY();
    float GetPosiZ();
    float GetOrient();
    float GetDestX();
    float GetDestY();
    float GetDestZZ();
    float GetDestOrient();
    float GetMoveSpeed();
    float GetRotateSpeed();
    float GetJumpSpeed();
    float GetGravity();
    int GetPosiIndex();
    int GetDestIndex();
    void SetMode(int mode);
    int GetMode();
    bool SetLocation(float x, float y, float z, float orient);
    bool SetLocation(int index, float orient);
    bool SetDestination(float x, float y, float z, float orient, float moveSpeed, float rotateSpeed, float jumpSpeed, float gravity);
    bool SetDestination(int index, float orient, float moveSpeed);

    /// <summary>Links the object to another by its identity. An empty text removes the link.</summary>
    void SetLinkIdent(string ident);

    string GetLinkIdent();
    float GetLinkX();
    float GetLinkY();
    float GetLinkZ();
    float GetLinkOrient();
    bool SetLinkPos(float x, float y, float z, float orient);
}
