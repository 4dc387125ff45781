using System.Numerics;
using Orrin.Engine.Drawing;

namespace Orrin.Client.Presentation;

/// <summary>
/// The lens flare of a directional light in the main camera's picture. The light shines along the node's forward direction.
/// </summary>
public sealed class LensFlare : Component
{
    /// <summary>The material that draws the flare.</summary>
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

        // The effect costs a pass over the picture, so it only runs while the light is in view.
        var lightInView = camera.WorldToViewport(camera.Node.Position - Node.Forward);
        float clear = 1 - World.Atmosphere.Overcast;
        _layer!.Enabled = flare != null && clear > 0.05f && lightInView is { X: > 0 and < 1, Y: > 0 and < 1, Z: > 0 };
        if (!_layer.Enabled)
            return;
        _layer.Flare = flare;
        flare!.Set("_Light", new Vector4(lightInView.X, lightInView.Y, camera.Aspect, brightness * clear));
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
