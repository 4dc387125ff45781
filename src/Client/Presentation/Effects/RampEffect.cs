using Orrin.Engine.Drawing;

namespace Orrin.Client.Presentation;

/// <summary>Gives the picture the colours of a ramp instead of its own, from dark to light. It comes softly.</summary>
public sealed class RampEffect : ImageEffect
{
    private const float Seconds = 1.5f;

    private readonly Material _material = new("Vururodidi/PostEffect");
    private float _part;

    public Texture? Ramp { get; set; }

    /// <summary>Moves the picture along the ramp: above 0 it gets lighter.</summary>
    public float Offset { get; set; }

    public override int Order => (int)PictureOrder.Death;

    protected override bool ChangesPicture => _part > 0 && Ramp != null;

    protected override void OnEnabled() => _part = 0;

    protected override void OnFrame() => _part = Math.Min(1, _part + ((float)World.Clock.RealFrameTime / Seconds));

    protected override void OnPicture(RenderTexture source, RenderTexture? destination)
    {
        _material.Set("_RampTex", Ramp);
        _material.Set("_RampOffset", Offset);
        _material.Set("_Strength", _part);
        Pictures.Draw(source, destination, _material);
    }
}
