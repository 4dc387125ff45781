namespace Orrin.Client.Scene.Weather;

/// <summary>Falling rain. The boxes below it fall, each full of drops, and begin again above.</summary>
public sealed class EffectRainManager : RainLayer
{
    public EffectRainManager() => numberOfParticles = 400;

    /// <summary>Below this height a box is of no use any more.</summary>
    public float minYPosition { get; set; }

    /// <summary>Metres a second.</summary>
    public float fallingSpeed { get; set; } = 23;

    public float particleSize { get; set; } = 0.2f;

    protected override string ShaderName => "Effect/Rain";

    protected override float DropSize => particleSize;

    protected override float MeshHeight => areaHeight;
}
