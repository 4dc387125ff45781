namespace Orrin.Client.Util;

/// <summary>Shows another node some time after it appeared itself.</summary>
public sealed class DisPlayGameObj : Component
{
    public Node? mTarget;

    private double _timeLeft;

    protected override void OnFirstFrame() => _timeLeft = GameConfigManager.GetFloatVal("MaxDisPlayGameObjTime");

    protected override void OnFrame()
    {
        if (_timeLeft > 0)
        {
            _timeLeft -= World.Clock.FrameTime;
            return;
        }
        if (mTarget != null)
            mTarget.Active = true;
        Destroy();
    }
}
