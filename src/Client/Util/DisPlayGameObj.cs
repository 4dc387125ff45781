/*
 * Counts down a configured number of seconds frame by frame, then activates the target, if there
 * is one, and destroys itself, so it works once. Zero or less activates without waiting.
 */
namespace Orrin.Client.Util;

/// <summary>Activates another node some time after its own node has appeared.</summary>
public sealed class DisPlayGameObj : Component
{
    public Node? mTarget;

    private double _remainingSeconds;

    protected override void OnFirstFrame() => _remainingSeconds = GameConfigManager.GetFloatVal("MaxDisPlayGameObjTime");

    protected override void OnFrame()
    {
        if (_remainingSeconds > 0)
        {
            _remainingSeconds -= World.Clock.FrameTime;
            return;
        }
        if (mTarget != null)
            mTarget.Active = true;
        Destroy();
    }
}
