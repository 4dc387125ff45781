using System.Numerics;

namespace Orrin.Client.Features;

/// <summary>
/// Lets a mark float after its bearer. It trails behind whoever runs, and drifts to the right shoulder of whoever stands.
/// </summary>
public sealed class MarkFollow : Component
{
    /// <summary>So near to its anchor it isn't moved.</summary>
    private const float Nearest = 0.8f;

    // Where it comes to rest.
    private const float Above = 0.5f;
    private const float Away = 1.7f;

    private const float SmoothingSeconds = 0.2f;

    /// <summary>
    /// It aims at where its place will be in so many seconds. Whatever lacks to one is how far it falls behind, in
    /// seconds of its bearer's way.
    /// </summary>
    private const float Prediction = 0.86f;

    /// <summary>Its bearer was set down elsewhere: it doesn't fly across the land after him.</summary>
    private const float LeftBehind = 25;

    private const float Drift = 0.5f;

    /// <summary>So far at most it lags in height: a leap is faster than it glides, and it would drop out of the picture.</summary>
    private const float HeightLag = 0.8f;

    private const float Step = (float)Clock.StepLength;

    private Node? _anchor;
    private Vector3 _aim;
    private Vector3 _velocity;

    /// <summary>Follows a node from now on, from where it is; null stays where it is.</summary>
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
        if (offset.Length() > LeftBehind)
        {
            Node.Position = RestAt(_anchor, -_anchor.Forward);
            Reset(_anchor);
        }
        else if (offset.Length() > Nearest)
        {
            GlideTo(RestAt(_anchor, offset.Length() > 1 ? SideOf(_anchor, offset) : offset));
        }

        Node.LookAt(_anchor.Position);
    }

    /// <summary>Sets a mark that has just come beside its bearer, and lets it follow him.</summary>
    internal void Join(Node? anchor)
    {
        if (anchor != null)
            Node.Position = RestAt(anchor, Vector3.Normalize(anchor.Right - anchor.Forward));
        Reset(anchor);
    }

    private static Vector3 RestAt(Node anchor, Vector3 side) => anchor.Position + side * Away + anchor.Up * Above;

    /// <summary>Where it is, and a little towards the shoulder.</summary>
    private static Vector3 SideOf(Node anchor, Vector3 offset)
    {
        var flat = offset - anchor.Up * Vector3.Dot(offset, anchor.Up);
        var shoulder = Vector3.Normalize(anchor.Right - (anchor.Forward * 0.3f));
        return flat.LengthSquared() < 1e-6f ? shoulder : Vector3.Normalize(Vector3.Normalize(flat) + (shoulder * Drift));
    }

    private void GlideTo(Vector3 aim)
    {
        var ahead = aim + (aim - _aim) / Step * Prediction;
        _aim = aim;
        _velocity = Vector3.Lerp(_velocity, ahead - Node.Position, Step / SmoothingSeconds);
        var place = Node.Position + _velocity * Step;
        Node.Position = place with { Y = Math.Clamp(place.Y, aim.Y - HeightLag, aim.Y + HeightLag) };
    }
}
