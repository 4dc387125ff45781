using System.Numerics;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Presentation;

/// <summary>A soft glow that always faces the main camera, and fades when the camera comes close.</summary>
public sealed class TextureHalo : MeshRenderer
{
    private const int RimPoints = 8;

    /// <summary>
    /// The centre is moved towards the camera by this fraction of the size, so that the glow doesn't cut into what it surrounds.
    /// </summary>
    private const float Bulge = 0.333f;

    private readonly Vector3[] _vertices = new Vector3[RimPoints + 1];
    private readonly Color[] _colors = new Color[RimPoints + 1];
    private Camera? _camera;

    public Color color = Color.White;
    public float size = 1;

    protected override void OnCreated()
    {
        base.OnCreated();
        (CastsShadows, ReceivesShadows, Material) = (false, false, new Material("Effect/Particle Add"));
        var uvs = new Vector2[RimPoints + 1];
        var triangles = new int[RimPoints * 3];
        for (int i = 0; i < RimPoints; i++)
        {
            uvs[i] = new Vector2(0.5f) + RimAt(i) / 2;
            ((int[])[i, RimPoints, (i + 1) % RimPoints]).CopyTo(triangles, i * 3);
        }
        uvs[RimPoints] = new(0.5f, 0.5f);
        Mesh = new Mesh("halo") { Positions = _vertices, Colors = _colors, Uv = uvs, Triangles = triangles };
    }

    protected override void OnLateFrame()
    {
        if (_camera == null)
            _camera = World.FindByTag("MainCamera")?.GetComponent<Camera>();
        if (_camera == null || Mesh == null)
            return;
        Matrix4x4.Invert(Node.WorldMatrix, out var toNode);
        var view = _camera.Node;
        for (int i = 0; i < RimPoints; i++)
        {
            var rim = RimAt(i) * size;
            _vertices[i] = Vector3.Transform(Node.Position + view.Right * rim.X + view.Up * rim.Y, toNode);
        }
        _vertices[RimPoints] = Vector3.Transform(Node.Position - view.Forward * (Bulge * size), toNode);

        // The glow fades as the camera comes nearer, from a distance of twice its size to a distance of its size.
        float distance = _camera.WorldToViewport(Node.Position).Z;
        float brightness = Math.Clamp(distance / Math.Max(size, 0.001f) - 1, 0, 1);
        Array.Fill(_colors, Color.Clear, 0, RimPoints);
        _colors[RimPoints] = new(color.R * brightness, color.G * brightness, color.B * brightness, color.A);
        (Mesh.Positions, Mesh.Colors) = (_vertices, _colors);
    }

    /// <summary>The corners of a square and the middles of its sides, around from the left.</summary>
    private static Vector2 RimAt(int corner)
    {
        var (y, x) = MathF.SinCos((corner + 4) * MathF.PI / 4);
        return new(MathF.Round(x), MathF.Round(y));
    }
}
