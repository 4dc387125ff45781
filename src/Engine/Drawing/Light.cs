namespace Orrin.Engine.Drawing;

public enum ShadowKind
{
    None,
    Hard,
    Soft,
}

/// <summary>A directional light, along the node's forward direction.</summary>
public sealed class Light : Component
{
    public Color Color { get; set; } = Color.White;

    public float Intensity { get; set; } = 1;

    public ShadowKind Shadows { get; set; }

    /// <summary>How much of the light a shadow takes away, 0 to 1.</summary>
    public float ShadowStrength { get; set; } = 1;

    /// <summary>A higher bias prevents surfaces from shadowing themselves, but moves shadows away from their casters.</summary>
    public float ShadowBias { get; set; } = 0.05f;

    /// <summary>
    /// A camera only uses a light whose mask shares a layer with its own. Objects on other layers are lit too, but cast no shadow.
    /// </summary>
    public int Mask { get; set; } = Camera.AllLayers;

    protected internal override void OnEnabled() => World.Drawn.Lights.Add(this);

    protected internal override void OnDisabled() => World.Drawn.Lights.Remove(this);
}
