namespace Orrin.Client.Util;

/// <summary>Keeps its node when the scene changes.</summary>
public sealed class DontDestroy : Component
{
    protected override void OnFirstFrame() => Node.KeepsAcrossScenes = true;
}
