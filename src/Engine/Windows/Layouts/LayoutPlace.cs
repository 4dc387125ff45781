/*
 * Collects the position and size of one element and converts them to the anchors, pivot, size and
 * position of an area. LayoutElement fills the properties in any order and calls Apply last. Null
 * stands for a size that wasn't written, which differs from a size of zero.
 */
using System.Numerics;
using Orrin.Engine.Storage;

namespace Orrin.Engine.Windows.Layouts;

/// <summary>The position and size of an element as its attributes describe them. They are converted to anchors at the end.</summary>
internal sealed class LayoutPlace
{
    /// <summary>
    /// Fractions of the parent, with y pointing up. An axis with equal Min and Max is tied to a
    /// point; otherwise it stretches.
    /// </summary>
    private static readonly Dictionary<string, (Vector2 Min, Vector2 Max)> s_anchors = new()
    {
        ["top-left"] = (new(0, 1), new(0, 1)),
        ["top"] = (new(0.5f, 1), new(0.5f, 1)),
        ["top-right"] = (new(1, 1), new(1, 1)),
        ["left"] = (new(0, 0.5f), new(0, 0.5f)),
        ["centre"] = (new(0.5f), new(0.5f)),
        ["right"] = (new(1, 0.5f), new(1, 0.5f)),
        ["bottom-left"] = (new(0, 0), new(0, 0)),
        ["bottom"] = (new(0.5f, 0), new(0.5f, 0)),
        ["bottom-right"] = (new(1, 0), new(1, 0)),
        ["fill"] = (new(0, 0), new(1, 1)),
        ["fill-top"] = (new(0, 1), new(1, 1)),
        ["fill-bottom"] = (new(0, 0), new(1, 0)),
        ["fill-left"] = (new(0, 0), new(0, 1)),
        ["fill-right"] = (new(1, 0), new(1, 1)),
        ["fill-across"] = (new(0, 0.5f), new(1, 0.5f)),
        ["fill-upright"] = (new(0.5f, 0), new(0.5f, 1)),
    };

    private (Vector2 Min, Vector2 Max)? _anchors;

    public static IEnumerable<string> Names => s_anchors.Keys;

    public float? Width { get; set; }

    public float? Height { get; set; }

    public Vector2 Offset { get; set; }

    public Vector2? Pivot { get; set; }

    public Margins Margins { get; set; }

    public bool TryAnchor(string name)
    {
        bool isKnown = s_anchors.TryGetValue(name, out var anchors);
        if (isKnown)
            _anchors = anchors;
        return isKnown;
    }

    public void FillByDefault()
    {
        if (_anchors == null && Width == null && Height == null)
            TryAnchor("fill");
    }

    /// <summary>Writes the position into the area. Returns which sizes are still unknown.</summary>
    public (bool Width, bool Height) Apply(ComponentDraft area)
    {
        var (min, max) = _anchors ?? (new(0.5f), new(0.5f));
        // For a point, the middle is the anchor itself, so a "top-left" element stands with its
        // own upper left corner in that of the parent.
        var pivot = Pivot ?? (min + max) / 2;
        bool isWide = min.X != max.X, isHigh = min.Y != max.Y;
        area[nameof(Area.AnchorMin)] = min;
        area[nameof(Area.AnchorMax)] = max;
        area[nameof(Area.Pivot)] = pivot;
        // A stretched axis is sized relative to its anchors: margins of 10 and 20 give -30, and a
        // written width has no effect.
        area[nameof(Area.SizeOffset)] = new Vector2(
            isWide ? -Margins.Left - Margins.Right : Width ?? 0, isHigh ? -Margins.Bottom - Margins.Top : Height ?? 0);
        // The pivot divides the shift between opposite margins. With pivot 0.5, 10 on the left and
        // 20 on the right give 10 * 0.5 - 20 * 0.5 = -5; with pivot 0 only the left one counts.
        area[nameof(Area.AnchoredPosition)] = Offset + new Vector2(Margins.Left, Margins.Bottom) * (Vector2.One - pivot)
            - new Vector2(Margins.Right, Margins.Top) * pivot;
        return (!isWide && Width == null, !isHigh && Height == null);
    }
}
