/*
 * Runs twice a frame, through two callbacks registered with the world. The input stage fits the
 * top canvases to the screen; the layout stage fits them again, solves the pending layout, hands
 * each batch to its camera and repaints what changed. Canvases enter and leave the list as they
 * are enabled and disabled, and hit tests walk the same list sorted by order.
 */
using System.Numerics;
using Orrin.Engine.Drawing;
using Orrin.Engine.Windows.Typography;

namespace Orrin.Engine.Windows;

/// <summary>
/// The active canvases of a world, in the order in which they were opened. Solves their layout, and draws those that have changed.
/// </summary>
internal sealed class CanvasList
{
    private const string CameraTag = "UICamera";

    private readonly World _world;
    private readonly WindowPainter _painter = new();
    private readonly List<Canvas> _canvases = [];
    private readonly List<Canvas> _byOrder = [];
    private Camera? _camera;
    private long _searchedInFrame = -1;
    private int _glyphGeneration;

    public CanvasList(World world)
    {
        _world = world;
        world.At(FrameStage.Input, FitScreen);
        world.At(FrameStage.Layout, Paint);
    }

    [LiveResult]
    public Camera? CommonCamera
    {
        get
        {
            // While no camera is found, the tag is searched at most once per frame, however many
            // canvases ask.
            if (_camera == null && _searchedInFrame != _world.Clock.FrameCount)
            {
                _searchedInFrame = _world.Clock.FrameCount;
                _camera = _world.FindByTag(CameraTag)?.GetComponent<Camera>();
            }

            return _camera;
        }
    }

    public void Add(Canvas canvas) => _canvases.Add(canvas);

    public void Remove(Canvas canvas) => _canvases.Remove(canvas);

    /// <summary>See <see cref="Canvas.FindAt"/>. Canvases whose camera draws nothing are left out.</summary>
    public void FindAt(Vector2 screenPoint, List<Widget> found)
    {
        _byOrder.Clear();
        foreach (var canvas in _canvases)
        {
            if (canvas.FindCamera() is { Mask: 0 })
                continue;
            int index = _byOrder.Count;
            // Equal orders keep their opening order, because only greater ones are passed. Opened
            // with orders 0, 5, 0, the canvases are searched second, third, first.
            while (index > 0 && _byOrder[index - 1].Order > canvas.Order)
                index--;
            _byOrder.Insert(index, canvas);
        }

        for (int i = _byOrder.Count - 1; i >= 0; i--)
            _byOrder[i].AddFound(screenPoint, found);
    }

    private void FitScreen()
    {
        foreach (var canvas in _canvases)
            if (canvas.IsTop)
                canvas.FitScreen();
    }

    private void Paint()
    {
        // Sets the sizes of the top canvases, so it must precede solving.
        FitScreen();
        _world.Layout.SolvePending();
        GlyphCache.Shared.BeginFrame();
        bool isOutdated = _glyphGeneration != GlyphCache.Shared.Generation;
        // Stored before painting, so a generation that changes meanwhile repaints everything in
        // the next frame.
        _glyphGeneration = GlyphCache.Shared.Generation;
        foreach (var canvas in _canvases)
        {
            var camera = canvas.FindCamera();
            canvas.ShowBy(camera);
            canvas.Batch.Order = canvas.Order;
            canvas.IsChanged |= isOutdated;

            // While the camera shows nothing, drawing can wait.
            if (canvas.IsTop && canvas.IsChanged && camera.OrNull() is not { Mask: 0 })
                _painter.Paint(canvas);
        }
    }
}
