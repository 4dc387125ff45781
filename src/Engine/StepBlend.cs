using System.Numerics;

namespace Orrin.Engine;

/// <summary>
/// Things that move in fixed steps would jerk when steps and frames don't match. What the last step moved is shown between its pose before
/// and after that step, and gets its true pose back once the picture is drawn.
/// </summary>
internal sealed class StepBlend
{
    /// <summary>A longer way within one step is a jump, not a movement.</summary>
    private const float LongestMove = 2;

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

    /// <summary>Called before the game writes a pose: in a step the old one is kept, at any other time the written one rules.</summary>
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
            if (_showing && !move.Overruled)
                node.ShowPose(move.TruePosition, move.TrueRotation);
            _moves[node.StepMove] = move with { Overruled = true };
        }
    }

    /// <summary>Shows the poses at a fraction of the way through the last step.</summary>
    public void Show(float fraction)
    {
        var lap = FrameCosts.Begin();
        _showing = true;
        for (int i = 0; i < _moves.Count; i++)
        {
            var move = _moves[i];
            var node = move.Node;
            move = move with { TruePosition = node.LocalPosition, TrueRotation = node.LocalRotation };
            // Whoever stands still shows his true pose already, and so does all that hangs on him.
            if (move.Position == move.TruePosition && move.Rotation == move.TrueRotation)
                move = move with { Overruled = true };
            _moves[i] = move;
            if (move.Overruled || node.IsDestroyed || Vector3.DistanceSquared(move.Position, move.TruePosition) > LongestMove * LongestMove)
                continue;
            node.ShowPose(Vector3.Lerp(move.Position, move.TruePosition, fraction),
                Quaternion.Slerp(move.Rotation, move.TrueRotation, fraction));
        }

        lap.End(nameof(StepBlend));
    }

    public void Restore()
    {
        var lap = FrameCosts.Begin();
        _showing = false;
        foreach (var move in _moves)
            if (!move.Overruled && !move.Node.IsDestroyed)
                move.Node.ShowPose(move.TruePosition, move.TrueRotation);
        lap.End(nameof(StepBlend));
    }

    private readonly record struct Move(
        Node Node, Vector3 Position, Quaternion Rotation, Vector3 TruePosition = default,
        Quaternion TrueRotation = default, bool Overruled = false);
}
