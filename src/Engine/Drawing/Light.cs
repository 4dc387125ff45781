namespace Orrin.Engine.Drawing;

public enum ShadowKind
{
    None,
    Hard,
    Soft,
}

/// <summary>A sun: light from far away along the node's forward direction.</summary>
public sealed class Light : Component
{
    public Color Color { get; set; } = Color.White;

    public float Intensity { get; set; } = 1;

    public ShadowKind Shadows { get; set; }

    /// <summary>How much of the light a shadow takes away, 0 to 1.</summary>
    public float ShadowStrength { get; set; } = 1;

    /// <summary>More keeps surfaces from shading themselves, and lets shadows begin further from what throws them.</summary>
    public float ShadowBias { get; set; } = 0.05f;

    /// <summary>
    /// Layers that the light cares for. A camera takes a light that shares layers with it; a lit thing outside the
    /// mask only throws no shadow.
    /// </summary>
    public int Mask { get; set; } = Camera.AllLayers;

    protected internal override void OnEnabled() => World.Drawn.Lights.Add(this);

    protected internal override void OnDisabled() => World.Drawn.Lights.Remove(this);
}
