using System.Numerics;
using Orrin.Engine.Platform;
using Orrin.Framework;

namespace Orrin.Engine.Drawing;

/// <summary>What a camera does to its part of the picture before it draws.</summary>
public enum CameraClear
{
    Sky,
    Color,

    /// <summary>Keeps the picture and draws in front of everything that is there.</summary>
    Depth,
    Nothing,
}

/// <summary>
/// Draws what its node sees along +z. Screen points are pixels from the lower left, with the distance along the view as z:
/// negative is behind the camera.
/// </summary>
public sealed partial class Camera : Component
{
    private Matrix4x4 _view;
    private Placement _viewPlacement;

    /// <summary>The camera that is drawing right now, else null.</summary>
    public static Camera? Drawing { get; internal set; }

    /// <summary>Cameras with the same target draw in rising order.</summary>
    public float Depth { get; set; }

    /// <summary>The part of the target that the camera fills, 0 to 1.</summary>
    public Rect Viewport { get; set; } = Rect.Unit;

    /// <summary>Vertical angle in degrees.</summary>
    public float FieldOfView { get; set; } = 60;

    public float Near { get; set; } = 0.3f;

    public float Far { get; set; } = 1000;

    public bool IsOrthographic { get; set; }

    /// <summary>Half the height that an orthographic camera sees.</summary>
    public float OrthographicSize { get; set; } = 5;

    /// <summary>Width of the view divided by its height; 0 follows the viewport.</summary>
    public float FixedAspect { get; set; }

    public CameraClear Clear { get; set; } = CameraClear.Sky;

    public Color Background { get; set; } = Color.Black;

    /// <summary>Null is the screen.</summary>
    public RenderTexture? Target { get; set; }

    /// <summary>Whether effects can read the depth of the picture.</summary>
    public bool HasDepthTexture { get; set; }

    /// <summary>Draws in high dynamic range, for effects that need it.</summary>
    public bool HasHighRange { get; set; }

    /// <summary>The batches that this camera draws, such as those of canvases. Their owners add and remove them.</summary>
    [NotStored]
    public List<WidgetBatch> Widgets { get; } = [];

    public float Aspect
    {
        get
        {
            if (FixedAspect > 0)
                return FixedAspect;
            var area = PixelRect;
            return area.Height > 0 ? area.Width / area.Height : 1;
        }
    }

    /// <summary>
    /// The position of a character that walls, roofs and leaves shouldn't hide: those between it and the camera get an opening.
    /// </summary>
    [NotStored]
    public Vector3? Subject { get; set; }

    /// <summary>The viewport in pixels of the target.</summary>
    public Rect PixelRect
    {
        get
        {
            var (width, height) = Target != null ? (Target.Width, Target.Height) : (Screen.Width, Screen.Height);
            return new(Viewport.X * width, Viewport.Y * height, Viewport.Width * width, Viewport.Height * height);
        }
    }

    /// <summary>From the world to the camera: x right, y up, z forward.</summary>
    public Matrix4x4 View
    {
        get
        {
            var placement = new Placement(Node.Position, Node.Rotation, Vector3.One);
            if (placement == _viewPlacement)
                return _view;
            _viewPlacement = placement;
            var rotation = Matrix4x4.CreateFromQuaternion(Quaternion.Conjugate(placement.Rotation));
            return _view = Matrix4x4.CreateTranslation(-placement.Position) * rotation;
        }
    }

    /// <summary>From the camera to clip space, from −1 to 1.</summary>
    public Matrix4x4 Projection => IsOrthographic
        ? Projections.Orthographic(OrthographicSize * Aspect, OrthographicSize, Near, Far)
        : Projections.Perspective(FieldOfView, Aspect, Near, Far);

    public Vector3 WorldToViewport(Vector3 point)
    {
        var seen = Vector3.Transform(point, View);
        var halfSize = HalfSizeAt(seen.Z);
        return new(Ratio(seen.X, halfSize.X) / 2 + 0.5f, Ratio(seen.Y, halfSize.Y) / 2 + 0.5f, seen.Z);
    }

    public Vector3 ViewportToWorld(Vector3 point)
    {
        var halfSize = HalfSizeAt(point.Z);
        var seen = new Vector3((point.X * 2 - 1) * halfSize.X, (point.Y * 2 - 1) * halfSize.Y, point.Z);
        return Node.Position + Vector3.Transform(seen, Node.Rotation);
    }

    public Vector3 WorldToScreen(Vector3 point)
    {
        var viewport = WorldToViewport(point);
        var area = PixelRect;
        return new(area.X + viewport.X * area.Width, area.Y + viewport.Y * area.Height, viewport.Z);
    }

    public Vector3 ScreenToWorld(Vector3 point) => ViewportToWorld(new(ToViewport(new(point.X, point.Y)), point.Z));

    public Ray ScreenToRay(Vector2 point)
    {
        var viewport = ToViewport(point);
        var near = ViewportToWorld(new(viewport, Near));
        var far = ViewportToWorld(new(viewport, Far));
        return new(near, Vector3.Normalize(far - near));
    }

    /// <summary>Draws the camera now, outside the order of the frame. Does nothing without a window.</summary>
    public void Render() => World.Drawn.RenderNow?.Invoke(this);

    protected internal override void OnEnabled() => World.Drawn.Cameras.Add(this);

    protected internal override void OnDisabled() => World.Drawn.Cameras.Remove(this);

    private static float Ratio(float value, float halfSize) => halfSize == 0 ? 0 : value / halfSize;

    private Vector2 ToViewport(Vector2 screen)
    {
        var area = PixelRect;
        return new(Ratio(screen.X - area.X, area.Width), Ratio(screen.Y - area.Y, area.Height));
    }

    /// <summary>Half the width and height that the camera sees at a distance.</summary>
    private Vector2 HalfSizeAt(float distance)
    {
        float height = IsOrthographic ? OrthographicSize : MathF.Tan(FieldOfView * MathF.PI / 360) * distance;
        return new(height * Aspect, height);
    }
}
