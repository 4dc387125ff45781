using System.Numerics;

namespace Orrin.Engine;

/// <summary>
/// Makes movement in fixed steps smooth: nodes can be drawn between their poses before and after the last step. They get their actual pose
/// back after drawing.
/// </summary>
internal sealed class StepBlend
{
    /// <summary>A node that moves further in one step has jumped, and isn't blended.</summary>
    private const float MaxMoveDistance = 2;

    private readonly List<Move> _moves = [];
    private bool _inStep;
    private bool _showing;

    public void BeginStep()
    {
        foreach (var move in _moves)
            move.Node.StepMove = -1;
        _moves.Clear();
        _inStep = true;
    }

    public void EndStep() => _inStep = false;

    /// <summary>In a step, stores the pose that the node had before the step. At any other time, ends the blending of this node.</summary>
    public void BeforeWrite(Node node)
    {
        if (_inStep)
        {
            if (node.StepMove >= 0)
                return;
            node.StepMove = _moves.Count;
            _moves.Add(new Move(node, node.LocalPosition, node.LocalRotation));
        }
        else if (node.StepMove >= 0)
        {
            var move = _moves[node.StepMove];
            if (_showing && !move.IsExcluded)
                node.ShowPose(move.ActualPosition, move.ActualRotation);
            _moves[node.StepMove] = move with { IsExcluded = true };
        }
    }

    /// <summary>Shows the poses at a fraction of the last step.</summary>
    public void Show(float fraction)
    {
        var lap = FrameCosts.Begin();
        _showing = true;
        for (int i = 0; i < _moves.Count; i++)
        {
            var move = _moves[i];
            var node = move.Node;
            move = move with { ActualPosition = node.LocalPosition, ActualRotation = node.LocalRotation };
            // If the step has left a node in place, the node is already shown in its actual pose.
            if (move.Position == move.ActualPosition && move.Rotation == move.ActualRotation)
                move = move with { IsExcluded = true };
            _moves[i] = move;
            if (move.IsExcluded || node.IsDestroyed
                || Vector3.DistanceSquared(move.Position, move.ActualPosition) > MaxMoveDistance * MaxMoveDistance)
                continue;
            node.ShowPose(Vector3.Lerp(move.Position, move.ActualPosition, fraction),
                Quaternion.Slerp(move.Rotation, move.ActualRotation, fraction));
        }

        lap.End(nameof(StepBlend));
    }

    public void Restore()
    {
        var lap = FrameCosts.Begin();
        _showing = false;
        foreach (var move in _moves)
            if (!move.IsExcluded && !move.Node.IsDestroyed)
                move.Node.ShowPose(move.ActualPosition, move.ActualRotation);
        lap.End(nameof(StepBlend));
    }

    private readonly record struct Move(
        Node Node, Vector3 Position, Quaternion Rotation, Vector3 ActualPosition = default,
        Quaternion ActualRotation = default, bool IsExcluded = false);
}
