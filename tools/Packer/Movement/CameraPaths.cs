using System.Linq;
using System.Numerics;
using Orrin.Engine;
using Orrin.Engine.Animation;

namespace Orrin.Packer.Movement;

public readonly record struct View(Vector3 Position, Quaternion Rotation)
{
    public static View Towards(Vector3 from, Vector3 to) => new(from, Angles.LookAlong(to - from));
}

/// <summary>A camera's distance from a person, its height, and the height of the point at which it looks.</summary>
public readonly record struct Framing(float Distance, float Height, float LookHeight);

/// <summary>A position for a character who faces the camera.</summary>
/// <param name="Heading">The direction that the character faces, in degrees from north.</param>
public readonly record struct StagePosition(Vector3 Position, float Heading)
{
    public View ViewOf(Framing framing)
    {
        var towards = Vector3.Transform(Vector3.UnitZ, Angles.FromEuler(new(0, Heading, 0)));
        return View.Towards(Position + towards * framing.Distance + Vector3.UnitY * framing.Height,
            Position + Vector3.UnitY * framing.LookHeight);
    }
}

/// <summary>Animation clips for the node that carries a camera.</summary>
public static class CameraPaths
{
    private const int PosesPerSecond = 30;

    /// <summary>How far a resting camera sways, in metres, since a still picture looks dead.</summary>
    private const float SwayDistance = 0.025f;
    private const float SwaySeconds = 9;

    /// <summary>A loop through all views, with equal time between them.</summary>
    public static AnimationClip Drift(string name, (Vector3 From, Vector3 To)[] views, float seconds) =>
        Bake(name, seconds, isLoop: true, progress =>
        {
            float viewIndex = progress * views.Length;
            (int first, float t) = ((int)viewIndex, viewIndex - MathF.Floor(viewIndex));
            (Vector3 From, Vector3 To) At(int step) => views[(first + step + views.Length) % views.Length];
            return View.Towards(
                Curve(At(-1).From, At(0).From, At(1).From, At(2).From, t), Curve(At(-1).To, At(0).To, At(1).To, At(2).To, t));
        });

    /// <summary>The view at a progress from 0 to 1 through all views, with equal time between them.</summary>
    public static View Along((Vector3 From, Vector3 To)[] views, float progress)
    {
        float viewIndex = progress * (views.Length - 1);
        int first = Math.Min((int)viewIndex, Math.Max(0, views.Length - 2));
        (Vector3 From, Vector3 To) At(int step) => views[Math.Clamp(first + step, 0, views.Length - 1)];
        return View.Towards(
            Curve(At(-1).From, At(0).From, At(1).From, At(2).From, viewIndex - first),
            Curve(At(-1).To, At(0).To, At(1).To, At(2).To, viewIndex - first));
    }

    /// <summary>An eased transition between two views. It moves back by the depth of the arc, in metres, and forwards again.</summary>
    public static AnimationClip Transition(string name, View from, View to, float seconds, float arc = 0) =>
        Bake(name, seconds, isLoop: false, progress =>
        {
            float t = progress * progress * (3 - 2 * progress);
            var back = Vector3.Transform(-Vector3.UnitZ, Quaternion.Slerp(from.Rotation, to.Rotation, 0.5f));
            return new(Vector3.Lerp(from.Position, to.Position, t) + back * (arc * MathF.Sin(t * MathF.PI)),
                Quaternion.Slerp(from.Rotation, to.Rotation, t));
        });

    /// <summary>A loop that sways gently at a view.</summary>
    public static AnimationClip Rest(string name, View view) => Bake(name, SwaySeconds, isLoop: true, progress =>
    {
        var (sin, cos) = MathF.SinCos(progress * MathF.Tau);
        return view with { Position = view.Position
            + Vector3.Transform(new Vector3(sin, (1 - cos) * 0.4f, 0) * SwayDistance, view.Rotation) };
    });

    private static AnimationClip Bake(string name, float seconds, bool isLoop, Func<float, View> viewAt)
    {
        int count = (int)(seconds * PosesPerSecond) + 1;
        var views = Enumerable.Range(0, count).Select(pose => viewAt(isLoop && pose == count - 1 ? 0 : pose / (count - 1f))).ToArray();
        return new()
        {
            Name = name,
            Length = seconds,
            Loop = isLoop,
            PosesPerSecond = PosesPerSecond,
            Tracks = [new() { Positions = [.. views.Select(view => view.Position)], Rotations = [.. views.Select(view => view.Rotation)] }],
        };
    }

    /// <summary>A Catmull-Rom spline between the middle two of four points.</summary>
    private static Vector3 Curve(Vector3 before, Vector3 from, Vector3 to, Vector3 after, float t) =>
        0.5f * (2 * from + (to - before) * t + (2 * before - 5 * from + 4 * to - after) * t * t
            + (3 * from - before - 3 * to + after) * t * t * t);
}
