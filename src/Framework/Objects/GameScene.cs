namespace Orrin.Framework.Objects;

/// <summary>The mirror of the server's scene: its objects and its own properties.</summary>
public class GameScene : GameObjectContainer, IGameScene
{
    public GameScene()
    {
        SetDestoryOnRemove(true);
        SetDataListener(gameSceneListener);
    }

    /// <summary>The callbacks for the scene's properties.</summary>
    public GameSceneListener gameSceneListener { get; } = new();
}
