using Orrin.Framework.Objects;

namespace Orrin.Client.Scene;

/// <summary>Enters and leaves the scenes that the server names.</summary>
public static class GameSceneManager
{
    /// <summary>What the server tells of the scene; null outside one.</summary>
    public static IGameScene? mScene { get; set; }

    /// <summary>The present scene; −1 before the first.</summary>
    public static int sceneID { get; set; } = -1;

    /// <summary>The scene that was left last.</summary>
    public static int lastSceneId { get; set; }
}
