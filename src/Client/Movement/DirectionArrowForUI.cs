using System.Numerics;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Movement;

/// <summary>
/// Points an arrow in a window towards something in the world. The owner calls <see cref="CaculateDirection"/> for each update.
/// </summary>
/// <param name="arrow">Its picture points to the right.</param>
public sealed class DirectionArrowForUI(Camera? worldCamera, Node? target, Node? player, Node? arrow)
{
    private const float FarDistance = 200;
    private const float MinShownDistance = 5;

    private Node? _target = target;
    private Vector3? _position;
    private Node? _player = player;

    /// <summary>The distance to the target as a share of <see cref="FarDistance"/>, at most 1.</summary>
    public float ptValue { get; private set; }

    public Node? Target
    {
        get => _target;
        set
        {
            if (value == null)
                return;
            (_target, _position) = (value, null);
        }
    }

    public Vector3 TargetPoint
    {
        set => _position = value;
    }

    /// <param name="bDestory">Whether to destroy the arrow. Otherwise it is only hidden.</param>
    public void FinishTrack(bool bDestory)
    {
        (_player, _target, _position) = (null, null, null);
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
        if ((_position ?? _target.OrNull()?.Position) is not { } position)
            return;

        var offset = (position - _player.Position) with { Y = 0 };
        ptValue = Math.Min(offset.Length() / FarDistance, 1);
        arrow.Active = offset.Length() >= MinShownDistance;
        if (!arrow.Active)
            return;
        var viewOffset = Vector3.TransformNormal(offset, worldCamera.View);
        float angle = MathF.Atan2(viewOffset.Y, viewOffset.X) / Angles.DegreesToRadians;
        arrow.LocalEulerAngles = arrow.LocalEulerAngles with { Z = angle };
    }
}
