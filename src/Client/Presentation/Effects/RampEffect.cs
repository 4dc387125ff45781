using Orrin.Engine.Drawing;

namespace Orrin.Client.Presentation;

/// <summary>Replaces the picture's colours by those of a ramp, from dark to light. Fades in.</summary>
public sealed class RampEffect : ImageEffect
{
    private const float FadeSeconds = 1.5f;

    private readonly Material _material = new("Vururodidi/PostEffect");
    private float _blend;

    public Texture? Ramp { get; set; }

    /// <summary>Moves the picture along the ramp: above 0 it gets lighter.</summary>
    public float Offset { get; set; }

    public override int Order => (int)PictureOrder.Death;

    protected override bool ChangesPicture => _blend > 0 && Ramp != null;

    protected override void OnEnabled() => _blend = 0;

    protected override void OnFrame() => _blend = Math.Min(1, _blend + ((float)World.Clock.RealFrameTime / FadeSeconds));

    protected override void OnPicture(RenderTexture source, RenderTexture? destination)
    {
        _material.Set("_RampTex", Ramp);
        _material.Set("_RampOffset", Offset);
        _material.Set("_Strength", _blend);
        Pictures.Draw(source, destination, _material);
    }
}
