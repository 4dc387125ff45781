using Orrin.Engine.Drawing;
using Orrin.Engine.Tweens;

namespace Orrin.Client.Presentation;

/// <summary>
/// Fades the picture to black and back, between the game and cutscenes. While the picture is black, the world isn't drawn.
/// </summary>
public sealed class FadeInOutPanel : PanelLogic
{
    private const double FadeSeconds = 1;

    private Camera? _camera;

    private Image BG => Need<Image>("BG");

    /// <summary>Fades to black, and then calls back.</summary>
    public static void OnCGStart(Action? callback) => UIManager.CreatePanel<FadeInOutPanel>(panel =>
    {
        panel.BG.Color = Color.Black.WithAlpha(0);
        panel.FadeIn(callback);
    });

    /// <summary>
    /// Creates the window early, so that it can cover the picture in the frame that asks for it. Otherwise the game would flash up between
    /// the dark end of a cutscene and the fade.
    /// </summary>
    public static void Prepare()
    {
        if (UIManager.GetPanelScript<FadeInOutPanel>() == null)
            UIManager.CreatePanel<FadeInOutPanel>(isShow: false);
    }

    /// <summary>Fades back to the picture.</summary>
    public static void OnCGOver() => UIManager.CreatePanel<FadeInOutPanel>(static panel => panel.FadeOut());

    /// <summary>Shows the picture again at once.</summary>
    public static void OnCGOverNow() => UIManager.HidePanel<FadeInOutPanel>();

    /// <summary><see cref="Prepare"/> creates the window without showing it.</summary>
    protected override void OnInit() => HideAndStayLoaded();

    protected override void OnHide() => ShowWorld();

    protected override void OnClose(bool forceClose) => ShowWorld();

    private void FadeIn(Action? callback)
    {
        Tween.Stop(BG);
        BG.TweenColor(Color.Black, FadeSeconds).OnEnd(() =>
        {
            _camera = World.FindByTag("MainCamera").OrNull()?.GetComponent<Camera>();
            _camera.OrNull()?.Override(this, MaskRule.Nothing);
            callback?.Invoke();

            // The cutscene was cancelled meanwhile.
            if (!SequenceControl.isTotlePlaying)
                FadeOut();
        });
    }

    private void FadeOut()
    {
        ShowWorld();
        BG.Color = Color.Black;
        BG.TweenColor(Color.Black.WithAlpha(0), FadeSeconds).OnEnd(HideSelf);
    }

    private void ShowWorld()
    {
        Tween.Stop(BG);
        _camera.OrNull()?.EndOverride(this);
        _camera = null;
    }
}
