using Orrin.Engine.Drawing;
using Orrin.Engine.Tweens;

namespace Orrin.Client.Presentation;

/// <summary>The dark before and after films. While it is complete, the world isn't drawn.</summary>
public sealed class FadeInOutPanel : PanelLogic
{
    private const double FadeTime = 1;

    private Camera? _eye;

    private Image BG => Need<Image>("BG");

    /// <summary>Darkens the picture, and tells when nothing is to be seen any more.</summary>
    public static void OnCGStart(Action? callback) => UIManager.CreatePanel<FadeInOutPanel>(dark =>
    {
        dark.BG.Color = Color.Black.WithAlpha(0);
        dark.FadeIn(callback);
    });

    /// <summary>
    /// From now on the dark is there in the frame that asks for it. Before that, the game would flash up between a
    /// film's dark end and the dark.
    /// </summary>
    public static void Prepare()
    {
        if (UIManager.GetPanelScript<FadeInOutPanel>() == null)
            UIManager.CreatePanel<FadeInOutPanel>(isShow: false);
    }

    /// <summary>The picture comes out of the dark.</summary>
    public static void OnCGOver() => UIManager.CreatePanel<FadeInOutPanel>(static dark => dark.FadeOut());

    /// <summary>Ends the dark at once.</summary>
    public static void OnCGOverNow() => UIManager.HidePanel<FadeInOutPanel>();

    /// <summary>It may only be getting ready.</summary>
    protected override void OnInit() => StepAside();

    protected override void OnHide() => Uncover();

    protected override void OnClose(bool forceClose) => Uncover();

    private void FadeIn(Action? callback)
    {
        Tween.Stop(BG);
        BG.TweenColor(Color.Black, FadeTime).OnEnd(() =>
        {
            _eye = World.FindByTag("MainCamera").OrNull()?.GetComponent<Camera>();
            _eye.OrNull()?.Override(this, MaskRule.Nothing);
            callback?.Invoke();

            // The film was given up meanwhile.
            if (!SequenceControl.isTotlePlaying)
                FadeOut();
        });
    }

    private void FadeOut()
    {
        Uncover();
        BG.Color = Color.Black;
        BG.TweenColor(Color.Black.WithAlpha(0), FadeTime).OnEnd(HideSelf);
    }

    private void Uncover()
    {
        Tween.Stop(BG);
        _eye.OrNull()?.EndOverride(this);
        _eye = null;
    }
}
