/*
 * Places a prop in the scene by scale, turn and position, and converts between its own coordinates
 * and those of the world.
 */
using System.Numerics;
using Orrin.Engine;
using Orrin.Packer.Scenery;

namespace Orrin.Packer.Scenes;

/// <param name="Turn">The heading in degrees.</param>
internal sealed record Thing(string Name, Vector3 Position, float Turn, float Scale)
{
    /// <summary>
    /// Row vectors apply the leftmost matrix first: scaling and turning happen about the prop's
    /// origin, before the move.
    /// </summary>
    private readonly Matrix4x4 _toWorld = Matrix4x4.CreateScale(Scale) * Matrix4x4.CreateFromQuaternion(Angles.FromEuler(new(0, Turn, 0)))
        * Matrix4x4.CreateTranslation(Position);

    public Prop Prop => Props.All[Name];

    public Quaternion Rotation => Angles.FromEuler(new(0, Turn, 0));

    public float Reach => Prop.ClearRadius * Scale;

    public Vector3 ToWorld(Vector3 position) => Vector3.Transform(position, _toWorld);

    /// <summary>Converts a horizontal position into the thing's own coordinates, x and z.</summary>
    public Vector2 ToLocal(Vector2 position)
    {
        Matrix4x4.Invert(_toWorld, out var toLocal);
        // The height plays no part in the result, since the turn is about the vertical axis alone.
        var local = Vector3.Transform(new(position.X, Position.Y, position.Y), toLocal);
        return new(local.X, local.Z);
    }
}
