namespace Orrin.Client.Presentation;

/// <summary>Ends an effect some time after it has appeared.</summary>
public partial class DestroyForTime : Component
{
    private double _fStartTime;

    /// <summary>Seconds of game time.</summary>
    public float time { get; set; } = 0.1f;

    /// <summary>Returns the effect to its pool.</summary>
    public bool isPool { get; set; } = true;

    /// <summary>Without a pool: destroys the effect instead of hiding it.</summary>
    public bool isDestory { get; set; } = true;

    public void DestroyEffect()
    {
        if (isPool)
            EffectControl.DestroyEffect(Node);
        else if (isDestory)
            Node.Destroy();
        else
            Node.Active = false;
    }

    protected override void OnEnabled() => _fStartTime = World.Clock.Time;

    protected override void OnFrame()
    {
        if (World.Clock.Time - _fStartTime > time)
            DestroyEffect();
    }
}
