/*
 * Pairs a collider with where a ray meets it, compared by value.
 */
using System.Numerics;

namespace Orrin.Engine.Picking;

public readonly record struct RayHit(Collider Collider, float Distance, Vector3 Point);
