using System.Numerics;

namespace Orrin.Framework.Tools.Maths;

/// <summary>The value that stands for "no place" where a place is optional.</summary>
public static class NullVector
{
    public static readonly Vector3 NULL_VECTOR3 = new(-99999, -99999, -99999);
}
