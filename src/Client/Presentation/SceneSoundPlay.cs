namespace Orrin.Client.Presentation;

/// <summary>Plays a sound once on its node, after a delay.</summary>
public sealed class SceneSoundPlay : Component
{
    /// <summary>Plays a sound on a node. The last argument is true for sounds of a cutscene.</summary>
    public static Func<Node, string, bool, bool>? PlayObjectAudio { get; set; }

    public string mstrSoundID { get; set; } = "";

    /// <summary>Seconds.</summary>
    public float mfDelay { get; set; }

    public void StartSound() => PlayObjectAudio?.Invoke(Node, mstrSoundID, false);

    protected override void OnFrame()
    {
        if (mfDelay > 0)
            mfDelay -= (float)World.Clock.FrameTime;
        if (mfDelay > 0)
            return;
        StartSound();
        Destroy();
    }
}
