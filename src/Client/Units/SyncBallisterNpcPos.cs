namespace Orrin.Client.Units;

/// <summary>Keeps a ram's unit at the position of the player who drives it.</summary>
public sealed class SyncBallisterNpcPos : Component
{
    private DynamicUnit? _leader;
    private DynamicUnit? _follower;

    public void SetDynamicSync(DynamicUnit? followTarget, DynamicUnit? self) => (_leader, _follower) = (followTarget, self);

    protected override void OnFrame()
    {
        if (_leader is not null && _follower is not null)
            _follower.position = _leader.position;
    }
}
