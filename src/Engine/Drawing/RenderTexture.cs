namespace Orrin.Engine.Drawing;

/// <summary>A texture that cameras and effects draw into.</summary>
public sealed class RenderTexture : Texture
{
    private DeviceResource? _target;
    private DeviceResource? _smoothTarget;

    /// <param name="hasDepth">Scenes need it, effects don't.</param>
    public RenderTexture(int width, int height, bool hasDepth = true, TextureFormat format = TextureFormat.Rgba, string name = "")
        : base(width, height, format, name)
    {
        Repeats = false;
        if (hasDepth)
            Depth = new(width, height, TextureFormat.Depth) { Repeats = false, Smooth = false };
    }

    /// <summary>Distances of the last picture, for effects that read them.</summary>
    public Texture? Depth { get; }

    /// <summary>Points in each pixel that smooth the edges of what cameras draw; 1 leaves them rough. Set before the first use.</summary>
    public int Samples { get; set; } = 1;

    private bool HoldsDepth => Format is TextureFormat.Depth or TextureFormat.ShadowDepth;

    private PixelArea Area => new(0, 0, Width, Height);

    /// <summary>Where to draw a full-screen picture.</summary>
    internal int PrepareTarget(GraphicsDevice device)
    {
        if (IsDestroyed)
            return 0;
        int own = Prepare(device);
        if (_target?.Device != device)
            _target = new(device, ResourceKind.Target,
                HoldsDepth ? device.CreateTarget(0, own) : device.CreateTarget(own, Depth == null ? 0 : Depth.Prepare(device)));
        return _target.Id;
    }

    /// <summary>Where to draw a scene. <see cref="Finish"/> brings the picture into the texture.</summary>
    internal int PrepareSceneTarget(GraphicsDevice device)
    {
        if (Samples <= 1 || IsDestroyed)
            return PrepareTarget(device);
        if (_smoothTarget?.Device != device)
            _smoothTarget = new(device, ResourceKind.Target, device.CreateSmoothTarget(Width, Height, Format, Samples));
        return _smoothTarget.Id;
    }

    internal void Finish(GraphicsDevice device, bool withDepth)
    {
        if (Samples <= 1 || _smoothTarget == null)
            return;
        int target = PrepareTarget(device);
        device.Copy(_smoothTarget.Id, Area, target, Area, depth: false);
        if (withDepth)
            device.Copy(_smoothTarget.Id, Area, target, Area, depth: true);
    }

    protected override void OnReleased()
    {
        _target?.Dispose();
        _smoothTarget?.Dispose();
        (_target, _smoothTarget) = (null, null);
        Depth.OrNull()?.Release();
        base.OnReleased();
    }
}
