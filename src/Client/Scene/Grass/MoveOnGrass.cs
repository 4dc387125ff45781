/*
 * Reports its node's position to the scene's grass after each move of MinMove, so slow steps add
 * up.
 */
using System.Numerics;

namespace Orrin.Client.Scene.Grass;

/// <summary>Bends the grass around its node while that moves.</summary>
public sealed class MoveOnGrass : Component
{
    private const float MinMove = 0.1f;

    public float radius = 2;
    public float strength = 35;

    /// <summary>
    /// Starts at zero, so a node far from there reports at once.
    /// </summary>
    private Vector3 _lastPosition;

    protected override void OnFrame()
    {
        if (GameScene.mainScene?.detailRenderer is not { } grass || Vector3.Distance(Node.Position, _lastPosition) < MinMove)
            return;
        _lastPosition = Node.Position;
        grass.AddTurbulence(_lastPosition, radius, strength);
    }
}
