namespace Orrin.Client.Util;

/// <summary>
/// Updates the named timers and the callbacks that wait for a frame. Without this component in the world, the named timers stand still.
/// </summary>
public sealed class TimerDriver : Component
{
    /// <summary>The timers of an earlier world used another clock.</summary>
    protected override void OnCreated()
    {
        TimerManager.ClearTimer();
        TimerManager.Update(World.Clock.RealTime);
    }

    protected override void OnFrame() => TimerManager.Update(World.Clock.RealTime);

    protected override void OnLateFrame() => AsyncTrigger.UpdateFrameTrigger();
}
