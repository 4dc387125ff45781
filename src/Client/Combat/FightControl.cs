using Orrin.Client.Messages;

namespace Orrin.Client.Combat;

/// <summary>
/// Updates fights in every frame: the target, a key that was pressed early and, from time to time, the server's clock, which cool-downs
/// need.
/// </summary>
public sealed class FightControl : Component
{
    private const double TimePeriod = 30;

    private double _time;

    protected override void OnFrame()
    {
        if (ObjectManager.mRole == null)
            return;
        SkillControl.KeepTarget();
        SkillControl.Keys.CastKept();
        _time += World.Clock.FrameTime;
        if (_time <= TimePeriod)
            return;
        _time = 0;
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_GET_SERVERTIME);
    }
}
