using System.Runtime.CompilerServices;

namespace Orrin.Framework.Tools.Maths;

/// <summary>A pair of integers. The operators compare the values, <see cref="Equals"/> and the hash code the instance.</summary>
public sealed class IntVector2(int x, int y)
{
    public int x = x;
    public int y = y;

    public static bool operator ==(IntVector2? p1, IntVector2? p2) =>
        ReferenceEquals(p1, p2) || (p1 is not null && p2 is not null && p1.x == p2.x && p1.y == p2.y);

    public static bool operator !=(IntVector2? p1, IntVector2? p2) => !(p1 == p2);

    public override bool Equals(object? obj) => ReferenceEquals(this, obj);

    public override int GetHashCode() => RuntimeHelpers.GetHashCode(this);
}
