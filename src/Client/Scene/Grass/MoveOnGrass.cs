using System.Numerics;

namespace Orrin.Client.Scene.Grass;

/// <summary>Bends the grass around a body that moves.</summary>
public sealed class MoveOnGrass : Component
{
    private const float LeastMove = 0.1f;

    public float radius = 2;
    public float strength = 35;

    private Vector3 _last;

    protected override void OnFrame()
    {
        if (GameScene.mainScene?.detailRenderer is not { } grass || Vector3.Distance(Node.Position, _last) < LeastMove)
            return;
        _last = Node.Position;
        grass.AddTurbulence(_last, radius, strength);
    }
}
