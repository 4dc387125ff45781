using Orrin.Engine;
using Orrin.Framework.Tools;

namespace Orrin.Client.Util;

/// <summary>Runs the named timers and the callbacks that wait for a frame. Without one in the world, none of them ever fires.</summary>
public sealed class TimerDriver : Component
{
    protected override void OnFrame() => TimerManager.Update(World.Clock.RealTime);

    protected override void OnLateFrame() => AsyncTrigger.UpdateFrameTrigger();
}
