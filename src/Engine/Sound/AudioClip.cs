namespace Orrin.Engine.Sound;

/// <summary>A sound or a piece of music.</summary>
public sealed class AudioClip : Asset
{
    public AudioClip(string name) : base(name)
    {
    }
}
