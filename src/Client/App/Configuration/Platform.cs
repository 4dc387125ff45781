namespace Orrin.Client.App;

/// <summary>The values of a profile: of the packaged one, or of one that replaces it, such as for a server on this machine.</summary>
public sealed record Platform
{
    /// <summary>The addresses of the version data.</summary>
    public string bdm { get; init; } = "";

    /// <inheritdoc cref="Config.realm"/>
    public string realm { get; init; } = "";

    public ConfigLoadFrom configLoadFrom { get; init; } = ConfigLoadFrom.Web;

    public AssetLoadFrom assetLoadFrom { get; init; } = AssetLoadFrom.Bundle;

    public ResourceUpdateMethod resourceUpdateMethod { get; init; } = ResourceUpdateMethod.Never;

    public EnumLogLevel logLevel { get; init; } = EnumLogLevel.Warning;

    public bool useLoginLog { get; init; }
}
