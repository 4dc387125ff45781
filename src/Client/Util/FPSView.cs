using System.Numerics;

namespace Orrin.Client.Util;

/// <summary>Shows the frame rate in the upper left corner, above all windows.</summary>
public sealed class FPSView : Component
{
    private const int TopOrder = 30000;

    /// <summary>Real seconds between two updates.</summary>
    public float updateInterval = 0.5f;

    private Text _text = null!;
    private double _lastReading;
    private int _frames;

    /// <summary>Frames per second in the last interval.</summary>
    public float fps { get; private set; } = 1;

    /// <summary>Milliseconds per frame in the last interval.</summary>
    public float ms => 1000 / Math.Max(fps, 0.00001f);

    protected override void OnCreated()
    {
        Canvas canvas = new Node("FPSView", Node).AddComponent<Canvas>();
        canvas.Order = TopOrder;

        _text = new Node("Text", canvas.Node).AddComponent<Text>();
        Area area = _text.Node.GetOrAddComponent<Area>();
        area.SetAnchors(Vector2.UnitY, Vector2.UnitY);
        area.Pivot = Vector2.UnitY;
        area.AnchoredPosition = new(10, -10);
        area.Size = new(300, 35);
        _lastReading = World.Clock.RealTime;
    }

    protected override void OnFrame()
    {
        _frames++;
        double elapsed = World.Clock.RealTime - _lastReading;
        if (elapsed < updateInterval)
            return;
        fps = (float)(_frames / elapsed);
        _frames = 0;
        _lastReading = World.Clock.RealTime;
        _text.Content = UtilTools.StringBuilder("fps->", fps);
    }
}
