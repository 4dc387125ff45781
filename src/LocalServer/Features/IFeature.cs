namespace Orrin.LocalServer.Features;

/// <summary>The server's side of a feature. The server finds every class of this kind by itself; see <see cref="RoleRequests"/>.</summary>
public interface IFeature
{
    /// <summary>Names the client's requests that the feature answers, and the moments at which it acts by itself.</summary>
    void Register(FeatureTable features);
}
