using System.Numerics;
using Orrin.Engine.Drawing;
using Orrin.Engine.Windows.Pointers;

namespace Orrin.Client.Ui;

/// <summary>A picture that the player can scratch off.</summary>
public sealed class UIEraserTexture : PointerTarget
{
    private const int BytesPerPixel = 4;

    private Texture? _mask;
    private int _clearedPixels;
    private Vector2 _lastPosition;

    /// <summary>By default the picture on the same node.</summary>
    public RawImage? image { get; set; }

    /// <summary>
    /// The width of the brush in units. Its inner half clears the picture completely, and the effect fades towards the edge.
    /// </summary>
    public int brushScale { get; set; } = 180;

    /// <summary>Restores the whole picture.</summary>
    public void Init()
    {
        image = image.OrNull() ?? Node.GetComponent<RawImage>();
        if (image == null || image.Node.Area is not { Width: >= 1, Height: >= 1 } area)
            return;
        _clearedPixels = 0;
        _mask = new Texture((int)area.Width, (int)area.Height) { KeepsPixels = true, Repeats = false };
        _lastPosition = new Vector2(_mask.Width, _mask.Height) / 2;
        _mask.EditPixels().Fill(255);
        _mask.MarkChanged(0, 0, _mask.Width, _mask.Height);
        Reset();
    }

    /// <summary>Gives the mask to the material of the picture.</summary>
    public void Reset()
    {
        if (image == null)
            return;
        image.Material = image.Material == null ? new("Window/Shaped") : new(image.Material);
        image.Material.Set("_RendTex", _mask);
    }

    /// <summary>The part that is completely cleared, from 0 to 1.</summary>
    public float GetTransparentPercent() => _mask == null ? 0 : _clearedPixels / (float)(_mask.Width * _mask.Height);

    public override void OnPointerDown(PointerEvent pointer) => Scratch(_lastPosition = ToPixels(pointer));

    public override void OnDrag(PointerEvent pointer) => ScratchTo(ToPixels(pointer));

    /// <summary>Scratches from the last position, or from the middle, by this distance. Stays inside the picture.</summary>
    public void ScratchBy(Vector2 offset)
    {
        if (_mask != null && offset != Vector2.Zero)
            ScratchTo(Vector2.Clamp(_lastPosition + offset, Vector2.Zero, new(_mask.Width, _mask.Height)));
    }

    /// <summary>Fills the gaps between the positions of a fast movement.</summary>
    private void ScratchTo(Vector2 to)
    {
        var from = _lastPosition;
        int steps = (int)MathF.Ceiling(Vector2.Distance(from, to) / (brushScale / 8f));
        for (int i = 1; i <= steps; i++)
            Scratch(Vector2.Lerp(from, to, i / (float)steps));
        _lastPosition = to;
    }

    /// <summary>Converts a position on the screen to pixels of the mask.</summary>
    private Vector2 ToPixels(PointerEvent pointer) =>
        image.OrNull()?.Node.Area is { } area ? area.ToLocal(pointer.Position) - new Vector2(area.Rect.X, area.Rect.Y) : Vector2.Zero;

    private void Scratch(Vector2 centre)
    {
        if (_mask == null)
            return;
        float radius = brushScale / 2f;
        int left = Math.Max(0, (int)(centre.X - radius)), right = Math.Min(_mask.Width, (int)(centre.X + radius) + 1);
        int bottom = Math.Max(0, (int)(centre.Y - radius)), top = Math.Min(_mask.Height, (int)(centre.Y + radius) + 1);
        if (left >= right || bottom >= top)
            return;
        var pixels = _mask.EditPixels();
        for (int y = bottom; y < top; y++)
            for (int x = left; x < right; x++)
                ReduceOpacity(ref pixels[(y * _mask.Width + x) * BytesPerPixel + BytesPerPixel - 1],
                    Vector2.Distance(new(x, y), centre) / radius);
        _mask.MarkChanged(left, bottom, right - left, top - bottom);
    }

    /// <param name="distance">From 0 in the middle of the brush to 1 at its edge.</param>
    private void ReduceOpacity(ref byte opacity, float distance)
    {
        byte newOpacity = (byte)(Math.Clamp(distance * 2 - 1, 0, 1) * 255);
        if (newOpacity >= opacity)
            return;
        opacity = newOpacity;
        if (newOpacity == 0)
            _clearedPixels++;
    }
}
