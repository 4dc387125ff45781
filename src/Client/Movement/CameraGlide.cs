using System.Numerics;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Movement;

/// <summary>
/// Leads the main camera from where it is to where its new owner puts it, around the player's role instead of through it. The owner goes on
/// as if it were there already.
/// </summary>
public sealed class CameraGlide : Component
{
    private const float Seconds = 0.6f;

    /// <summary>Above the role's feet: the camera turns around this point.</summary>
    private static readonly Vector3 s_heart = new(0, 1.1f, 0);

    private View _from;
    private (Vector3 Place, Quaternion Turn) _wanted;
    private (Vector3 Place, Quaternion Turn) _shown;
    private float _time;
    private Camera? _lens;
    private (float From, float To) _field;

    /// <summary>Where the camera is, as seen from the role: how it is turned, and how far away the role is in its own directions.</summary>
    private readonly record struct View(Vector3 Angles, Vector3 Away);

    private static Vector3 Heart => (ObjectManager.mRole?.mDynamicUnit?.position ?? Vector3.Zero) + s_heart;

    /// <summary>Begins where the camera is now; the new owner may move it right after this.</summary>
    /// <param name="field">The vertical angle of view that the new owner wants, in degrees.</param>
    public static void Begin(Node camera, float field)
    {
        // One that is on its way is forgotten, where it has come to.
        camera.GetComponent<CameraGlide>().OrNull()?.Destroy();
        var glide = camera.AddComponent<CameraGlide>();
        glide._from = ViewOf(camera.Position, camera.Rotation);
        glide._wanted = glide._shown = (camera.Position, camera.Rotation);
        glide._lens = camera.GetComponentBelow<Camera>(includeInactive: true);
        glide._field = (glide._lens.OrNull()?.FieldOfView ?? field, field);
    }

    /// <summary>After the owner, who only moves it now and then.</summary>
    protected override void OnLateFrame()
    {
        var now = (Node.Position, Node.Rotation);
        if (now != _shown)
            _wanted = now;
        _time += (float)World.Clock.FrameTime / Seconds;
        if (_time >= 1)
        {
            (Node.Position, Node.Rotation) = _wanted;
            Focus(1);
            Destroy();
            return;
        }

        float share = Smooth(_time);
        var to = ViewOf(_wanted.Place, _wanted.Turn);
        var way = new Vector3(Nearer(to.Angles.X - _from.Angles.X), Nearer(to.Angles.Y - _from.Angles.Y),
            Nearer(to.Angles.Z - _from.Angles.Z));
        Node.Rotation = Angles.FromEuler(_from.Angles + (way * share));
        Node.Position = Heart + Vector3.Transform(Vector3.Lerp(_from.Away, to.Away, share), Node.Rotation);
        _shown = (Node.Position, Node.Rotation);
        Focus(share);
    }

    private void Focus(float share)
    {
        if (_lens != null)
            _lens.FieldOfView = float.Lerp(_field.From, _field.To, share);
    }

    private static View ViewOf(Vector3 place, Quaternion turn) =>
        new(Angles.ToEuler(turn), Vector3.Transform(place - Heart, Quaternion.Inverse(turn)));

    private static float Nearer(float degrees) => MathF.IEEERemainder(degrees, 360);

    private static float Smooth(float time) => time * time * (3 - (2 * time));
}
