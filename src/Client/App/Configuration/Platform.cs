namespace Orrin.Client.App;

/// <summary>A profile that replaces the packaged one: for a server on this machine or one under development.</summary>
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
