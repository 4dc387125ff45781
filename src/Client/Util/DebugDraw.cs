using System.Numerics;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Util;

/// <summary>Draws rectangles in front of everything else that the camera on its node draws.</summary>
public sealed class DebugDraw : Component
{
    private const int TopOrder = 30000;

    private readonly WidgetBatch _batch = new() { Order = TopOrder };
    private Camera? _camera;
    private Color _color;

    /// <summary>The material of the rectangles; null for a plain colour.</summary>
    public Material? mat;

    /// <summary>Removes the old rectangles and sets the colour of the next ones.</summary>
    public void BeginDraw(Color col)
    {
        _batch.Clear();
        _color = col;
    }

    /// <summary>Adds a rectangle, in pixels from the lower left.</summary>
    public void DrawRect(Rect rect)
    {
        _batch.Material = mat;
        _batch.Quad(null, rect, Rect.Unit, _color);
    }

    protected override void OnEnabled()
    {
        _camera = Node.GetComponent<Camera>();
        _camera.OrNull()?.Widgets.Add(_batch);
    }

    protected override void OnDisabled() => _camera.OrNull()?.Widgets.Remove(_batch);

    /// <summary>Maps pixels of the screen to a plane just behind the camera's near plane.</summary>
    protected override void OnLateFrame()
    {
        if (_camera == null)
            return;
        float depth = _camera.Near * 1.01f;
        Vector3 corner = _camera.ScreenToWorld(new(0, 0, depth));
        Vector3 right = _camera.ScreenToWorld(new(1, 0, depth)) - corner;
        Vector3 up = _camera.ScreenToWorld(new(0, 1, depth)) - corner;
        _batch.World = new Matrix4x4(
            right.X, right.Y, right.Z, 0,
            up.X, up.Y, up.Z, 0,
            0, 0, 1, 0,
            corner.X, corner.Y, corner.Z, 1);
    }
}
