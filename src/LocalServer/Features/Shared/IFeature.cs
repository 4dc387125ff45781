namespace Orrin.LocalServer.Features.Shared;

/// <summary>
/// The server's side of a feature: one class in this folder, which the server finds by itself. It answers as much as the feature's windows
/// need to be tried out. <see cref="LevelGifts"/> is a small whole one.
/// </summary>
public interface IFeature
{
    /// <summary>Names the requests that the feature answers, and the moments at which it acts by itself.</summary>
    void Register(FeatureTable features);
}
