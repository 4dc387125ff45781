namespace Orrin.LocalServer.Features.Shared;

/// <summary>
/// The server's part of a feature. The server finds all classes that implement this interface. <see cref="LevelGifts"/> is a small complete
/// example.
/// </summary>
public interface IFeature
{
    void Register(FeatureTable features);
}
