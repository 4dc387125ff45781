using System.Numerics;
using Orrin.Engine.Drawing;
using Orrin.Framework;

namespace Orrin.Engine.Windows;

/// <summary>
/// Shows the widgets below its node through a camera. The top canvas of a window covers the camera's view and gives its units; canvases
/// inside have an order of their own.
/// </summary>
public sealed class Canvas : Component
{
    /// <summary>The screen that layouts are written for, in canvas units.</summary>
    public static readonly Vector2 ReferenceSize = new(1136, 640);

    public const float UnitsPerWorldUnit = 64;

    private int _order;
    private float _matchHeight;

    /// <summary>
    /// Place in the sequence of all canvases, particles and models that the camera shows; the later opened is on top of its equals.
    /// What has an order of its own below the canvas keeps its distance to it.
    /// </summary>
    public int Order
    {
        get => _order;
        set => _order = value;
    }

    /// <summary>0 gives the canvas the reference's width on any screen, 1 its height; between them it is a mix.</summary>
    public float MatchHeight
    {
        get => _matchHeight;
        set => _matchHeight = value;
    }

    /// <summary>Null stands for the camera of the canvas above, else for the one tagged "UICamera".</summary>
    [NotStored]
    public Camera? Camera { get; set; }

    /// <summary>Pixels of the screen in a canvas unit.</summary>
    public float PixelsPerUnit { get; private set; } = 1;

    internal bool IsChanged { get; set; } = true;
}
