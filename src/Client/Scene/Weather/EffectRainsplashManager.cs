namespace Orrin.Client.Scene.Weather;

/// <summary>The splashes of rain: small crowns on the ground and on roofs, rings on water.</summary>
public sealed class EffectRainsplashManager : RainLayer
{
    public EffectRainsplashManager() => numberOfParticles = 700;

    public float flakeWidth { get; set; } = 0.4f;

    protected override string ShaderName => "Effect/Rain Splash";

    protected override float DropSize => flakeWidth;

    protected override float MeshHeight => 0;
}
