namespace Orrin.LocalServer.World;

/// <summary>A point in a scene and the direction to face there, in radians; 0 looks along z.</summary>
public readonly record struct Position(float X, float Y, float Z, float Facing)
{
    public float DistanceTo(Position other) => MathF.Sqrt(Square(other.X - X) + Square(other.Z - Z));

    /// <summary>The same point, facing another position.</summary>
    public Position Towards(Position other) => this with { Facing = MathF.Atan2(other.X - X, other.Z - Z) };

    /// <summary>The point that lies this many metres ahead.</summary>
    public Position Ahead(float metres) => this with { X = X + (metres * MathF.Sin(Facing)), Z = Z + (metres * MathF.Cos(Facing)) };

    /// <summary>
    /// Interpolates between this position and another one; 0 is here and 1 is there. The result faces like the other one.
    /// </summary>
    public Position Lerp(Position other, float fraction)
        => new(X + (other.X - X) * fraction, Y + (other.Y - Y) * fraction, Z + (other.Z - Z) * fraction, other.Facing);

    private static float Square(float value) => value * value;
}
