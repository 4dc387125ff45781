namespace Orrin.Engine.Drawing;

/// <summary>A texture that cameras and effects draw into.</summary>
public sealed class RenderTexture : Texture
{
    private DeviceResource? _target;
    private DeviceResource? _multisampledTarget;

    /// <param name="hasDepth">Scenes need it, effects don't.</param>
    public RenderTexture(int width, int height, bool hasDepth = true, TextureFormat format = TextureFormat.Rgba, string name = "")
        : base(width, height, format, name)
    {
        Repeats = false;
        if (hasDepth)
            Depth = new(width, height, TextureFormat.Depth) { Repeats = false, Smooth = false };
    }

    /// <summary>The depth of the last scene that was drawn here, if its camera has <see cref="Camera.HasDepthTexture"/>.</summary>
    public Texture? Depth { get; }

    /// <summary>Samples for each pixel, for antialiasing; 1 turns it off. Set it before the first use.</summary>
    public int Samples { get; set; } = 1;

    private bool HoldsDepth => Format is TextureFormat.Depth or TextureFormat.ShadowDepth;

    private PixelArea Area => new(0, 0, Width, Height);

    /// <summary>The target that draws into the texture itself.</summary>
    internal int PrepareTarget(GraphicsDevice device)
    {
        if (IsDestroyed)
            return 0;
        int texture = Prepare(device);
        if (_target?.Device != device)
            _target = new(device, ResourceKind.Target,
                HoldsDepth ? device.CreateTarget(0, texture) : device.CreateTarget(texture, Depth == null ? 0 : Depth.Prepare(device)));
        return _target.Id;
    }

    /// <summary>The target for scenes. <see cref="Finish"/> resolves it into the texture.</summary>
    internal int PrepareSceneTarget(GraphicsDevice device)
    {
        if (Samples <= 1 || IsDestroyed)
            return PrepareTarget(device);
        if (_multisampledTarget?.Device != device)
            _multisampledTarget = new(device, ResourceKind.Target, device.CreateMultisampledTarget(Width, Height, Format, Samples));
        return _multisampledTarget.Id;
    }

    internal void Finish(GraphicsDevice device, bool withDepth)
    {
        if (Samples <= 1 || _multisampledTarget == null)
            return;
        int target = PrepareTarget(device);
        device.Copy(_multisampledTarget.Id, Area, target, Area, depth: false);
        if (withDepth)
            device.Copy(_multisampledTarget.Id, Area, target, Area, depth: true);
    }

    protected override void OnReleased()
    {
        _target?.Dispose();
        _multisampledTarget?.Dispose();
        (_target, _multisampledTarget) = (null, null);
        Depth.OrNull()?.Release();
        base.OnReleased();
    }
}
