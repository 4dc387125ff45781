namespace Orrin.Framework.Objects;

/// <summary>The scene on the server: its objects, and its own properties.</summary>
public class GameScene : GameObjectContainer, IGameScene
{
    public GameScene()
    {
        SetDestoryOnRemove(true);
        SetDataListener(gameSceneListener);
    }

    /// <summary>Tells whoever asked when a property of the scene changes.</summary>
    public GameSceneListener gameSceneListener { get; } = new();
}
