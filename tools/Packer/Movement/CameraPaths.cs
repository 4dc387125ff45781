using System.Linq;
using System.Numerics;
using Orrin.Engine;
using Orrin.Engine.Animation;

namespace Orrin.Packer.Movement;

/// <summary>Where a camera is and where it looks.</summary>
public readonly record struct View(Vector3 Position, Quaternion Rotation)
{
    public static View Towards(Vector3 from, Vector3 to) => new(from, Angles.LookAlong(to - from));
}

/// <summary>How a camera looks at somebody: its distance and height, and the height of what it has in the middle.</summary>
public readonly record struct Framing(float Distance, float Height, float Look);

/// <summary>A place for somebody who faces the camera.</summary>
/// <param name="From">The direction in which he looks, in degrees from north.</param>
public readonly record struct StagePlace(Vector3 At, float From)
{
    public View ViewOf(Framing framing)
    {
        var towards = Vector3.Transform(Vector3.UnitZ, Angles.FromEuler(new(0, From, 0)));
        return View.Towards(At + towards * framing.Distance + Vector3.UnitY * framing.Height, At + Vector3.UnitY * framing.Look);
    }
}

/// <summary>Movements of the node that carries a camera.</summary>
public static class CameraPaths
{
    private const int PosesPerSecond = 30;

    /// <summary>How far a resting camera sways, in metres. A picture that stands quite still looks dead.</summary>
    private const float Sway = 0.025f;
    private const float SwaySeconds = 9;

    /// <summary>Passes all views in even time and comes back to the first.</summary>
    public static AnimationClip Drift(string name, (Vector3 From, Vector3 To)[] views, float seconds) =>
        Bake(name, seconds, isLoop: true, part =>
        {
            float place = part * views.Length;
            (int first, float on) = ((int)place, place - MathF.Floor(place));
            (Vector3 From, Vector3 To) At(int step) => views[(first + step + views.Length) % views.Length];
            return View.Towards(
                Curve(At(-1).From, At(0).From, At(1).From, At(2).From, on), Curve(At(-1).To, At(0).To, At(1).To, At(2).To, on));
        });

    /// <summary>The view after a part of the way along all of them. Each takes the same time.</summary>
    public static View Along((Vector3 From, Vector3 To)[] views, float part)
    {
        float place = part * (views.Length - 1);
        int first = Math.Min((int)place, Math.Max(0, views.Length - 2));
        (Vector3 From, Vector3 To) At(int step) => views[Math.Clamp(first + step, 0, views.Length - 1)];
        return View.Towards(
            Curve(At(-1).From, At(0).From, At(1).From, At(2).From, place - first),
            Curve(At(-1).To, At(0).To, At(1).To, At(2).To, place - first));
    }

    /// <summary>Goes from one view to another, gently, and on an arc that many metres deep.</summary>
    public static AnimationClip Go(string name, View from, View to, float seconds, float arc = 0) =>
        Bake(name, seconds, isLoop: false, part =>
        {
            float way = part * part * (3 - 2 * part);
            var back = Vector3.Transform(-Vector3.UnitZ, Quaternion.Slerp(from.Rotation, to.Rotation, 0.5f));
            return new(Vector3.Lerp(from.Position, to.Position, way) + back * (arc * MathF.Sin(way * MathF.PI)),
                Quaternion.Slerp(from.Rotation, to.Rotation, way));
        });

    /// <summary>Rests at a view.</summary>
    public static AnimationClip Rest(string name, View view) => Bake(name, SwaySeconds, isLoop: true, part =>
    {
        var (sin, cos) = MathF.SinCos(part * MathF.Tau);
        return view with { Position = view.Position + Vector3.Transform(new Vector3(sin, (1 - cos) * 0.4f, 0) * Sway, view.Rotation) };
    });

    private static AnimationClip Bake(string name, float seconds, bool isLoop, Func<float, View> at)
    {
        int count = (int)(seconds * PosesPerSecond) + 1;
        var views = Enumerable.Range(0, count).Select(pose => at(isLoop && pose == count - 1 ? 0 : pose / (count - 1f))).ToArray();
        return new()
        {
            Name = name,
            Length = seconds,
            Loop = isLoop,
            PosesPerSecond = PosesPerSecond,
            Tracks = [new() { Positions = [.. views.Select(view => view.Position)], Rotations = [.. views.Select(view => view.Rotation)] }],
        };
    }

    /// <summary>A smooth way through four points, between the middle two.</summary>
    private static Vector3 Curve(Vector3 before, Vector3 from, Vector3 to, Vector3 after, float part) =>
        0.5f * (2 * from + (to - before) * part + (2 * before - 5 * from + 4 * to - after) * part * part
            + (3 * from - before - 3 * to + after) * part * part * part);
}
