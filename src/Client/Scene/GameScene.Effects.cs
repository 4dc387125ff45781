namespace Orrin.Client.Scene;

/// <summary>The effects of the picture that the scene asks for, as far as the quality allows them.</summary>
public partial class GameScene
{
    /// <summary>The scene's settings of each effect, by its class name.</summary>
    public Dictionary<string, byte[]> peConfig { get; } = [];

    /// <summary>The fog begins and ends where the ground does.</summary>
    public void UpdateFog() => Unbuilt.Here();
}
