using System.Numerics;
using Orrin.Client.Scene;
using Orrin.Engine.Drawing;
using Orrin.Engine.Picking;

namespace Orrin.Client.Movement;

/// <summary>From where people are shown, so that nothing of the scene stands before them.</summary>
internal static class Outlook
{
    private const int Scenery = GameLayer.Mask_Default | GameLayer.Mask_Ground | GameLayer.Mask_Builder
        | GameLayer.Mask_Builder_NO_Occlusion | GameLayer.Mask_Plant;

    /// <summary>Around eyes and feet.</summary>
    private const float Room = 2;

    /// <summary>Above somebody's feet, and to the sides of his middle: a thin post hides some of these points.</summary>
    private static readonly float[] s_heights = [1.6f, 1.3f, 0.9f], s_sides = [0, -0.15f, 0.15f, -0.35f, 0.35f];

    /// <summary>So near before the eye a post would fill the picture, which reaches so far to the sides there.</summary>
    private const float NearEye = 2.4f;
    private static readonly float[] s_besideEye = [.. Enumerable.Range(-7, 15).Select(static step => step * 0.2f)];

    /// <summary>What stands there counts for so many points of a body.</summary>
    private const int Large = 3;

    /// <summary>The view in which least stands before the people.</summary>
    /// <param name="views">The best first: each later one must show more.</param>
    /// <param name="eyeOf">Where a view looks from.</param>
    /// <param name="people">Whom it looks at comes first.</param>
    public static T Choose<T>(IReadOnlyList<T> views, Func<T, Vector3> eyeOf, params ReadOnlySpan<Vector3> people)
    {
        Vector3[] eyes = [.. views.Select(eyeOf)];
        Sight sight = new(World.Current, Bounds.Around([.. eyes, .. people]).Grow(Room), Scenery);
        var (best, least) = (0, int.MaxValue);
        for (int i = 0; i < eyes.Length && i < least; i++)
        {
            int hidden = i + CountHidden(sight, eyes[i], people);
            if (hidden < least)
                (best, least) = (i, hidden);
        }

        return views[best];
    }

    private static int CountHidden(Sight sight, Vector3 eye, ReadOnlySpan<Vector3> people)
    {
        int hidden = 0;
        foreach (var person in people)
            foreach (float side in s_sides)
                foreach (float height in s_heights)
                    hidden += Hides(person + (Aside(person) * side) + (Vector3.UnitY * height));
        var aside = Aside(people[0]);
        foreach (float side in s_besideEye)
            hidden += Large * Hides(eye + (NearEye * Vector3.Cross(aside, Vector3.UnitY)) + (aside * side));
        return hidden;

        Vector3 Aside(Vector3 person)
        {
            var aside = Vector3.Cross(Vector3.UnitY, person - eye);
            return aside == Vector3.Zero ? Vector3.UnitX : Vector3.Normalize(aside);
        }

        int Hides(Vector3 point) => sight.IsHidden(point, eye) ? 1 : 0;
    }
}
