namespace Orrin.Engine.Drawing;

/// <summary>A texture that cameras and effects draw into.</summary>
public sealed class RenderTexture : Texture
{
    private DeviceResource? _target;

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

    private bool HoldsDepth => Format is TextureFormat.Depth or TextureFormat.ShadowDepth;

    internal int PrepareTarget(GraphicsDevice device)
    {
        if (IsDestroyed)
            return 0;
        int own = Prepare(device);
        if (_target?.Device != device)
            _target = new(device, ResourceKind.Target, HoldsDepth ? device.CreateTarget(0, own) : device.CreateTarget(own, Depth == null ? 0 : Depth.Prepare(device)));
        return _target.Id;
    }

    protected override void OnReleased()
    {
        _target?.Dispose();
        _target = null;
        Depth.OrNull()?.Release();
        base.OnReleased();
    }
}
