/*
 * Builds matrices whose perspective form puts z into w, so that dividing by it shrinks distant
 * things, while the orthographic one keeps w at 1.
 */
using System.Numerics;

namespace Orrin.Engine.Drawing;

/// <summary>Projections of a left-handed view (z forward) to depths from −1 to 1, for row vectors.</summary>
internal static class Projections
{
    public static Matrix4x4 Perspective(float verticalDegrees, float aspect, float near, float far)
    {
        // Dividing by 360 halves the angle on its way to radians: 90 degrees give tan 45°, so
        // scale is 1.
        float scale = 1 / MathF.Tan(verticalDegrees * MathF.PI / 360);
        float range = far - near;
        return new(
            scale / aspect, 0, 0, 0,
            0, scale, 0, 0,
            0, 0, (far + near) / range, 1,
            0, 0, -2 * far * near / range, 0);
    }

    public static Matrix4x4 Orthographic(float halfWidth, float halfHeight, float near, float far)
    {
        float range = far - near;
        return new(
            1 / halfWidth, 0, 0, 0,
            0, 1 / halfHeight, 0, 0,
            0, 0, 2 / range, 0,
            0, 0, -(far + near) / range, 1);
    }
}
