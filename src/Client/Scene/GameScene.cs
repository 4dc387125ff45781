using System.Numerics;

namespace Orrin.Client.Scene;

/// <summary>The scene around the player.</summary>
public partial class GameScene
{
    public static GameScene? mainScene { get; set; }

    /// <summary>Whether somebody of that size can stand there.</summary>
    public bool IsValidForWalk(Vector3 position, int collisionSize, int canMoveHeight, float modelHeight) => Unbuilt.Here(true);
}
