using Orrin.Client.MainView;
using Orrin.Client.Movement;
using Orrin.Client.Units;
using Orrin.Engine.Tweens;

namespace Orrin.Client.Quests;

/// <summary>
/// Shows a milestone: the camera moves close, the main window fades out, and one line says what has happened. It ends after some seconds,
/// or when the player moves the role.
/// </summary>
public sealed class MomentPanel : PanelLogic
{
    private const double ShowSeconds = 2.8;
    private const double FadeSeconds = 0.4;

    /// <summary>Invisible, but the buttons can still be clicked. With an opacity of 0, they couldn't.</summary>
    private const float HiddenOpacity = 0.02f;

    /// <summary>If the player moves the role further than this, the window closes.</summary>
    private const float MoveDistance = 0.5f;

    /// <summary>The longest time to wait for the subject's model, such as that of a new partner.</summary>
    private const double MaxModelWaitSeconds = 1.5;

    private System.Numerics.Vector3 _startPosition;
    private double _remainingSeconds;
    private double _startTime;
    private Func<CGameObject?>? _subject;
    private Interruptions.Request? _request;

    internal override bool CoversWorld => false;

    [LiveResult]
    private static FirstPersonCameraControl? Follower => Instance.Get<FirstPersonCameraControl>().OrNull();

    /// <param name="subject">Returns the object that the camera shows, which may not be there yet. Null for the player's role.</param>
    [OpenWith]
    public void Show(string text, Func<CGameObject?>? subject, Interruptions.Request? request = null)
    {
        (_request, _subject, _startTime) = (request, subject ?? (static () => ObjectManager.mRole), World.Clock.RealTime);
        Need<Text>("Words").Content = text;
        var band = Need<OpacityGroup>("Band");
        band.Opacity = 0;
        band.TweenOpacity(1, FadeSeconds).InRealTime();
        FadeWindows(HiddenOpacity);
        (_startPosition, _remainingSeconds) = (ObjectManager.mRole?.Position ?? default, ShowSeconds);
        Present();
    }

    private void Present()
    {
        var subject = _subject?.Invoke();
        if (subject?.mFBX == null && World.Clock.RealTime >= _startTime + MaxModelWaitSeconds)
            subject = ObjectManager.mRole;
        if (subject?.mFBX == null)
            return;
        (_subject, _remainingSeconds) = (null, ShowSeconds);
        Follower.OrNull()?.Present(subject.mVisualTrans.OrNull());
    }

    protected override void OnFrame()
    {
        if (_subject != null)
            Present();

        // Counted in game time, so it lasts longer in slow motion.
        _remainingSeconds -= World.Clock.FrameTime;
        bool walksOn = !FindRoadTool.isAutoMoving && (ObjectManager.mRole?.Position - _startPosition)?.Length() > MoveDistance;
        if (walksOn || _remainingSeconds <= 0)
            HideSelf();
    }

    protected override void OnClose(bool forceClose)
    {
        Follower.OrNull()?.Present(null);
        FadeWindows(1);

        // If the request isn't shown any more, the queue itself has closed the window.
        if (_request is { IsShown: true })
            _request.End();
    }

    /// <summary>Fades the main window and the name plates.</summary>
    private static void FadeWindows(float opacity)
    {
        foreach (var window in (PanelLogic?[])[UIManager.GetPanelScript<PlayerMainPanel>(), UIManager.GetPanelScript<PlayerHeadPanel>()])
        {
            if (window == null)
                continue;
            var group = window.Node.GetOrAddComponent<OpacityGroup>();
            Tween.Stop(group);
            group.TweenOpacity(opacity, FadeSeconds).InRealTime();
        }
    }
}

public sealed class MomentPanelStage : PanelStage
{
    protected override void Open() => UIManager.CreatePanel<MomentPanel>(static moment => moment.Show(Moments.LevelTextOf(3), null));
}
