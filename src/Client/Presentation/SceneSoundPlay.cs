namespace Orrin.Client.Presentation;

/// <summary>Plays a sound at a thing of the scene, after a delay.</summary>
public sealed class SceneSoundPlay : Component
{
    /// <summary>Plays a sound on a node; true when it belongs to a cutscene.</summary>
    public static Func<Node, string, bool, bool>? PlayObjectAudio { get; set; }

    protected override void OnFirstFrame() => Unbuilt.Here();
}
