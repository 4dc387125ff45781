using System.Numerics;

namespace Orrin.Client.Scene;

/// <summary>Moves its node along the ground in a straight line, and removes itself on arrival.</summary>
public sealed class TweenObject : Component
{
    public Vector3 mvTarget;

    /// <summary>Units per second.</summary>
    public float mfSpeed = 10;

    /// <summary>The node has arrived when it is within this distance plus half a unit.</summary>
    public float mfStep;

    protected override void OnFrame()
    {
        float step = mfSpeed * (float)World.Clock.FrameTime, distance = GameScene.FlatDistance(Node.Position, mvTarget);
        if (distance - step <= mfStep + 0.5f)
        {
            Node.Position = mvTarget;
            Destroy();
            return;
        }
        var next = Vector3.Lerp(Node.Position, mvTarget, step / distance);
        Node.Position = next with { Y = GameScene.mainScene?.SampleHeight(next, interpolation: true) ?? next.Y };
    }
}
