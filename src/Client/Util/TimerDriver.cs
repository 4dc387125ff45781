namespace Orrin.Client.Util;

/// <summary>Runs the named timers and the callbacks that wait for a frame. Without one in the world, none of them ever fires.</summary>
public sealed class TimerDriver : Component
{
    /// <summary>Timers of an earlier world knew another time.</summary>
    protected override void OnCreated()
    {
        TimerManager.ClearTimer();
        TimerManager.Update(World.Clock.RealTime);
    }

    protected override void OnFrame() => TimerManager.Update(World.Clock.RealTime);

    protected override void OnLateFrame() => AsyncTrigger.UpdateFrameTrigger();
}
