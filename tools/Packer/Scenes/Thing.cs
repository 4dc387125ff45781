using System.Numerics;
using Orrin.Engine;
using Orrin.Packer.Scenery;

namespace Orrin.Packer.Scenes;

/// <summary>A thing at its place in a scene.</summary>
/// <param name="Turn">In degrees.</param>
internal sealed record Thing(string Name, Vector3 Place, float Turn, float Scale)
{
    private readonly Matrix4x4 _toWorld = Matrix4x4.CreateScale(Scale) * Matrix4x4.CreateFromQuaternion(Angles.FromEuler(new(0, Turn, 0)))
        * Matrix4x4.CreateTranslation(Place);

    public Prop Prop => Props.All[Name];

    public Quaternion Rotation => Angles.FromEuler(new(0, Turn, 0));

    public float Reach => Prop.Reach * Scale;

    public Vector3 ToWorld(Vector3 place) => Vector3.Transform(place, _toWorld);

    /// <summary>A place on the map as the thing sees it, x and z.</summary>
    public Vector2 ToLocal(Vector2 place)
    {
        Matrix4x4.Invert(_toWorld, out var toLocal);
        var local = Vector3.Transform(new(place.X, Place.Y, place.Y), toLocal);
        return new(local.X, local.Z);
    }
}
