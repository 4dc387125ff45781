using Orrin.Client.Messages;

namespace Orrin.Client.Combat;

/// <summary>
/// What a fight needs in every frame: its target, a key that came early, and now and then the server's time, by which skills rest.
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
