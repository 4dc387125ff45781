using System.Numerics;

namespace Orrin.Client.Features;

/// <summary>
/// Lets a mark float after its owner. It trails behind a running player and drifts to the right shoulder of a standing one.
/// </summary>
public sealed class MarkFollow : Component
{
    /// <summary>Nearer to its anchor than this, the mark doesn't move.</summary>
    private const float MinDistance = 0.8f;

    // The rest position, relative to the anchor.
    private const float RestHeight = 0.5f;
    private const float RestDistance = 1.7f;

    private const float SmoothingSeconds = 0.2f;

    /// <summary>
    /// The mark aims at where its rest position will be after this time. Otherwise it would lag a whole second behind a moving owner.
    /// </summary>
    private const float PredictionSeconds = 0.86f;

    /// <summary>Beyond this distance the owner was moved elsewhere, and the mark jumps after it.</summary>
    private const float TeleportDistance = 25;

    private const float ShoulderWeight = 0.5f;

    /// <summary>Limits the lag in height: the mark is slower than a jump, and would leave the picture.</summary>
    private const float MaxHeightLag = 0.8f;

    private const float StepSeconds = (float)Clock.StepLength;

    private Node? _anchor;
    private Vector3 _aim;
    private Vector3 _velocity;

    /// <summary>Starts to follow a node from the current position; null stops.</summary>
    public void Reset(Node? target)
    {
        _anchor = target;
        (_aim, _velocity) = (Node.Position, Vector3.Zero);
    }

    protected override void OnFixedStep()
    {
        if (_anchor == null)
            return;
        var offset = Node.Position - _anchor.Position;
        if (offset.Length() > TeleportDistance)
        {
            Node.Position = RestPosition(_anchor, -_anchor.Forward);
            Reset(_anchor);
        }
        else if (offset.Length() > MinDistance)
        {
            MoveTowards(RestPosition(_anchor, offset.Length() > 1 ? DriftDirection(_anchor, offset) : offset));
        }

        Node.LookAt(_anchor.Position);
    }

    /// <summary>Puts a new mark beside its owner and starts to follow.</summary>
    internal void Attach(Node? anchor)
    {
        if (anchor != null)
            Node.Position = RestPosition(anchor, Vector3.Normalize(anchor.Right - anchor.Forward));
        Reset(anchor);
    }

    private static Vector3 RestPosition(Node anchor, Vector3 direction) =>
        anchor.Position + direction * RestDistance + anchor.Up * RestHeight;

    /// <summary>The direction from the anchor to the mark, turned a little towards the right shoulder.</summary>
    private static Vector3 DriftDirection(Node anchor, Vector3 offset)
    {
        var horizontal = offset - anchor.Up * Vector3.Dot(offset, anchor.Up);
        var shoulder = Vector3.Normalize(anchor.Right - (anchor.Forward * 0.3f));
        return horizontal.LengthSquared() < 1e-6f ? shoulder
            : Vector3.Normalize(Vector3.Normalize(horizontal) + (shoulder * ShoulderWeight));
    }

    private void MoveTowards(Vector3 aim)
    {
        var ahead = aim + (aim - _aim) / StepSeconds * PredictionSeconds;
        _aim = aim;
        _velocity = Vector3.Lerp(_velocity, ahead - Node.Position, StepSeconds / SmoothingSeconds);
        var position = Node.Position + _velocity * StepSeconds;
        Node.Position = position with { Y = Math.Clamp(position.Y, aim.Y - MaxHeightLag, aim.Y + MaxHeightLag) };
    }
}
