namespace Orrin.Client.Presentation;

/// <summary>Lets a wave run through the picture.</summary>
public sealed class ScreenDistortion : Component
{
    /// <summary>That of the main camera.</summary>
    [LiveResult]
    public static ScreenDistortion? GetInstance() => World.Current.FindByTag("MainCamera")?.GetOrAddComponent<ScreenDistortion>();

    /// <summary>The wave of a great leap.</summary>
    public void StartQGDistortion() => Unbuilt.Here();
}
