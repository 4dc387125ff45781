using System.Numerics;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Presentation;

/// <summary>
/// The glare in the main camera's picture when it looks into a far light, which shines along the node's forward direction.
/// </summary>
public sealed class LensFlare : Component
{
    /// <summary>Draws it.</summary>
    public Material? flare;
    public Color color = Color.White;
    public float brightness = 1;

    private FlareLayer? _layer;

    protected override void OnLateFrame()
    {
        if (_layer == null)
            _layer = World.FindByTag("MainCamera")?.GetOrAddComponent<FlareLayer>();
        if (_layer.OrNull()?.Node.GetComponent<Camera>() is not { } camera)
            return;

        // The picture takes the way through the effect only while the light is in it.
        var place = camera.WorldToViewport(camera.Node.Position - Node.Forward);
        float clear = 1 - World.Atmosphere.Overcast;
        _layer!.Enabled = flare != null && clear > 0.05f && place is { X: > 0 and < 1, Y: > 0 and < 1, Z: > 0 };
        if (!_layer.Enabled)
            return;
        _layer.Flare = flare;
        flare!.Set("_Light", new Vector4(place.X, place.Y, camera.Aspect, brightness * clear));
        flare.Color = color;
    }

    protected override void OnDisabled()
    {
        if (_layer != null)
            _layer.Enabled = false;
    }

    private sealed class FlareLayer : PEBase
    {
        public Material? Flare { get; set; }

        public override int Order => (int)PictureOrder.Flare;

        protected override bool NeedsDepth => true;

        protected override void OnPicture(RenderTexture source, RenderTexture? destination)
        {
            if (Flare != null)
                Pictures.Draw(source, destination, Flare);
        }
    }
}
