using Orrin.Client.Messages;

namespace Orrin.Client.Combat;

/// <summary>
/// Updates fights in every frame: the target, a key that was pressed early and, at intervals, the server's time, which cooldowns need.
/// </summary>
public sealed class FightControl : Component
{
    private const double ClockSyncSeconds = 30;

    private double _secondsSinceSync;

    protected override void OnFrame()
    {
        if (ObjectManager.mRole == null)
            return;
        SkillControl.DropLostTarget();
        SkillControl.Keys.CastQueuedKey();
        _secondsSinceSync += World.Clock.FrameTime;
        if (_secondsSinceSync <= ClockSyncSeconds)
            return;
        _secondsSinceSync = 0;
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_GET_SERVERTIME);
    }
}
