namespace Orrin.Engine.Sound;

/// <summary>The ears of the player. Of several, the one enabled last hears.</summary>
public sealed class AudioListener : Component
{
    private static readonly List<AudioListener> s_live = [];

    [LiveResult]
    public static AudioListener? Active => s_live.FindLast(static ears => ears.World == World.Current);

    protected internal override void OnEnabled() => s_live.Add(this);

    protected internal override void OnDisabled() => s_live.Remove(this);
}
