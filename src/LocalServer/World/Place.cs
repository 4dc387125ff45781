namespace Orrin.LocalServer.World;

/// <summary>A point in a scene and the direction in which somebody faces there, in radians; 0 looks along z.</summary>
public readonly record struct Place(float X, float Y, float Z, float Facing)
{
    public float DistanceTo(Place other) => MathF.Sqrt(Square(other.X - X) + Square(other.Z - Z));

    /// <summary>The same point, facing another place.</summary>
    public Place Towards(Place other) => this with { Facing = MathF.Atan2(other.X - X, other.Z - Z) };

    /// <summary>The point that lies this many metres ahead.</summary>
    public Place Ahead(float metres) => this with { X = X + (metres * MathF.Sin(Facing)), Z = Z + (metres * MathF.Cos(Facing)) };

    /// <summary>A point on the line to another place; 0 is here and 1 is there.</summary>
    public Place Between(Place other, float share)
        => new(X + (other.X - X) * share, Y + (other.Y - Y) * share, Z + (other.Z - Z) * share, other.Facing);

    private static float Square(float value) => value * value;
}
