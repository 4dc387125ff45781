using System.Numerics;
using Orrin.Client.Scene;
using Orrin.Engine.Drawing;
using Orrin.Engine.Picking;

namespace Orrin.Client.Movement;

/// <summary>Chooses a camera position from which the scene hides little of some characters.</summary>
internal static class ClearView
{
    private const int Obstacles = GameLayer.Mask_Default | GameLayer.Mask_Ground | GameLayer.Mask_Builder
        | GameLayer.Mask_Builder_NO_Occlusion | GameLayer.Mask_Plant;

    /// <summary>How far the box that is searched for obstacles reaches beyond cameras and characters.</summary>
    private const float SearchMargin = 2;

    /// <summary>The tested points of a body: heights above the feet, offsets from the middle. A post hides fewer than a wall.</summary>
    private static readonly float[] s_bodyHeights = [1.6f, 1.3f, 0.9f], s_bodyOffsets = [0, -0.15f, 0.15f, -0.35f, 0.35f];

    /// <summary>An obstacle this near to the camera would fill the picture, so a row of points is tested there, too.</summary>
    private const float NearDistance = 2.4f;
    private static readonly float[] s_nearOffsets = [.. Enumerable.Range(-7, 15).Select(static step => step * 0.2f)];

    /// <summary>A hidden point near the camera counts as much as this number of points of a body.</summary>
    private const int NearWeight = 3;

    /// <param name="views">In order of preference: a later one is only taken if it shows more.</param>
    /// <param name="positionOf">The camera's position in a view.</param>
    /// <param name="people">The positions of the characters. The camera looks at the first one.</param>
    public static T Choose<T>(IReadOnlyList<T> views, Func<T, Vector3> positionOf, params ReadOnlySpan<Vector3> people)
    {
        Vector3[] cameras = [.. views.Select(positionOf)];
        LineOfSight sight = new(World.Current, Bounds.Around([.. cameras, .. people]).Grow(SearchMargin), Obstacles);
        var (best, fewestHidden) = (0, int.MaxValue);
        for (int i = 0; i < cameras.Length && i < fewestHidden; i++)
        {
            int hidden = i + CountHidden(sight, cameras[i], people);
            if (hidden < fewestHidden)
                (best, fewestHidden) = (i, hidden);
        }

        return views[best];
    }

    private static int CountHidden(LineOfSight sight, Vector3 camera, ReadOnlySpan<Vector3> people)
    {
        int hidden = 0;
        foreach (var person in people)
            foreach (float offset in s_bodyOffsets)
                foreach (float height in s_bodyHeights)
                    hidden += Hides(person + (SideOf(person) * offset) + (Vector3.UnitY * height));
        var side = SideOf(people[0]);
        foreach (float offset in s_nearOffsets)
            hidden += NearWeight * Hides(camera + (NearDistance * Vector3.Cross(side, Vector3.UnitY)) + (side * offset));
        return hidden;

        Vector3 SideOf(Vector3 person)
        {
            var side = Vector3.Cross(Vector3.UnitY, person - camera);
            return side == Vector3.Zero ? Vector3.UnitX : Vector3.Normalize(side);
        }

        int Hides(Vector3 point) => sight.IsHidden(point, camera) ? 1 : 0;
    }
}
