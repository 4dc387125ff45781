using System.Numerics;

namespace Orrin.Client.Movement;

/// <summary>Stands for no position.</summary>
public static class NullVector
{
    public static readonly Vector3 NULL_VECTOR3 = new(-99999, -99999, -99999);
}
