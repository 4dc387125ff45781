using Orrin.Client.MainView;
using Orrin.Client.Movement;
using Orrin.Client.Units;
using Orrin.Engine.Tweens;

namespace Orrin.Client.Quests;

/// <summary>
/// The world has the stage: the camera comes near, the main window fades, and one line says what has happened. Whoever walks on ends it.
/// </summary>
public sealed class MomentPanel : PanelLogic
{
    private const double Seconds = 2.8;
    private const double Fading = 0.4;

    /// <summary>Nobody sees it, but whoever presses where a button was is heard: what isn't drawn at all can't be pressed.</summary>
    private const float Unseen = 0.02f;

    /// <summary>So far the player has led his role away.</summary>
    private const float Step = 0.5f;

    /// <summary>So long the moment waits for somebody who has just come, and has no body yet.</summary>
    private const double Patience = 1.5;

    private System.Numerics.Vector3 _from;
    private double _left;
    private double _begun;
    private Func<CGameObject?>? _star;
    private Interruptions.Turn? _turn;

    internal override bool CoversWorld => false;

    [LiveResult]
    private static FirstPersonCameraControl? Follower => Instance.Get<FirstPersonCameraControl>().OrNull();

    /// <param name="star">Whom the camera shows, as soon as he is there; null for the player's role.</param>
    [OpenWith]
    public void Show(string words, Func<CGameObject?>? star, Interruptions.Turn? turn = null)
    {
        (_turn, _star, _begun) = (turn, star ?? (static () => ObjectManager.mRole), World.Clock.RealTime);
        Need<Text>("Words").Content = words;
        var band = Need<OpacityGroup>("Band");
        band.Opacity = 0;
        band.TweenOpacity(1, Fading).InRealTime();
        Veil(Unseen);
        (_from, _left) = (ObjectManager.mRole?.Position ?? default, Seconds);
        Present();
    }

    private void Present()
    {
        var star = _star?.Invoke();
        if (star?.mFBX == null && World.Clock.RealTime >= _begun + Patience)
            star = ObjectManager.mRole;
        if (star?.mFBX == null)
            return;
        (_star, _left) = (null, Seconds);
        Follower.OrNull()?.Present(star.mVisualTrans.OrNull());
    }

    protected override void OnFrame()
    {
        if (_star != null)
            Present();

        // A slow picture lasts longer.
        _left -= World.Clock.FrameTime;
        bool walksOn = !FindRoadTool.isAutoMoving && (ObjectManager.mRole?.Position - _from)?.Length() > Step;
        if (walksOn || _left <= 0)
            HideSelf();
    }

    protected override void OnClose(bool forceClose)
    {
        Follower.OrNull()?.Present(null);
        Veil(1);

        // Otherwise it was only sent back, and comes again.
        if (_turn is { IsShown: true })
            _turn.End();
    }

    /// <summary>Neither the main window nor the names over people's heads lie between.</summary>
    private static void Veil(float opacity)
    {
        foreach (var window in (PanelLogic?[])[UIManager.GetPanelScript<PlayerMainPanel>(), UIManager.GetPanelScript<PlayerHeadPanel>()])
        {
            if (window == null)
                continue;
            var veil = window.Node.GetOrAddComponent<OpacityGroup>();
            Tween.Stop(veil);
            veil.TweenOpacity(opacity, Fading).InRealTime();
        }
    }
}

public sealed class MomentPanelStage : PanelStage
{
    protected override void Open() => UIManager.CreatePanel<MomentPanel>(static moment => moment.Show(Moments.WordsOf(3), null));
}
