using System.Numerics;

namespace Orrin.Engine;

/// <summary>
/// The world is left-handed: x right, y up, z forward. Euler angles are degrees: x is pitch (positive looks down), y is yaw (0 faces +z,
/// 90 faces +x), z is roll; they apply in the order roll, pitch, yaw.
/// </summary>
public static class Angles
{
    public const float DegreesToRadians = MathF.PI / 180;

    public static Quaternion FromEuler(Vector3 degrees) =>
        Quaternion.CreateFromYawPitchRoll(degrees.Y * DegreesToRadians, degrees.X * DegreesToRadians, degrees.Z * DegreesToRadians);

    /// <summary>Each angle from 0 up to 360.</summary>
    public static Vector3 ToEuler(Quaternion rotation)
    {
        var right = Vector3.Transform(Vector3.UnitX, rotation);
        var up = Vector3.Transform(Vector3.UnitY, rotation);
        var forward = Vector3.Transform(Vector3.UnitZ, rotation);
        bool isVertical = MathF.Abs(forward.Y) > 0.99999f;
        float pitch = MathF.Asin(Math.Clamp(-forward.Y, -1, 1));
        float yaw = isVertical ? MathF.Atan2(-right.Z, right.X) : MathF.Atan2(forward.X, forward.Z);
        float roll = isVertical ? 0 : MathF.Atan2(right.Y, up.Y);
        return new Vector3(ToPositiveDegrees(pitch), ToPositiveDegrees(yaw), ToPositiveDegrees(roll));
    }

    /// <summary>The rotation that faces a direction, without roll.</summary>
    public static Quaternion LookAlong(Vector3 direction)
    {
        if (direction.LengthSquared() < 1e-12f)
            return Quaternion.Identity;
        float horizontal = MathF.Sqrt(direction.X * direction.X + direction.Z * direction.Z);
        return Quaternion.CreateFromYawPitchRoll(MathF.Atan2(direction.X, direction.Z), MathF.Atan2(-direction.Y, horizontal), 0);
    }

    private static float ToPositiveDegrees(float radians)
    {
        float degrees = radians / DegreesToRadians;
        if (MathF.Abs(degrees) < 1e-4f)
            return 0;
        return degrees < 0 ? degrees + 360 : degrees;
    }
}
