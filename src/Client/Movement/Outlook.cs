using System.Numerics;
using Orrin.Client.Scene;
using Orrin.Engine.Picking;

namespace Orrin.Client.Movement;

/// <summary>From where people are shown, so that nothing of the scene stands before them.</summary>
internal static class Outlook
{
    private const int Scenery = GameLayer.Mask_Default | GameLayer.Mask_Ground | GameLayer.Mask_Builder | GameLayer.Mask_Builder_NO_Occlusion | GameLayer.Mask_Plant;

    /// <summary>A view that comes later must show so many more of the points.</summary>
    private const int Habit = 2;

    /// <summary>Above somebody's feet, and to the sides of his middle: a thin post hides some of these points.</summary>
    private static readonly float[] s_heights = [1.6f, 1.3f, 0.9f], s_sides = [0, -0.15f, 0.15f, -0.35f, 0.35f];

    /// <summary>One step before the eye, where a post would fill the picture.</summary>
    private static readonly float[] s_besideEye = [-0.6f, -0.4f, -0.2f, 0.2f, 0.4f, 0.6f];

    /// <summary>The view in which least stands before the people.</summary>
    /// <param name="views">The best first.</param>
    /// <param name="eyeOf">Where a view looks from.</param>
    public static T Choose<T>(IReadOnlyList<T> views, Func<T, Vector3> eyeOf, params ReadOnlySpan<Vector3> people)
    {
        var (best, least) = (views[0], int.MaxValue);
        for (int i = 0; i < views.Count && i * Habit < least; i++)
        {
            int hidden = (i * Habit) + CountHidden(eyeOf(views[i]), people);
            if (hidden < least)
                (best, least) = (views[i], hidden);
        }

        return best;
    }

    private static int CountHidden(Vector3 eye, ReadOnlySpan<Vector3> people)
    {
        int hidden = 0;
        foreach (var person in people)
        {
            var way = (person - eye) with { Y = 0 };
            way = way == Vector3.Zero ? Vector3.UnitZ : Vector3.Normalize(way);
            Vector3 aside = new(way.Z, 0, -way.X);
            foreach (float side in s_sides)
                foreach (float height in s_heights)
                    Look(person + (aside * side) + (Vector3.UnitY * height));
            foreach (float side in s_besideEye)
                Look(eye + way + (aside * side));
        }

        return hidden;

        void Look(Vector3 point) => hidden += World.Current.IsHidden(point, eye, Scenery) ? 1 : 0;
    }
}
