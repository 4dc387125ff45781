namespace Orrin.Client.Scene.Weather;

/// <summary>Falling rain: its child nodes are boxes full of drops, which fall and start again above.</summary>
public sealed class EffectRainManager : RainLayer
{
    public EffectRainManager() => numberOfParticles = 400;

    /// <summary>A box that has fallen below this height starts again above.</summary>
    public float minYPosition { get; set; }

    /// <summary>Metres per second.</summary>
    public float fallingSpeed { get; set; } = 23;

    public float particleSize { get; set; } = 0.2f;

    protected override string ShaderName => "Effect/Rain";

    protected override float DropSize => particleSize;

    protected override float MeshHeight => areaHeight;
}
