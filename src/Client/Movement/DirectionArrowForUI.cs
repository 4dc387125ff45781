using System.Numerics;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Movement;

/// <summary>
/// Turns an arrow of a window towards something in the world. Its owner calls <see cref="CaculateDirection"/> as often as it shall follow.
/// </summary>
/// <param name="arrow">Drawn as pointing to the right.</param>
public sealed class DirectionArrowForUI(Camera? worldCamera, Node? target, Node? player, Node? arrow)
{
    private const float MaxArrowFarDistance = 200;
    private const float MinArrowNearDistance = 5;

    private Node? _target = target;
    private Vector3? _place;
    private Node? _player = player;

    /// <summary>How far the target is, as a share of the furthest distance.</summary>
    public float ptValue { get; private set; }

    public Node? Target
    {
        get => _target;
        set
        {
            if (value == null)
                return;
            (_target, _place) = (value, null);
        }
    }

    public Vector3 TargetPoint
    {
        set => _place = value;
    }

    /// <param name="bDestory">Destroys the arrow too; otherwise it is only hidden.</param>
    public void FinishTrack(bool bDestory)
    {
        (_player, _target, _place) = (null, null, null);
        if (arrow == null)
            return;
        if (bDestory)
            arrow.Destroy();
        else
            arrow.Active = false;
    }

    public void CaculateDirection()
    {
        if (_player == null || worldCamera == null || arrow == null)
        {
            FinishTrack(false);
            return;
        }
        if ((_place ?? _target.OrNull()?.Position) is not { } place)
            return;

        var way = (place - _player.Position) with { Y = 0 };
        ptValue = Math.Min(way.Length() / MaxArrowFarDistance, 1);
        arrow.Active = way.Length() >= MinArrowNearDistance;
        if (!arrow.Active)
            return;
        var seen = Vector3.TransformNormal(way, worldCamera.View);
        float angle = MathF.Atan2(seen.Y, seen.X) / Angles.DegreesToRadians;
        arrow.LocalEulerAngles = arrow.LocalEulerAngles with { Z = angle };
    }
}
