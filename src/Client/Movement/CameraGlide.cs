using System.Numerics;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Movement;

/// <summary>
/// A smooth transition of the main camera from its current view to that of its new owner. It moves around the player's role instead of
/// through it. The owner moves the camera as usual.
/// </summary>
public sealed class CameraGlide : Component
{
    private const float DurationSeconds = 0.6f;

    /// <summary>From the role's feet to the point around which the camera turns.</summary>
    private static readonly Vector3 s_pivotOffset = new(0, 1.1f, 0);

    private Orbit _start;
    private (Vector3 Position, Quaternion Rotation) _goal;
    private (Vector3 Position, Quaternion Rotation) _shown;
    private float _progress;
    private Camera? _camera;
    private (float From, float To) _fieldOfView;

    /// <summary>A view as angles and an offset from the pivot, in the camera's own axes.</summary>
    private readonly record struct Orbit(Vector3 Angles, Vector3 Offset);

    private static Vector3 Pivot => (ObjectManager.mRole?.mDynamicUnit?.position ?? Vector3.Zero) + s_pivotOffset;

    /// <summary>Starts at the camera's current view. Call it before the new owner moves the camera.</summary>
    /// <param name="field">The new owner's vertical field of view in degrees.</param>
    public static void Begin(Node camera, float field)
    {
        // A transition that is still running ends where it is.
        camera.GetComponent<CameraGlide>().OrNull()?.Destroy();
        var glide = camera.AddComponent<CameraGlide>();
        glide._start = OrbitOf(camera.Position, camera.Rotation);
        glide._goal = glide._shown = (camera.Position, camera.Rotation);
        glide._camera = camera.GetComponentBelow<Camera>(includeInactive: true);
        glide._fieldOfView = (glide._camera.OrNull()?.FieldOfView ?? field, field);
    }

    protected override void OnLateFrame()
    {
        // The owner doesn't move the camera in every frame: without a move, the last goal still holds.
        var current = (Node.Position, Node.Rotation);
        if (current != _shown)
            _goal = current;
        _progress += (float)World.Clock.FrameTime / DurationSeconds;
        if (_progress >= 1)
        {
            (Node.Position, Node.Rotation) = _goal;
            BlendFieldOfView(1);
            Destroy();
            return;
        }

        float blend = SmoothStep(_progress);
        var end = OrbitOf(_goal.Position, _goal.Rotation);
        var turn = new Vector3(ShortestTurn(end.Angles.X - _start.Angles.X), ShortestTurn(end.Angles.Y - _start.Angles.Y),
            ShortestTurn(end.Angles.Z - _start.Angles.Z));
        Node.Rotation = Angles.FromEuler(_start.Angles + (turn * blend));
        Node.Position = Pivot + Vector3.Transform(Vector3.Lerp(_start.Offset, end.Offset, blend), Node.Rotation);
        _shown = (Node.Position, Node.Rotation);
        BlendFieldOfView(blend);
    }

    private void BlendFieldOfView(float blend)
    {
        if (_camera != null)
            _camera.FieldOfView = float.Lerp(_fieldOfView.From, _fieldOfView.To, blend);
    }

    private static Orbit OrbitOf(Vector3 position, Quaternion rotation) =>
        new(Angles.ToEuler(rotation), Vector3.Transform(position - Pivot, Quaternion.Inverse(rotation)));

    private static float ShortestTurn(float degrees) => MathF.IEEERemainder(degrees, 360);

    private static float SmoothStep(float progress) => progress * progress * (3 - (2 * progress));
}
