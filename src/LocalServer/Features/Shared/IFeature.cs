namespace Orrin.LocalServer.Features.Shared;

/// <summary>
/// The server's part of a feature. The server finds all classes that implement this. It supports as much as the feature's windows need to
/// be played with. <see cref="LevelGifts"/> is a small complete example.
/// </summary>
public interface IFeature
{
    /// <summary>Registers handlers for requests and events.</summary>
    void Register(FeatureTable features);
}
