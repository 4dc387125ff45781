using Orrin.Client.MainView;
using Orrin.Client.Movement;
using Orrin.Engine.Tweens;

namespace Orrin.Client.Quests;

/// <summary>The world has the stage: the camera comes near, the main window fades, and one line says what has happened. Whoever walks on ends it.</summary>
public sealed class MomentPanel : PanelLogic
{
    private const double Seconds = 2.8;
    private const double Fading = 0.4;

    /// <summary>So far the player has led his role away.</summary>
    private const float Step = 0.5f;

    private System.Numerics.Vector3 _from;
    private double _left;
    private Interruptions.Turn? _turn;

    internal override bool CoversWorld => false;

    [LiveResult]
    private static FirstPersonCameraControl? Follower => Instance.Get<FirstPersonCameraControl>().OrNull();

    /// <param name="star">Whom the camera shows; null for the player's role.</param>
    [OpenWith]
    public void Show(string words, CGameObject? star, Interruptions.Turn? turn = null)
    {
        _turn = turn;
        Need<Text>("Words").Content = words;
        var band = Need<OpacityGroup>("Band");
        band.Opacity = 0;
        band.TweenOpacity(1, Fading).InRealTime();
        Veil(0);
        (_from, _left) = (ObjectManager.mRole?.Position ?? default, Seconds);
        Follower.OrNull()?.Present(star?.mVisualTrans.OrNull() ?? ObjectManager.mRole?.mVisualTrans.OrNull());
    }

    protected override void OnFrame()
    {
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

    private void Veil(float opacity)
    {
        if (UIManager.GetPanelScript<PlayerMainPanel>().OrNull() is not { } main)
            return;
        var veil = main.Node.GetOrAddComponent<OpacityGroup>();
        Tween.Stop(veil);
        veil.TweenOpacity(opacity, Fading).InRealTime();
    }
}

public sealed class MomentPanelStage : PanelStage
{
    protected override void Open() => UIManager.CreatePanel<MomentPanel>(static moment => moment.Show(Moments.WordsOf(3), null));
}
