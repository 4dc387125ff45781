using Orrin.Client.Messages;

namespace Orrin.Client.Combat;

/// <summary>
/// What a fight needs in every frame: its target, a key that came early, and now and then the server's time, by which skills rest.
/// </summary>
public sealed class FightControl : Component
{
    private const double TimePeriod = 30;

    private double time;

    protected override void OnFrame()
    {
        if (ObjectManager.mRole == null)
            return;
        SkillControl.KeepTarget();
        SkillControl.Keys.CastKept();
        time += World.Clock.FrameTime;
        if (time <= TimePeriod)
            return;
        time = 0;
        GameCommand.SendCustom(CustomHeader.CLIENT_CUSTOMMSG_GET_SERVERTIME);
    }
}
